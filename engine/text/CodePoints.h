#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Positions in texts count code points. What people take for one character may be several of
/// them: a letter with its accents, a flag.
namespace Engine::Text {

/// Bytes that are no valid UTF-8 become U+FFFD.
std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view text);

/// Where the character that covers position `i` begins, and where it ends.
int GraphemeStart(std::u32string_view text, int i);
int GraphemeEnd(std::u32string_view text, int i);
/// For each code point whether a character begins there.
std::vector<bool> GraphemeStarts(std::u32string_view text);

}  // namespace Engine::Text
