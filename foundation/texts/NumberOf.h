#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace Corvane {

/// None unless the whole text is a number of that kind.
template <class Number>
std::optional<Number> NumberOf(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

}  // namespace Corvane
