#pragma once

#include <string>

/// Gives Arabic letters the shapes that they have beside their neighbours, as characters of their
/// own, for what draws each character by itself. The order stays: `BidiConvert` comes after.
namespace Corvane::Arabic {

/// To which neighbours a letter joins.
enum class Position { NONE, BEFORE, DUAL, CAUSING };

enum class ArType { ISOLATED, FINAL, INITIAL, MEDIAL };

/// Lam and alef become one character. Other texts come back as they are.
std::string process(const std::string& text);
inline std::string linkText(const std::string& text) {
    return process(text);
}

// Single letters

bool isAlefChar(char16_t c);
bool isLamChar(char16_t c);
/// The character for lam and alef in one.
bool isLamAlefChar(char16_t c);
/// A mark above or below a letter, which doesn't part it from its neighbour.
bool isTransparentChar(char16_t c);
/// Among the letters.
bool inLinkRange(char16_t c);
/// Among their shapes.
bool inUnlinkRange(char16_t c);
/// Joins to the letter before it.
bool isLinkableBefore(char16_t c);
/// Joins to the letter after it.
bool isLinkableAfter(char16_t c);
/// NONE outside the letters.
Position getCharLinkType(char16_t c);

/// A letter's shape. Anything else comes back as it is.
char16_t linkChar(char16_t letter, ArType type);
/// The shape of lam with this alef.
char16_t linkLamAlef(char16_t alef, ArType type);
/// Back to the letter.
char16_t unlinkChar(char16_t shape);
/// Back to the alef; lam stands before it.
char16_t unlinkLamAlef(char16_t shape);

}  // namespace Corvane::Arabic
