#include "foundation/texts/StringExtensions.h"

#include <charconv>
#include <cstdint>

#include "engine/core/Errors.h"
#include "engine/culture/Culture.h"
#include "foundation/texts/Cryptography.h"

namespace StringExtensions {

bool IsNumeric(const std::optional<std::string>& value) {
    if (!value)
        return true;
    constexpr const char* White = " \t\n\v\f\r";
    const size_t first = value->find_first_not_of(White);
    if (first == std::string::npos)
        return false;
    std::string_view digits = *value;
    digits = digits.substr(first, digits.find_last_not_of(White) + 1 - first);
    if (digits.starts_with('+') && !digits.starts_with("+-"))
        digits.remove_prefix(1);
    int32_t number;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return error == std::errc() && end == digits.data() + digits.size();
}

std::string Sha256Hash(std::string_view value) {
    return Corvane::MathLib::Cryptography::Sha256Hash(value);
}

std::string FirstLetterToUpper(std::string_view value) {
    if (value.empty())
        throw Engine::ArgumentError("There is no first letter");
    size_t length = 1;
    while (length < value.size() && (value[length] & 0xC0) == 0x80)
        ++length;
    return Engine::Culture::Current().ToUpper(value.substr(0, length)) +
           std::string(value.substr(length));
}

void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
}

}  // namespace StringExtensions
