#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace StringExtensions {

/// Whether the text is a whole number of 32 bits, with or without a sign and white space around.
/// No text at all counts as 0.
bool IsNumeric(const std::optional<std::string>& value);

/// 64 lower-case hexadecimal digits.
std::string Sha256Hash(std::string_view value);

/// In the current culture. An ArgumentError for an empty text.
std::string FirstLetterToUpper(std::string_view value);

void ReplaceAll(std::string& text, std::string_view from, std::string_view to);

}  // namespace StringExtensions
