/*
 * Checks Arabic letter shaping in three ways: against fixed examples, against ICU on random words,
 * and by turning shaped letters back into plain ones. The shapes are compared as Unicode
 * presentation forms in reading order, without any reordering for display.
 */
#include "ui/texts/bidi/Arabic.h"

#include <gtest/gtest.h>
#include <unicode/ushape.h>

#include <random>

#include "engine/core/Text.h"

using namespace Corvane;

namespace {

/// The same by ICU.
std::u16string Shape(const std::u16string& text) {
    // The result is cut to the length that ICU reports, which can be shorter than the text because
    // lam and alef merge into one character.
    std::u16string shaped(text.size() + 1, 0);
    UErrorCode status = U_ZERO_ERROR;
    const int length = u_shapeArabic(
        text.data(), int(text.size()), shaped.data(), int(shaped.size()),
        U_SHAPE_LETTERS_SHAPE | U_SHAPE_TEXT_DIRECTION_LOGICAL | U_SHAPE_LENGTH_GROW_SHRINK,
        &status);
    shaped.resize(length);
    return shaped;
}

TEST(Arabic, LettersTakeTheShapesThatTheirNeighboursAskFor) {
    // FE91 is beh at the start of a join, FE90 at its end and FE8F alone.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"Mars 4", "Mars 4"},
        {"لا", "\uFEFB"},              // lam, alef
        {"بَب", "\uFE91\u064E\uFE90"},  // a mark between two letters
        {"بـ", "\uFE91\u0640"},        // a stretched one
        {"ـب", "\u0640\uFE90"},
        {"ءب", "\uFE80\uFE8F"},                              // hamza joins to nobody
        {"المريخ", "\uFE8D\uFEDF\uFEE4\uFEAE\uFEF3\uFEA6"},  // Mars
        {"بىب", "\uFE91\uFBE9\uFE90"}};                      // alef maksura within a word
    for (const auto& [text, shaped] : cases)
        EXPECT_EQ(Arabic::process(text), shaped) << text;
}

/// But for hamza, which ICU leaves as it is.
TEST(Arabic, ShapesAllWordsAsIcuDoes) {
    const std::u16string letters = u"ابتثجحخدذرزسشصضطظعغفقكلمنهويآأؤإئة 1a";
    // The fixed seed gives the same 2000 words in every run, so a failure can be repeated.
    std::minstd_rand random(1);
    for (int i = 0; i < 2000; ++i) {
        std::u16string text;
        for (unsigned length = 1 + random() % 9; length > 0; --length)
            text += letters[random() % letters.size()];
        const std::string utf8 = Engine::Text::FromUtf16(text);
        ASSERT_EQ(Arabic::process(utf8), Engine::Text::FromUtf16(Shape(text))) << utf8;
    }
}

TEST(Arabic, ShapesLeadBackToTheirLetters) {
    using enum Arabic::ArType;
    for (char16_t letter = 0x621; letter <= 0x64A; ++letter) {
        // A shape is tried only where the letter has it: alef joins only to the letter before it,
        // so it is tested as ISOLATED and FINAL.
        std::vector types = {ISOLATED};
        if (Arabic::isLinkableBefore(letter))
            types.push_back(FINAL);
        if (Arabic::isLinkableAfter(letter))
            types.push_back(MEDIAL);
        for (const Arabic::ArType type : types)
            EXPECT_EQ(Arabic::unlinkChar(Arabic::linkChar(letter, type)), letter);
    }
    // The joined sign must still tell which of the four alefs went into it.
    for (const char16_t alef : std::u16string_view(u"\u0622\u0623\u0625\u0627"))
        EXPECT_EQ(Arabic::unlinkLamAlef(Arabic::linkLamAlef(alef, FINAL)), alef);
}

}  // namespace
