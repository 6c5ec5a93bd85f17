/*
 * Checks a reader and writer for tables of the form "key" = "value"; with comments and escapes.
 * Read takes a string or a stream and must give the same pairs for both; malformed text throws a
 * FormatError whose wording is pinned here. What Write and ToString produce must read back to the
 * same items. The line reader is tested with both kinds of source too.
 */
#include "foundation/texts/StringList.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/core/Errors.h"
#include "foundation/texts/StringHelper.h"

namespace {

using Pairs = std::vector<StringList::Pair>;

}  // namespace

TEST(StringList, ReadsTables) {
    const std::pair<std::string, Pairs> cases[] = {
        {"", {}},
        {" \n// only a comment", {}},
        {";;; \"a\" = \"1\"; /* open end", {{"a", "1"}}},
        {"\"a\"=\"1\";\"b\"=\"2\";", {{"a", "1"}, {"b", "2"}}},
        {"\"a\" /*=*/ = // x\r\n \"1\" /***/ ;", {{"a", "1"}}},
        {"\"a\"=\"1\";\"a\"=\"\";\"a\"=\"2\";", {{"a", "2"}}},
        {"\"a\"=\"1\";\"a\"=\"\";", {{"a", "1"}}},
        {"\"a\"=\"\";", {{"a", ""}}},
        {"\"a\"=\"two\nlines\";", {{"a", "two\nlines"}}},
        {R"("a"="\"\'\/\\\b\f\n\r\t\u00e9\U00E9\uD83D\uDE00";)", {{"a", "\"'/\\\b\f\n\r\téé😀"}}},
        {R"("a"="\uD83Dx";)", {{"a", "\uFFFDx"}}},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(StringList::Read(text).Items(), expected) << text;
        std::istringstream stream(text);
        EXPECT_EQ(StringList::Read(stream).Items(), expected) << text;
    }
}

TEST(StringList, TellsWhatIsWrongWithATable) {
    // Positions are (line:column), both counted from 0: in the second case x stands in the second
    // line after two spaces, hence (1:2). The messages about unknown escapes count lines from 1
    // instead.
    const std::pair<std::string, std::string> cases[] = {
        {"key", "Invalid token found at (0:0)"},
        {"\"a\"\n  x", "Invalid token found at (1:2)"},
        {"\"a\" = \"1\"", "Missing value for key at the end of the file"},
        {"\"a\"", "Missing definition for key at the of the file"},
        {"\"a\";", "Single text without valid assignment found: \"a\""},
        {"\"a\"\n = ;", "Incomplete definition at: (1:3)"},
        {"= \"a\";", "Empty assignment found"},
        {"\"\" = \"a\";", "Empty assignment found"},
        {"\"a\" == \"b\";", "Double identity operator found"},
        {"\"a\" \"b\";", "Missing identity operator"},
        {"\"a\"=\"b\" \"c\";", "Invalid definition found at: (0:8)"},
        {" /a", "Invalid comment token at (0:1)"},
        {"\"a\" /", "Invalid comment token at (0:4)"},
        {"\"abc", "Unexpected end of file while reading a string: \"abc\""},
        {"\"\\u00e\"", "Invalid escape definition of Unicode character: \""},
        {"\"\\x\"", "Unknown escape combination: x at line 1"},
        {"\"\n\\x\"", "Unknown escape combination: x at line 2"},
        // Columns count UTF-16 units.
        {"\"😀\" x", "Invalid token found at (0:5)"},
    };
    for (const auto& [text, message] : cases) {
        try {
            StringList::Read(text);
            // Without this, a text that is accepted by mistake would pass unnoticed.
            ADD_FAILURE() << text;
        } catch (const Engine::FormatError& error) {
            EXPECT_EQ(error.what(), message) << text;
        }
    }
}

TEST(StringList, ReadsBackWhatItWrites) {
    const StringList table({{"k\"1", "tab\t back\\slash \b quote\" line\r\n feed\f 😀"}, {"b", ""}});
    std::ostringstream stream;
    table.Write(stream);
    EXPECT_EQ(StringList::Read(table.ToString()).Items(), table.Items());
    EXPECT_EQ(StringList::Read(stream.str()).Items(), table.Items());
    // A line feed inside a value is written as an escape, while each entry ends with a real CR LF.
    EXPECT_EQ(StringList(Pairs{{"a", "x\ny"}}).ToString(), "\"a\" = \"x\\ny\";\r\n");
}

TEST(StringList, KeepsTheOrderAfterARemoval) {
    StringList table({{"a", "1"}, {"b", "2"}, {"c", "3"}});
    EXPECT_TRUE(table.Remove("a"));
    EXPECT_FALSE(table.Remove("a"));
    // A key that was removed comes back at the end, whereas adding the existing "c" changes its
    // value in place. So the order is b, c, a.
    table.Add("a", "4");
    table.Add("c", "5");
    EXPECT_EQ(table.Items(), (Pairs{{"b", "2"}, {"c", "5"}, {"a", "4"}}));
    std::string value = "kept";
    // A failed lookup must leave the caller's variable untouched.
    EXPECT_FALSE(table.TryGetValue("d", value));
    EXPECT_EQ(value, "kept");
}

TEST(StringHelper, ReadsLinesWithAnyEnd) {
    // CR LF is one line end, and CR or LF alone is one as well. The two LF after "three" therefore
    // enclose an empty line, and "five" needs no end.
    const std::string text = "one\r\ntwo\rthree\n\nfive";
    std::istringstream stream(text);
    const std::unique_ptr<IStringReader> readers[] = {StringHelper::CreateReader(text),
                                                      StringHelper::CreateReader(stream)};
    for (const auto& reader : readers) {
        for (const char16_t* line : {u"one", u"two", u"three", u"", u"five"})
            EXPECT_EQ(reader->ReadLine(), line);
        // nullopt marks the end, which keeps it apart from an empty line.
        EXPECT_EQ(reader->ReadLine(), std::nullopt);
        EXPECT_TRUE(reader->IsEof());
    }
}
