#pragma once

#include <string>
#include <string_view>

namespace Engine::Text {

/// The text of a file: UTF-8, or UTF-16 when its mark stands in front. Marks are removed, and what
/// is no valid text becomes U+FFFD, so the answer is always valid UTF-8. Any thread.
std::string Decode(std::string_view bytes);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);

/// Appends one character; what is no character becomes U+FFFD.
void Append(std::string& text, char32_t character);

}  // namespace Engine::Text
