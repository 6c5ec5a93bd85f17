/*
 * Checks how SpriteText fits, wraps, aligns and localizes text, and where its links lie and react.
 * The usual path is to set the size of the control and the text, call Layout and read the outcome,
 * since fitting and placing happen in Layout. Widths are measured with the font itself through
 * WidthOf, so the expectations don't hold numbers of one font. The height of a line does appear as
 * a number, 19 points at size 14.
 */
#include "ui/toolkit/drawing/SpriteText.h"

#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "tests/support/FixedTime.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

/// A text on a screen of 1000 × 800 pixels, one of which is a point.
class SpriteTextTest : public testing::Test {
protected:
    SpriteTextTest() : runtime_(FixedTime(1000, 800)) {
        runtime_.Step();
        text = Node::Create("Text")->Add<SpriteText>();
        text->forcedScale = 1;
        text->SetFont(Resources::Load<SpriteFontDefinition>("Fonts/Regular"));
        text->SetBaseCharacterSize(14);
    }

    float WidthOf(const std::string& str, float size) {
        return text->GetTextWidthForCharacterSize(str, size);
    }

    Runtime runtime_;
    // Declared after the runtime, so the reference is released before the runtime goes.
    Ref<SpriteText> text;
};

TEST_F(SpriteTextTest, ShrinksThenCuts) {
    const std::string title = "Apollo 11 Lunar Module";
    struct Case {
        float fitsAt;  // The control is as wide as the text at that size.
        float smallest;
        float size;
        bool isCut;
    };
    // A text too wide for the control shrinks down to the smallest size and is cut if that isn't
    // enough: at a width that fits 8 with 10 as the limit, it stays at 10 and is cut. A limit of
    // 0, or one above the base size such as 20, turns shrinking off, so the text stays at 14 and
    // is cut.
    const Case cases[] = {{14, 10, 14, false}, {12, 10, 12, false}, {10, 10, 10, false},
                          {8, 10, 10, true},   {12, 0, 14, true},   {12, 20, 14, true}};
    for (const Case& c : cases) {
        text->SetMinCharacterSize(c.smallest);
        text->DesignSize = {WidthOf(title, c.fitsAt), 30};
        // The title is the same in all cases. Emptying the text first makes setting it a change
        // each time.
        text->SetText("");
        text->SetText(title);
        text->Layout(nullptr);
        EXPECT_EQ(text->RealCharacterSize(), c.size) << c.fitsAt;
        EXPECT_EQ(text->DisplayString() != title, c.isCut) << c.fitsAt;
        EXPECT_LE(text->RealTextWidth(), text->DesignSize.x + 0.1f);
    }
    // With more room the text grows again.
    text->SetMinCharacterSize(10);
    // Only the width changes here. Layout must notice that by itself, without a new SetText.
    text->DesignSize.x = 500;
    text->Layout(nullptr);
    EXPECT_EQ(text->RealCharacterSize(), 14);
    EXPECT_EQ(text->DisplayString(), title);
}

TEST_F(SpriteTextTest, HeightFollowsAParagraph) {
    text->multiline = true;
    text->HasVerticalLimit = false;
    // The point added to the width keeps rounding from pushing "two" onto the next line.
    text->DesignSize = {WidthOf("one two", 14) + 1, 5};
    // The last of the tab's four blanks is spent on the line break, so three remain behind
    // "three".
    text->SetText("one two three\tfour five");
    text->Layout(nullptr);
    text->Layout(nullptr);
    EXPECT_EQ(text->DisplayString(), "one two\nthree   \nfour five");  // A tab is four blanks.
    EXPECT_EQ(text->DesignSize.y, 3 * 19);  // 1.069 and 0.293 of 14, rounded
    EXPECT_EQ(text->RealTextHeight(), 3 * 19);

    // With the limit on, 40 points hold two lines of 19 but not a third. The second line is cut
    // and ends in dots, and the height of the control stays.
    text->HasVerticalLimit = true;
    text->SetText("one two three four");
    text->DesignSize.y = 40;
    text->Layout(nullptr);
    EXPECT_EQ(text->DisplayString(), "one two\nthree f...");
}

