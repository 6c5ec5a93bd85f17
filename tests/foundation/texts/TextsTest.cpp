/*
 * Checks text output and text tests: numbers written in the current culture, recognition of
 * integers, digests, Greek letters in star names and the search by word beginnings. The culture
 * and the later services are shared by the whole program, so the tests that replace them put them
 * back at their end.
 */
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/culture/Culture.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Range.h"
#include "foundation/numbers/Vector2I.h"
#include "foundation/texts/Cryptography.h"
#include "foundation/texts/StringExtensions.h"

using namespace Corvane;

TEST(Texts, NumbersFollowTheCulture) {
    const Engine::Culture before = Engine::Culture::Current();
    Engine::Culture::SetCurrent(Engine::Culture::Invariant());
    // Vectors of doubles show four decimals unless a format is given, so -3.00005 is rounded to
    // -3.0001.
    EXPECT_EQ((MathLib::Vector3D{1, 2, -3.00005}.ToString()), "(1.0000, 2.0000, -3.0001)");
    EXPECT_EQ((MathLib::QuaternionD{1, 2, 3, 4}.ToString("0.#")), "(1, 2, 3, 4)");
    EXPECT_EQ((MathLib::Vector2I{1, -2}.ToString()), "(1, -2)");
    Engine::Culture::SetCurrent(Engine::Culture::Named("de"));
    // German writes a decimal comma. The second number is the upper bound 5.5, not the length 3.5.
    EXPECT_EQ(FloatRange::CreateFromBounds(2, 5.5f).ToString(), "(2 ; 5,5)");
    Engine::Culture::SetCurrent(before);
}

TEST(StringExtensions, KnowsNumbersAndDigests) {
    // A missing text counts as numeric, an empty one does not. Spaces around the number and one
    // sign are allowed, and the value must fit into 32 signed bits: 2147483647 passes, 2147483648
    // does not.
    const std::pair<std::optional<std::string>, bool> cases[] = {
        {std::nullopt, true}, {"", false},          {" +12 ", true},      {"-7", true},
        {"+-7", false},       {"1.5", false},       {"2147483647", true}, {"2147483648", false},
        {"12a", false},       {"-2147483648", true}};
    for (const auto& [text, numeric] : cases)
        EXPECT_EQ(StringExtensions::IsNumeric(text), numeric) << text.value_or("none");

    // FIPS 180-2 and RFC 1321
    EXPECT_EQ(StringExtensions::Sha256Hash("abc"),
              "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(MathLib::Cryptography::MD5Hash("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // Characters outside ASCII are hashed as one question mark each, so such texts can share a
    // digest.
    EXPECT_EQ(MathLib::Cryptography::MD5Hash("é"), MathLib::Cryptography::MD5Hash("?"));

    EXPECT_EQ(StringExtensions::FirstLetterToUpper("éa"), "Éa");
    EXPECT_THROW(StringExtensions::FirstLetterToUpper(""), Engine::ArgumentError);
}

TEST(Utils, WritesGreekLettersAsNames) {
    LaterServices::Current().Localize = [](const std::string& key, const std::string& table) {
        return key == "Omega" ? "" : key + "@" + table;
    };
    const std::pair<const char*, const char*> cases[] = {{"α¹ Cen", "Alpha@name1 Cen"},
                                                         {"σ⁴ X", "Sigma@name4 X"},
                                                         {"β", "Beta@name"},
                                                         {"ςX", "ςX"},
                                                         {"ω Ori", "ω Ori"},
                                                         {"Sirius", "Sirius"},
                                                         {"", ""}};
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Utils::LocalizeGreekAndSuperscore(text), expected);
    // With the services reset nobody translates, and the English letter name is used. The
    // superscript still becomes a plain digit.
    LaterServices::Current() = {};
    EXPECT_EQ(Utils::LocalizeGreekAndSuperscore("π² Ori"), "Pi2 Ori");
}

TEST(Utils, FindsWordsByTheirBeginning) {
    // A match must start at a word: "mag" finds Magellanic, "arge" does not find Large. Case and
    // accents are ignored, and the dot stands for itself, not for any character. A space at the
    // end of the search asks for a whole word, and the end of the text closes a word too, so "mia
    // " is found but "mi " is not.
    const struct {
        const char *text, *search;
        bool found;
    } cases[] = {{"Large Magellanic Cloud", "mag", true},
                 {"Large Magellanic Cloud", "arge", false},
                 {"Émile a.b", "éM", true},
                 {"Émile a.b", "em", true},
                 {"Пролёт", "пролет", true},
                 {"Émile a.b", "a.", true},
                 {"Émile axb", "a.", false},
                 {"mama mia", "mi", true},
                 {"mama mia", "mia ", true},
                 {"mama mia", "mi ", false}};
    for (const auto& [text, search, found] : cases)
        EXPECT_EQ(Utils::SearchFunction(text, search), found) << text << " " << search;
}
