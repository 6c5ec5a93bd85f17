/*
 * Turns loosely written JSON into plain values: a missing key or null becomes 0 or an empty text,
 * while a figure that can't be read throws a FormatError, which the providers catch record by
 * record. Integer builds on Number and so shares its rules. PackagedList supplies the list that
 * these readers then go through, and reports its own failures by its result and the log.
 */
#include "sky/model/missions/LenientJson.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <limits>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"

namespace Corvane::Sky::LenientJson {

double Number(const Json& object, const char* key) {
    const auto value = object.find(key);
    if (value == object.end() || value->is_null())
        return 0;
    const std::string text = value->is_string() ? value->get<std::string>() : "";
    double number = 0;
    // The whole text has to be used up: "12.5" is read, while "12.5 km" stops early and "" holds
    // no number, so both are refused.
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool isWhole = error == std::errc() && stop == text.data() + text.size();
    if (value->is_number())
        number = value->get<double>();
    // No figure of this sky is larger, while texts may say "nan", "inf" or anything.
    if (!(value->is_number() || isWhole) || !(std::abs(number) < 1e15))
        throw Engine::FormatError(fmt::format("{}: expected a number, got {}", key, value->dump()));
    return number;
}

int32_t Integer(const Json& object, const char* key) {
    const double number = Number(object, key);
    // Checked before the cast, since converting a double that is out of range is undefined. The
    // cast drops the fraction: 2.9 becomes 2 and -2.9 becomes -2.
    if (!(std::abs(number) <= std::numeric_limits<int32_t>::max()))
        throw Engine::FormatError(fmt::format("{}: {} is too large", key, number));
    return static_cast<int32_t>(number);
}

std::string Text(const Json& object, const char* key) {
    const auto value = object.find(key);
    return value != object.end() && value->is_string() ? value->get<std::string>() : "";
}

const Json& Expect(const Json& json, bool isExpected, const char* what) {
    if (!isExpected)
        throw Engine::FormatError(fmt::format("expected {}, got {}", what, json.dump()));
    return json;
}

std::optional<Json> PackagedList(const char* name, const char* key, const char* reader) {
    Paths::InitEngineApplicationPaths();
    const auto text = Utils::LoadTextFromStreamingAssets(Paths::StreamingAssetsPath() + "/" + name);
    if (!text || text->empty())
        return std::nullopt;
    try {
        const Json json = Engine::ParseJson(*text);
        if (const auto list = json.find(key); list != json.end() && list->is_array())
            return *list;
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error(
            fmt::format("{}.JsonDeserialize: error: {}: {}", reader, name, error.what()));
    }
    return Json::array();
}

}  // namespace Corvane::Sky::LenientJson
