/*
 * Checks that fonts find glyphs across scripts and locales, cope with missing files, and keep
 * their glyphs usable while their texture grows. Fonts come from shared helpers or straight from a
 * JSON list of files. Some tests ask the font itself for glyphs; others go through TextLayout and
 * compare the resulting sizes and places.
 */
#include "engine/text/Font.h"

#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/math/Rect.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/text/CodePoints.h"
#include "engine/text/TextLayout.h"
#include "tests/support/Fonts.h"

namespace Engine {
namespace {

TEST(Font, HasACharacterForEveryLanguage) {
    const char* const names[] = {"Märs",   "Planète", "Füllő", "Марс",  "火星",
                                 "かセイ", "화성",    "ção",   "\uFFFD"};
    const Ref<Font> font = SansFont();
    for (const char* name : names) {
        for (const char32_t c : Text::ToCodePoints(name)) {
            for (const FontStyle style : {FontStyle::Normal, FontStyle::Bold, FontStyle::Italic,
                                          FontStyle::BoldAndItalic}) {
                const auto glyph = font->GetGlyph(c, 20, style);
                ASSERT_TRUE(glyph) << name;
                EXPECT_GT(glyph->MaxX, glyph->MinX) << name;
            }
        }
    }
    // A code point for private use, which the font must report as missing.
    EXPECT_FALSE(font->GetGlyph(0xE000, 20));
}

TEST(Font, HanCharactersFollowTheLanguage) {
    const std::pair<const char*, const char*> cases[] = {
        {"ja_JP", "JP"}, {"zh_CN", "SC"}, {"zh_TW", "TC"}, {"ko_KR", "KR"}, {"en_US", "JP"}};
    // A copy, put back at the end, since the current profile is shared with other tests.
    const DeviceProfile before = DeviceProfile::Current();
    for (const auto& [locale, region] : cases) {
        DeviceProfile::Current().SetLocale(locale);
        // Made after the locale is set, and anew for each one, so that it can take up the
        // language.
        const Ref<Font> font = MakeSansFont();
        const FontFace& expected = *FontFiles::Open(*FontFiles::Find("NotoSansCJK-Regular.ttc"),
                                                    std::string("Noto Sans CJK ") + region);
        // Compares addresses, so this relies on FontFiles::Open giving the same face object for
        // the same file and name. For en_US the Japanese face is expected.
        EXPECT_EQ(font->FaceFor(U"直", FontStyle::Normal)->file.get(), &expected) << locale;
    }
    DeviceProfile::Current() = before;
}

TEST(Font, MissingFilesNameTheirPackage) {
    Log::Capture log;
    // The first file is missing, so its package must be named in the log, and the second file has
    // to supply the glyphs and the line height.
    const auto font = Make<Font>("Odd", Json::parse(R"({"normal": [
        {"file": "Nowhere.ttf", "package": "fonts-nowhere"}, {"file": "NotoSans-Regular.ttf"}]})"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "fonts-nowhere"));
    EXPECT_GT(font->LineHeight(20), 0);

    // With no usable file at all, a font still exists, but it has no glyphs and its text has no
    // size.
    const auto none = Make<Font>("None", Json::parse(R"({"normal": [{"file": "Nowhere.ttf"}]})"));
    TextStyle style;
    style.Font = none;
    EXPECT_EQ(TextLayout("abc", style).Size().x, 0);
    EXPECT_EQ(TextLayout("abc", style).Height(), 0);
    EXPECT_FALSE(none->GetGlyph('a', 20));
}

// The way labels on globes are built: glyph rectangles around the middle of the layout.
TEST(Font, GlyphsCentreALabelOnItsNode) {
    const Ref<Font> font = SansFont();
    TextStyle style;
    style.Font = font;
    style.FontSize = 40;
    const std::string text = "Hxg";
    const TextLayout layout(text, style);
    const Vector2 size = layout.Size();
    std::vector<Rect> boxes;
    for (int i = 0; i < layout.Length(); ++i) {
        const auto glyph = font->GetGlyph(text[i], 40);
        ASSERT_TRUE(glyph);
        const float x = layout.Cursor(i).x - size.x / 2 + static_cast<float>(glyph->MinX);
        // The layout counts y downwards from its top, whereas the boxes count upwards from the
        // middle, hence the subtraction. This is the upper edge, so the height is taken off for
        // the rectangle's origin.
        const float y = size.y / 2 + (static_cast<float>(glyph->MaxY) - layout.Cursor(i).y);
        const auto width = static_cast<float>(glyph->MaxX - glyph->MinX);
        const auto height = static_cast<float>(glyph->MaxY - glyph->MinY);
        boxes.push_back({x, y - height, width, height});
    }
    // If the label is centred, the left edge and the right edge cancel out. The tolerance leaves
    // room for the blank margins beside the letters.
    EXPECT_NEAR(boxes.front().xMin() + boxes.back().xMax(), 0, 4);
    EXPECT_NEAR(boxes.front().Center().y, 0, 2);  // The capital stands in the middle,
    // A capital is 0.714 of the font size high, here 28.56; below, the g reaches 0.240 of it under
    // the baseline, here 9.6.
    EXPECT_NEAR(boxes.front().height, 40 * 0.714, 1);
    EXPECT_NEAR(boxes.front().yMin(), boxes[1].yMin(), 1);          // all on one baseline,
    EXPECT_NEAR(boxes[2].yMin(), boxes[1].yMin() - 40 * 0.240, 1);  // with descenders below.
}

TEST(Font, MakesRoomForMoreGlyphs) {
    const Ref<Font> font = MakeSansFont();
    const auto before = *font->GetGlyph('a', 100);
    int rebuilt = 0;
    // The event is shared by all fonts, so the handler checks which one it speaks of. The
    // subscription is held in a variable so that it lasts through both loops.
    const Subscription subscription = Font::TextureRebuilt().Add([&](Font* which) {
        EXPECT_EQ(which, font.Get());
        ++rebuilt;
    });
    // Asks for ever more Han characters until the texture has to grow; the upper bound ends the
    // loop if it never does.
    for (char32_t c = 0x4E00; rebuilt == 0 && c < 0x9000; ++c)
        font->GetGlyph(c, 100);
    ASSERT_EQ(rebuilt, 1);
    // The texture is twice as large, and the glyph is where it was.
    EXPECT_NEAR(font->GetGlyph('a', 100)->TopRight.x, before.TopRight.x / 2, 1e-6);

    for (char32_t c = 0x4E00; rebuilt == 1 && c < 0x9000; ++c)
        font->GetGlyph(c, 100);
    EXPECT_EQ(rebuilt, 2);
    // After the second growth the glyph's measures must be unchanged, and its place in the texture
    // must still have some width.
    const auto after = *font->GetGlyph('a', 100);
    EXPECT_EQ(after.MaxX, before.MaxX);
    EXPECT_LT(after.TopLeft.x, after.TopRight.x);
}

}  // namespace
}  // namespace Engine
