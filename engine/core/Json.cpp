#include "engine/core/Json.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Errors.h"

namespace Engine {

namespace {

constexpr int MostLevels = 100;

/// Where the text goes too deep; its end when it doesn't.
size_t FindTooDeep(std::string_view text, bool withComments) {
    int levels = 0;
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
                return i;
        } else if (c == ']' || c == '}') {
            --levels;
        }
    }
    return text.size();
}

[[noreturn]] void Fail(std::string_view before, std::string_view reason) {
    const auto line = 1 + std::ranges::count(before, '\n');
    const size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    throw FormatError(fmt::format("line {}, column {}: {}", line, column, reason));
}

}  // namespace

Json ParseJson(std::string_view text, bool withComments) {
    if (const size_t at = FindTooDeep(text, withComments); at < text.size())
        Fail(text.substr(0, at), fmt::format("more than {} levels", MostLevels));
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
