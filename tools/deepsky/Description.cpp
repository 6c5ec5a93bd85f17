/*
 * Parses JSON that people write and hands out its members with defaults and checks. Read notes in
 * the objects of a file where they stand, and Fail takes that note from the object at hand to say
 * where a wrong value is. The getters look a member up, fall back when it is missing and call Fail
 * when its kind is wrong. A Description holds a reference, so the Json has to outlive it.
 */
#include "tools/deepsky/Description.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"

namespace Corvane::DeepSky {

using Engine::Vector3;

namespace {

constexpr const char* Place = " place";  // the member that says where an object stands

/// Steps through a text and counts its lines.
struct LineCounter {
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    const char* at;
    // Points to a count outside, because the parser copies its iterators and the callback must
    // read the same count.
    int* line;

    reference operator*() const { return *at; }
    LineCounter& operator++() {
        *line += *at == '\n';
        ++at;
        return *this;
    }
    bool operator==(const LineCounter& other) const { return at == other.at; }
    bool operator!=(const LineCounter& other) const { return at != other.at; }
};

}  // namespace

Json Description::Read(const std::filesystem::path& file) {
    const std::string text = Engine::Files::Read(file);
    try {
        // Parsed here for the error alone, which gets the file's name in front; the result is
        // dropped and the text is parsed again below with the callback.
        Engine::ParseJson(text, true);
    } catch (const Engine::FormatError& error) {
        throw Engine::FormatError(fmt::format("{}: {}", file.string(), error.what()));
    }
    int line = 1;
    const auto note = [&](int, Json::parse_event_t event, Json& parsed) {
        // The parser has just read the closing brace, so an object gets the line where it ends.
        if (event == Json::parse_event_t::object_end)
            parsed[Place] = fmt::format("{}:{}", file.string(), line);
        return true;
    };
    return Json::parse(LineCounter{text.data(), &line},
                       LineCounter{text.data() + text.size(), &line}, note, true, true);
}

void Description::Fail(const char* name, const std::string& expected, const Json& got) const {
    // An object that didn't come through Read has no note and shows "?".
    throw Engine::FormatError(fmt::format("{}: \"{}\": expected {}, got {}",
                                          json_.value(Place, "?"), name, expected, got.dump()));
}

float Description::Number(const char* name, float otherwise) const {
    const auto found = json_.find(name);
    if (found == json_.end())
        return otherwise;
    if (!found->is_number())
        Fail(name, "a number", *found);
    return found->get<float>();
}

std::vector<float> Description::Numbers(const char* name, const Json& list, size_t size) const {
    const auto isNumber = [](const Json& value) { return value.is_number(); };
    if (!list.is_array() || list.size() != size || !std::ranges::all_of(list, isNumber))
        Fail(name, fmt::format("{} numbers", size), list);
    return list.get<std::vector<float>>();
}

Vector3 Description::Vector(const char* name, const Vector3& otherwise) const {
    const auto found = json_.find(name);
    if (found == json_.end())
        return otherwise;
    const std::vector<float> parts = Numbers(name, *found, 3);
    return {parts[0], parts[1], parts[2]};
}

std::vector<std::vector<float>> Description::Lists(const char* name, size_t size) const {
    std::vector<std::vector<float>> lists;
    // A missing member gives no lists; a list of the wrong length fails under the outer member's
    // name.
    if (const auto found = json_.find(name); found != json_.end())
        for (const Json& list : *found)
            lists.push_back(Numbers(name, list, size));
    return lists;
}

std::vector<Json> Description::Objects(const char* name) const {
    const auto found = json_.find(name);
    if (found == json_.end())
        return {};
    const auto isObject = [](const Json& value) { return value.is_object(); };
    if (!found->is_array() || !std::ranges::all_of(*found, isObject))
        Fail(name, "a list of objects", *found);
    // The copies keep their notes of the place, so a Description of one can still report it.
    return found->get<std::vector<Json>>();
}

}  // namespace Corvane::DeepSky
