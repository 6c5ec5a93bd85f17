#pragma once

#include <string>
#include <string_view>

/// Small helpers that many areas share, in sections by what they touch.
namespace Utils {

// Texts. Any thread, but for LocalizeGreekAndSuperscore.

/// Lower-case Greek letters.
bool IsGreek(char32_t c);
bool IsSuperscript(char32_t c);
/// "α¹ Cen" → "Alpha1 Cen", with the letter's name in the user's language.
std::string LocalizeGreekAndSuperscore(const std::string& text);
/// Whether a word of the text begins with `search`, whatever the case.
bool SearchFunction(std::string_view text, std::string_view search);

// Files. "Safe" functions never throw: any error is the answer false. Any thread.

/// True also when there was nothing to delete.
bool DeleteFileSafe(const std::string& path);
/// Puts the file in place of an old one, in a folder that is made when missing. The old one goes
/// only when the new one is there.
bool MoveFileSafe(const std::string& srcPath, const std::string& dstPath);
/// Nothing to do on this platform.
void SetNoBackupFlag(const std::string& dstPath);

}  // namespace Utils
