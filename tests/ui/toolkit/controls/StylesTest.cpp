/*
 * Loads style files from temporary content and checks the colours and font sizes that Styles finds
 * for a key in the current mode. The tests cover the forms an entry may take, the errors logged
 * for a faulty file and the defaults for what is missing. A file has to be loaded and a mode
 * chosen before a key leads anywhere. The last test is apart from these and covers the colouring
 * of links in rich text.
 */
#include "ui/toolkit/controls/Styles.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "tests/support/TemporaryContent.h"
#include "ui/toolkit/controls/ColorHexExtension.h"
#include "ui/toolkit/controls/UIUtils.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

// ColorByKey returns this when it finds no colour, a tone chosen nowhere in the test files.
const Color Yellow{1, 235 / 255.0f, 4 / 255.0f, 1};

}  // namespace

TEST(Styles, AnEntryHasOneOfManyForms) {
    // An entry is a tag, a number, a list of channels or a tag with an alpha. Alpha counts in
    // percent, written directly (50 gives 0.5) or by name ("faint" is 40 and gives 0.4), while
    // channels run to 255, so 51 gives 0.2. "title" is both a colour and a font size, and the
    // lookup that is called decides which one "both" means.
    const TemporaryContent content{{"data/styles.json", R"({
        "colors": {"white": [255, 255, 255, 255], "half": [255, 0, 51, 128], "title": [0, 0, 0, 255]},
        "alpha": {"faint": 40}, "fontSizes": {"title": 18},
        "modes": {"normal": {
            "percent": ["white", 50], "named": ["white", "faint"], "numbers": [51, 102, 0, 255],
            "tag": "half", "size": 12, "text": "14", "both": "title"}}})"}};
    Styles styles;
    styles.Load("styles.json");
    styles.SetCurrentModeTag("normal");
    const std::pair<const char*, Color> colors[] = {{"percent", {1, 1, 1, 0.5f}},
                                                    {"named", {1, 1, 1, 0.4f}},
                                                    {"numbers", {0.2f, 0.4f, 0, 1}},
                                                    {"tag", {1, 0, 0.2f, 128 / 255.0f}}};
    for (const auto& [key, expected] : colors)
        EXPECT_EQ(styles.ColorByKey(key), expected) << key;
    const std::pair<const char*, int> sizes[] = {{"size", 12}, {"text", 14}, {"both", 18}};
    for (const auto& [key, expected] : sizes)
        EXPECT_EQ(styles.FontSizeByKey(key), expected) << key;
}

TEST(Styles, FaultsOfTheFileAreNamed) {
    // The outer brace stays open here. The cases that use it append their modes and close it.
    const std::string head = R"({"colors": {"white": [255, 255, 255, 255]}, "fontSizes": {}, )";
    // The cases go deeper into the file step by step, since a fault further up would hide the one
    // that is meant. 1e99 is valid JSON but far beyond the range of an integer.
    const std::tuple<const char*, std::string, std::string> cases[] = {
        {"missing", "", "can't load"},
        {"no JSON", "{", "can't parse"},
        {"no colours", "{}", "can't load color tags"},
        {"a number as colour", R"({"colors": {"red": 7}})", "tag red isn't color"},
        {"no sizes", R"({"colors": {}})", "can't load fontSize tags"},
        {"no modes", head + R"("a": 0})", "can't load modes"},
        {"unknown tag", head + R"("modes": {"normal": {"a": "blue"}}})", "there isn't tag blue"},
        {"an object", head + R"("modes": {"normal": {"a": {}}}})",
         "color tag a isn't tag or color"},
        {"no integer", head + R"("modes": {"normal": {"a": 1e99}}})",
         "color tag a isn't tag or color"},
    };
    for (const auto& [name, json, message] : cases) {
        const TemporaryContent content{{"data/styles.json", json}};
        // A new log and a new Styles for each case keep the errors of one file out of the next.
        Log::Capture log;
        Styles().Load("styles.json");
        const auto errors = log.Texts(LogLevel::Error);
        ASSERT_FALSE(errors.empty()) << name;
        // Just the first error is compared, so others may follow it.
        EXPECT_EQ(errors[0], "Styles Error: " + message) << name;
    }
}

TEST(Styles, WhatIsMissingCanBeSeen) {
    const TemporaryContent content{{"data/styles.json", R"({
        "colors": {"white": [255, 255, 255, 255]}, "fontSizes": {},
        "modes": {"normal": {"text": "white"}, "night": {"text": [255, 0, 0, 255]}}})"}};
    Styles styles;
    Log::Capture log;
    // Before a file is loaded the defaults come back without an error in the log.
    EXPECT_EQ(styles.ColorByKey("text"), Yellow);
    EXPECT_EQ(styles.FontSizeByKey("text"), 100);
    EXPECT_TRUE(log.Take().empty());

    styles.Load("styles.json");
    int changes = 0;
    const Subscription changed = styles.OnModeChanged.Add([&] { ++changes; });
    // Two changes come from four calls: the second "normal" changes nothing, and "dawn" isn't in
    // the file and is logged instead.
    for (const char* mode : {"normal", "normal", "dawn", "night"})
        styles.SetCurrentModeTag(mode);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(styles.ColorByKey("text"), Color(1, 0, 0, 1));
    // "white" is a tag in the file but not a key of the mode, so it isn't found.
    EXPECT_EQ(styles.ColorByKey("white"), Yellow);
    // The second key stands in for the first. Of the three lookups of "white" one error remains in
    // the log below.
    EXPECT_EQ(styles.ColorByKey("white", "text"), Color(1, 0, 0, 1));
    Color color;
    EXPECT_FALSE(styles.ColorByKey("white", color));
    EXPECT_EQ(styles.FontSizeByKey("title"), 100);
    EXPECT_THAT(log.Texts(LogLevel::Error), ElementsAre("Styles Error: mode dawn not loaded",
                                                        "Styles Error: color tag white not exist",
                                                        "Styles Error: font tag title not exist"));
}

TEST(UIUtils, LinksAreColoured) {
    // 0.999 × 255 is 254.7. ColorizeHrefs cuts it to fe, while Hex below rounds it to ff.
    const auto color = [](const std::string&) { return Color{0.999f, 0, 1, 1}; };
    const std::pair<const char*, const char*> cases[] = {
        {"no link", "no link"},
        {"a <a href=x>b</a> c <a href=y>d</a>",
         "a <a href=x><color=#fe00ffff>b</color></a> c <a href=y><color=#fe00ffff>d</color></a>"},
        {"broken <a href", "broken <a href"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Corvane::Interface::UIUtils::ColorizeHrefs(text, color), expected);
    EXPECT_EQ(ColorHexExtension::Hex(color("")), "ff00ffff");
}
