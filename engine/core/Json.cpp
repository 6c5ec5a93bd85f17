#include "engine/core/Json.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Errors.h"

namespace Engine {

Json ParseJson(std::string_view text) {
    try {
        return Json::parse(text);
    } catch (const Json::parse_error& error) {
        // The byte is counted from 1 and stands behind what the parser has read.
        const std::string_view before = text.substr(0, std::max<size_t>(error.byte, 1) - 1);
        const auto line = 1 + std::ranges::count(before, '\n');
        const size_t column = before.size() - (before.rfind('\n') + 1) + 1;
        const std::string_view reason = error.what();
        // "[json.exception…] parse error at line 1, column 2: syntax error while parsing …"
        const size_t colon = reason.find(": ");
        throw FormatError(fmt::format("line {}, column {}: {}", line, column,
                                      colon == reason.npos ? "no JSON" : reason.substr(colon + 2)));
    }
}

}  // namespace Engine
