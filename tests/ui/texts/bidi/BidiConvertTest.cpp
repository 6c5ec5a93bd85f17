/*
 * Checks how lines that mix left-to-right and right-to-left text are put into display order. Fixed
 * examples go through BidiConvert as whole texts, while random ones go straight to BidiParagraph,
 * with classes and brackets from the two Unicode tables, and are compared with ICU. The last test
 * makes sure that damaged tables are refused when they are constructed.
 */
#include "ui/texts/bidi/BidiConvert.h"

#include <gtest/gtest.h>
#include <unicode/ubidi.h>

#include <random>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/Paths.h"
#include "ui/texts/bidi/BidiParagraph.h"

using namespace Corvane;

namespace {

std::vector<size_t> OrderByIcu(const std::u16string& text) {
    UErrorCode status = U_ZERO_ERROR;
    UBiDi* bidi = ubidi_open();
    // The first strong character decides the direction of the paragraph, and left-to-right holds
    // if there is none.
    ubidi_setPara(bidi, text.data(), int(text.size()), UBIDI_DEFAULT_LTR, nullptr, &status);
    std::vector<int32_t> order(text.size());
    // The map goes from the place on the screen to the index in the text, so order[0] is the
    // leftmost character.
    ubidi_getVisualMap(bidi, order.data(), &status);
    ubidi_close(bidi);
    return {order.begin(), order.end()};
}

class Bidi : public testing::Test {
protected:
    // Members are initialized before this body runs, so the runtime already exists here.
    Bidi() { Paths::InitEngineApplicationPaths(); }

    Engine::Runtime runtime_{Engine::Options()};
};

TEST_F(Bidi, LinesAreReadFromTheirSide) {
    // Characters only change places and brackets are not mirrored: "(2003)" after Hebrew becomes
    // ")2003(", with its digits in their old order. Each line is turned by itself, and line breaks
    // stay where they are.
    const std::pair<const char*, const char*> cases[] = {{"", ""},
                                                         {"Mars (4)", "Mars (4)"},
                                                         {"מאדים", "םידאמ"},
                                                         {"Mars מאדים 4", "Mars 4 םידאמ"},
                                                         {"מאדים Mars 4", "Mars 4 םידאמ"},
                                                         {"מאדים (2003)", ")2003( םידאמ"},
                                                         {"المريخ 12.5%", "%12.5 خيرملا"},
                                                         {"אב\nab\n\nגד\n", "בא\nab\n\nדג\n"},
                                                         {"🚀 אב", "בא 🚀"}};
    for (const auto& [text, shown] : cases)
        EXPECT_EQ(BidiConvert::Instance().Convert(text), shown) << text;
    // U+2029 separates paragraphs, and ConvertParagraph takes only one.
    EXPECT_THROW(BidiConvert::Instance().ConvertParagraph("a\u2029b"), Engine::ArgumentError);
}

/// One character of each class, and brackets: any of them beside any other.
TEST_F(Bidi, AllLinesHaveTheOrderThatIcuGivesThem) {
    const std::u16string characters =
        u"aבج1٣+$,;\u0300\u0009 !()[]\u202A\u202B\u202C\u202D\u202E\u2066\u2067\u2068\u2069\u200B";
    const BidiCharmap map("unicodesym.txt", Engine::Files::Read("content/data/unicodesym.txt"));
    const BidiBracketMap brackets("unicodebra.txt",
                                  Engine::Files::Read("content/data/unicodebra.txt"));
    std::minstd_rand random(1);
    for (int i = 0; i < 20000; ++i) {
        std::u16string text;
        for (unsigned length = 1 + random() % 14; length > 0; --length)
            text += characters[random() % characters.size()];
        const auto classes = map.getCodes(text);
        const BidiParagraph paragraph(classes, brackets.getBracketTypes(text),
                                      brackets.getBracketValues(text));
        std::vector<size_t> order = paragraph.Order(), expected = OrderByIcu(text);
        // Nobody sees where a sign without width stands.
        for (auto* places : {&order, &expected})
            std::erase_if(*places, [&](size_t i) { return text[i] >= 0x200B && text[i] < 0x2070; });
        std::ostringstream info;
        map.dumpInfo(info, text);
        ASSERT_EQ(order, expected) << info.str();
    }
}

TEST_F(Bidi, DamagedTablesAreRefused) {
    EXPECT_THROW(BidiCharmap("t", ""), Engine::IoError);
    EXPECT_THROW(BidiCharmap("t", "1234"), Engine::IoError);
    // The length is passed because the literal begins with zero bytes and would otherwise end at
    // once.
    EXPECT_THROW(BidiCharmap("t", std::string("\0\0\0\0\x7F", 5)), Engine::IoError);
    EXPECT_THROW(BidiBracketMap("t", "()"), Engine::IoError);
}

}  // namespace