TEST_F(SpriteTextTest, SizesInTagsArePoints) {
    text->SetRichText(true);
    // At scale 1 a size in pixels and one in points would look alike. Here the base size is 14 × 3
    // = 42 pixels, so a tag read as 28 pixels would make the text narrower instead of twice as
    // wide.
    text->forcedScale = 3;
    const float width = WidthOf("<size=28>Moon</size>", 14);
    EXPECT_NEAR(width, 2 * WidthOf("Moon", 14), 1);
}

TEST_F(SpriteTextTest, SimpleTextsFollowTheScaleOfTheWindow) {
    text->IsSimple = true;
    text->SetText("Mars");
    text->Layout(nullptr);
    const int size = text->TextMesh().FontSize();
    // The new scale must reach the mesh through Layout alone, though the text stays the same.
    text->forcedScale = 2;
    text->Layout(nullptr);
    EXPECT_EQ(text->TextMesh().FontSize(), 2 * size);
}

TEST_F(SpriteTextTest, SimpleTextsGiveTheControlItsSize) {
    text->IsSimple = true;
    text->SetText("one two");
    // No Layout is needed before this: a simple text sizes its control as soon as it is set.
    EXPECT_EQ(text->DesignSize.x, text->RealTextWidth());
    EXPECT_EQ(text->DesignSize.y, 19);
    EXPECT_GT(text->DesignSize.x, 40);
}

TEST_F(SpriteTextTest, TemplateTextsComeFromStringTables) {
    LaterServices::Current().Localize = [](const std::string& key, const std::string& table) {
        return table + ":" + key;
    };
    // The key stands between two pairs of percent signs, and a star separates it from the name of
    // its table. Text around the key is dropped. A single percent sign or a lone pair isn't a key,
    // so such texts stay as they are.
    const std::pair<const char*, const char*> cases[] = {{"%%OK%%", ":OK"},
                                                         {"%%OK*menu%%", "menu:OK"},
                                                         {"a %%OK%% b", ":OK"},
                                                         {"100 %", "100 %"},
                                                         {"100 %% sure", "100 %% sure"}};
    for (const auto& [written, shown] : cases)
        EXPECT_EQ(SpriteText::LocalizeString(written), shown);

    // Only those: what code sets before the control first wakes up is taken as it is.
    Node* asleep = Node::Create("Asleep");
    asleep->SetActive(false);
    auto* sleeping = asleep->Add<SpriteText>();
    sleeping->SetText("%%OK%%");
    asleep->SetActive(true);
    EXPECT_EQ(sleeping->Text(), "%%OK%%");
}

TEST_F(SpriteTextTest, LettersStandOnWholePixels) {
    // Odd sizes put the edges between two pixels, at -100.5 and 100.5. Halves are rounded up,
    // which gives -100 on the left and 101 on the right.
    text->DesignSize = {201, 31};
    text->SetText("one");
    const std::pair<HorizontalAlignment, float> cases[] = {{HorizontalAlignment::Left, -100},
                                                           {HorizontalAlignment::Center, 0},
                                                           {HorizontalAlignment::Right, 101}};
    for (const auto& [alignment, x] : cases) {
        text->SetHorizontalAlignment(alignment);
        text->Layout(nullptr);
        EXPECT_EQ(text->TextMeshSceneObject().Position(), (Vector3{x, 0, 0}));
    }
}

TEST_F(SpriteTextTest, LinksCoverTheirCharacters) {
    struct Case {
        const char* text;
        // The control is made as wide as this text, which decides where the line breaks.
        const char* asWideAs;
        // For each frame the line, what stands before it there, and what it covers.
        std::vector<std::tuple<int, std::string, std::string>> frames;
    };
    const Case cases[] = {
        {"see <a href=\"x\">the Moon</a> now", "see the Moon now", {{0, "see ", "the Moon"}}},
        {"see <a href=\"x\">the Moon</a> now", "see the", {{0, "see ", "the"}, {1, "", "Moon"}}},
        // The blank behind the link goes at the wrap, the link stays whole.
        {"see <a href=\"x\">it</a> now", "see it", {{0, "see ", "it"}}},
        {"<b>see</b> <a href=\"x\">it</a>", "see", {{1, "", "it"}}},
        {"<size<a href=\"x\">it</a>", "see it now", {}},
    };
    text->SetRichText(true);
    text->multiline = true;
    text->HasVerticalLimit = false;
    for (const Case& c : cases) {
        text->DesignSize = {WidthOf(c.asWideAs, 14) + 3, 10};
        text->SetText(c.text);
        text->Layout(nullptr);
        // The frames of all links are put into one list in reading order, to compare them with the
        // case one by one.
        std::vector<Rect> frames;
        for (const HrefInfo& href : text->Hrefs())
            frames.insert(frames.end(), href.Frames.begin(), href.Frames.end());
        ASSERT_EQ(frames.size(), c.frames.size()) << c.text;
        for (size_t i = 0; i < frames.size(); ++i) {
            const auto& [line, before, covered] = c.frames[i];
            // Frames are measured from the left edge and the top of the text, and a line further
            // down adds 19 to y.
            EXPECT_NEAR(frames[i].x, WidthOf(before, 14), 1) << c.text;
            EXPECT_NEAR(frames[i].width, WidthOf(covered, 14), 1) << c.text;
            EXPECT_EQ(frames[i].y, 19.0f * static_cast<float>(line)) << c.text;
        }
    }
}

