/*
 * Runs rich text through TagProcessing::Process and checks its three results: the text without
 * link tags, a map of the style tags left in it, and the links with their places. Input is UTF-8
 * while the results count code points, so the text is converted back before it is compared. Tags
 * that do not pair up or never close must stay plain text.
 */
#include "ui/toolkit/drawing/TagProcessing.h"

#include <gtest/gtest.h>

#include "engine/text/CodePoints.h"

namespace Corvane::Interface {
namespace {

TEST(TagProcessing, TellsTagsLinksAndTextApart) {
    struct Case {
        const char* text;
        const char* rest;  // Without link tags
        const char* tags;  // "#" below each character of a style tag
        // Start, length and target. The start skips style tags as well: in "<b>é</b>火星" the link
        // begins at code point 8 but is expected at 1, right after the é.
        std::vector<std::tuple<int, int, std::string>> links;
    };
    const Case cases[] = {
        {"text<a href=\"x\">link</a>more", "textlinkmore", "            ", {{4, 4, "x"}}},
        {"<b>text</b>", "<b>text</b>", "###    ####", {}},
        {"<b>x</i>", "<b>x</i>", "        ", {}},
        {"a<a name=\"x\">b</a>c", "abc", "   ", {}},
        {"a</a>", "a</a>", "     ", {}},
        {"<quad x=1/>a", "<quad x=1/>a", "########### ", {}},
        {"<b>é</b><a href=\"x\">火星</a>", "<b>é</b>火星", "### ####  ", {{1, 2, "x"}}},
        {"<size=9>a</size> <a href=\"1\">b</a><a href=\"2\">c</a>",
         "<size=9>a</size> bc",
         "######## #######   ",
         {{2, 1, "1"}, {3, 1, "2"}}},
        {"a < b <size", "a < b <size", "           ", {}},
        {"<size<a href=\"x\">y</a>", "<size<a href=\"x\">y</a>", "                      ", {}},
    };
    for (const Case& c : cases) {
        const TagProcessingResult result = TagProcessing::Process(std::string_view(c.text));
        EXPECT_EQ(Engine::Text::FromCodePoints(result.StringWithoutNonEngineTags), c.rest);
        std::string tags;
        // With one mark for each entry, the comparison also checks the length of the map.
        for (const bool isTag : result.IsTagMapWithoutNonEngineTags)
            tags += isTag ? '#' : ' ';
        EXPECT_EQ(tags, c.tags) << c.text;
        std::vector<std::tuple<int, int, std::string>> links;
        for (const HrefInfo& href : result.Hrefs)
            links.emplace_back(href.Start, href.Length, href.Href);
        EXPECT_EQ(links, c.links) << c.text;
    }
}

}  // namespace
}  // namespace Corvane::Interface
