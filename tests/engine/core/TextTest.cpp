#include "engine/core/Text.h"

#include <gtest/gtest.h>

namespace Engine {

TEST(Text, DecodesWithAndWithoutMarks) {
    using namespace std::string_literals;
    const std::pair<std::string, std::string> cases[] = {
        {"plain é", "plain é"},
        {"\xEF\xBB\xBFmarked", "marked"},
        {"\xFF\xFE\x41\x00\x3D\xD8\x00\xDE"s, "A😀"},
        {"\xFE\xFF\x00\x41\xD8\x3D\xDE\x00"s, "A😀"},
        {"\xFE\xFF\xD8\x3D\x00\x41\x00"s,
         "\xEF\xBF\xBD"
         "A"},  // Half a pair, and an odd byte.
        {"cut \xC3", "cut \xEF\xBF\xBD"},
        {"a\xFF"
         "b",
         "a\xEF\xBF\xBD"
         "b"},
        {"", ""},
    };
    for (const auto& [bytes, expected] : cases)
        EXPECT_EQ(Text::Decode(bytes), expected);
    EXPECT_EQ(Text::ToUtf16("A😀"), u"A😀");
    EXPECT_EQ(Text::FromUtf16(u"A😀"), "A😀");
}

}  // namespace Engine
