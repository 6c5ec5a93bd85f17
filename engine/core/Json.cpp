#include "engine/core/Json.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <string>

#include "engine/core/Errors.h"

namespace Engine {

namespace {

constexpr int MostLevels = 100;
constexpr int MostValues = 1'000'000;  // They take twenty times the memory of their text.

struct Excess {
    size_t place;
    std::string reason;
};

/// Where the text becomes too much; none when it doesn't.
std::optional<Excess> FindExcess(std::string_view text, bool withComments) {
    int levels = 0, values = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (c == '"') {
            while (++i < text.size() && text[i] != '"')
                i += text[i] == '\\';
        } else if (withComments && text.substr(i, 2) == "//") {
            i = std::min(text.find('\n', i), text.size());
        } else if (withComments && text.substr(i, 2) == "/*") {
            i = std::min(text.find("*/", i + 2), text.size());
        } else if (c == '[' || c == '{') {
            if (++levels > MostLevels)
                return Excess{i, fmt::format("more than {} levels", MostLevels)};
        } else if (c == ']' || c == '}') {
            --levels;
        } else if (c == ',' && ++values >= MostValues) {
            return Excess{i, fmt::format("more than {} values", MostValues)};
        }
    }
    return {};
}

[[noreturn]] void Fail(std::string_view before, std::string_view reason) {
    const auto line = 1 + std::ranges::count(before, '\n');
    const size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    throw FormatError(fmt::format("line {}, column {}: {}", line, column, reason));
}

}  // namespace

Json ParseJson(std::string_view text, bool withComments) {
    if (const auto excess = FindExcess(text, withComments))
        Fail(text.substr(0, excess->place), excess->reason);
    try {
        return Json::parse(text, nullptr, true, withComments);
    } catch (const Json::parse_error& error) {
        // The byte is counted from 1 and stands behind what the parser has read.
        const std::string_view reason = error.what();
        // "[json.exception…] parse error at line 1, column 2: syntax error while parsing …"
        const size_t colon = reason.find(": ");
        Fail(text.substr(0, std::max<size_t>(error.byte, 1) - 1),
             colon == reason.npos ? "no JSON" : reason.substr(colon + 2));
    }
}

}  // namespace Engine
