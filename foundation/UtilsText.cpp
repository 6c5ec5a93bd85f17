/*
 * Prepares text for reading and searching. LocalizeGreekAndSuperscore replaces a leading Greek
 * letter by its localized name and a superscript right behind it by a plain digit. SearchFunction
 * finds a typed word at the beginnings of words only.
 */
#include <unicode/uchar.h>

#include <string>

#include "engine/core/Text.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/texts/AsTyped.h"

namespace Utils {

namespace {

/// From alpha to omega; the final sigma has no name of its own.
constexpr const char* GreekNames[] = {
    "Alpha", "Beta",   "Gamma",   "Delta", "Epsilon", "Zeta",    "Eta",  "Theta", "Iota",
    "Kappa", "Lambda", "Mu",      "Nu",    "Xi",      "Omicron", "Pi",   "Rho",   "",
    "Sigma", "Tau",    "Upsilon", "Phi",   "Chi",     "Psi",     "Omega"};

std::string GreekName(char16_t letter) {
    // The table is indexed by distance from alpha, so its blank entry must stay: it keeps sigma at
    // 18 and omega at 24.
    const std::string name = IsGreek(letter) ? GreekNames[letter - u'α'] : "";
    return name.empty() ? "" : Corvane::LaterServices::Current().Localize(name, "name");
}

std::string PlainDigit(char16_t superscript) {
    switch (superscript) {
        case u'¹':
            return "1";
        case u'²':
            return "2";
        case u'³':
            return "3";
        default:
            // Superscripts 4 to 9 follow superscript zero in Unicode, so the difference is the
            // digit. 1, 2 and 3 lie elsewhere and need their own cases.
            return std::to_string(superscript - u'⁰');
    }
}

}  // namespace

bool IsGreek(char32_t c) {
    return c >= U'α' && c <= U'ω';
}

bool IsSuperscript(char32_t c) {
    return c == U'¹' || c == U'²' || c == U'³' || (c >= U'⁴' && c <= U'⁹');
}

std::string LocalizeGreekAndSuperscore(const std::string& text) {
    const std::u16string characters = Engine::Text::ToUtf16(text);
    if (characters.empty())
        return text;
    const std::string letter = GreekName(characters[0]);
    const bool hasDigit = characters.size() > 1 && IsSuperscript(characters[1]);
    if (letter.empty() && !hasDigit)
        return text;
    // For "α² Cen" two characters are consumed, which gives the name of alpha, then "2", then "
    // Cen".
    const size_t read = hasDigit ? 2 : 1;
    return (letter.empty() ? Engine::Text::FromUtf16(characters.substr(0, 1)) : letter) +
           (hasDigit ? PlainDigit(characters[1]) : "") +
           Engine::Text::FromUtf16(characters.substr(read));
}

bool SearchFunction(std::string_view text, std::string_view search) {
    // Keyboards put a blank behind a word: the last one of a text ends with one, too.
    const std::u16string in = Corvane::AsTyped(Engine::Text::ToUtf16(text)) + u' ';
    const std::u16string word = Corvane::AsTyped(Engine::Text::ToUtf16(search));
    // A hit inside a word doesn't end the search: for "art" in "smart art" the hit at 2 is passed
    // over and the one at 6 counts.
    for (size_t at = in.find(word); at != std::u16string::npos; at = in.find(word, at + 1))
        if (at == 0 || u_isUWhiteSpace(in[at - 1]))
            return true;
    return false;
}

}  // namespace Utils