TEST_F(SpriteTextTest, ClicksOpenLinks) {
    std::vector<std::string> opened;
    const Subscription opening = text->OpenHref.Add(
        [&](SpriteText&, const OpenHrefEventsArg& arg) { opened.push_back(arg.Href); });
    text->SetRichText(true);
    text->multiline = true;
    text->DesignSize = {WidthOf("one two", 14) + 1, 100};
    text->SetText("one <a href=\"x\">two three</a> four");
    for (const HorizontalAlignment alignment :
         {HorizontalAlignment::Left, HorizontalAlignment::Center, HorizontalAlignment::Right}) {
        text->SetHorizontalAlignment(alignment);
        text->Layout(nullptr);
        // "three" begins the second of three lines, whose middle is that of the control.
        const float share = alignment == HorizontalAlignment::Left     ? 0
                            : alignment == HorizontalAlignment::Center ? 0.5f
                                                                       : 1;
        // The control is centred on the screen of 1000 × 800, so its middle is at 500, 400. The
        // space left beside "three" goes to the right, to both sides or to the left, as the share
        // says.
        const float lineStart =
            500 - text->DesignSize.x / 2 + share * (text->DesignSize.x - WidthOf("three", 14));
        text->OnClick({lineStart + 3, 400});
        EXPECT_EQ(opened.size(), 1) << static_cast<int>(alignment);
        // These two clicks miss: one is a line away, the other just left of where the line starts.
        // Neither may open the link again.
        text->OnClick({lineStart + 3, 400 - 19});
        text->OnClick({lineStart - 4, 400});
        EXPECT_EQ(opened.size(), 1) << static_cast<int>(alignment);
        opened.clear();
    }
}

TEST_F(SpriteTextTest, SurvivesAnyText) {
    const auto repeat = [](std::string_view piece) {
        std::string all;
        while (all.size() < 100'000)
            all += piece;
        return all;
    };
    text->SetRichText(true);
    text->multiline = true;
    // A smallest size below the base size makes these texts go through shrinking as well as
    // cutting.
    text->SetMinCharacterSize(12);
    text->DesignSize = {200, 100};
    // Tags that are never closed or never opened, a word far wider than the control, bytes that
    // aren't valid UTF-8, a huge size in a tag and nothing but line breaks. Whatever the text,
    // Layout must come to an end and stay within the 100 points of the control.
    for (const std::string& hostile :
         {repeat("<b>"), repeat("<size"), repeat("<quad"), repeat("<a href=\""), repeat("word "),
          repeat("w"), repeat("\xFF\xC3"), repeat("<size=99999>x"), repeat("</b>"), repeat("\n")}) {
        text->SetText(hostile);
        text->Layout(nullptr);
        EXPECT_LE(text->RealTextHeight(), 100) << hostile.substr(0, 20);
    }
    // Floats of this magnitude are 128 apart, so a search that goes down point by point would
    // never end. The word must still come out whole, at some size that fits.
    text->SetBaseCharacterSize(2e9f);  // One point less is the same number.
    text->SetText("Moon");
    text->Layout(nullptr);
    EXPECT_LE(text->RealTextHeight(), 100);
    EXPECT_EQ(text->DisplayString(), "Moon");
}

}  // namespace
}  // namespace Corvane::Interface
