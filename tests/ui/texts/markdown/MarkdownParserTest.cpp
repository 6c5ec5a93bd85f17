/*
 * Checks the Markdown parser by writing its blocks as one short line, so that a table of texts and
 * expected lines can cover headers, rows, paragraphs, links and bold. A second test gives it
 * markup repeated thousands of times and a broken byte, and expects the text to survive.
 */
#include "ui/texts/markdown/MarkdownParser.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "tests/support/Repeated.h"

using namespace Corvane::Markdown;

namespace {

/// "h2:Title|text:A paragraph|-:a row|3:another"
std::string Told(const std::string& text) {
    std::string result;
    for (const BlockPtr& block : MarkdownParser::Parse(text)) {
        // A block that is none of the three types below is told as plain text.
        std::string kind = "text";
        if (const auto* header = dynamic_cast<const HeaderBlock*>(block.get()))
            kind = fmt::format("h{}", header->Level());
        else if (const auto* row = dynamic_cast<const OrderedListBlock*>(block.get()))
            kind = std::to_string(row->Index());
        else if (dynamic_cast<const UnorderedListBlock*>(block.get()))
            kind = "-";
        result += (result.empty() ? "" : "|") + kind + ":" + block->Text();
    }
    return result;
}

TEST(MarkdownParser, TurnsTextsIntoBlocks) {
    // A tab fills up to the next multiple of four columns, so "ab\tc" gets two blanks. A row
    // number too large for a 32-bit int leaves the line as text. In "**open ***a**" the first of
    // the three stars belongs to the bold text and the other two close it.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {" \n\t\n\r\n", ""},
        {"One line", "text:One line"},
        {"A\r\nB\n\n\n  C\n", "text:A\nB\n\nC"},
        {"# Title", "h1:Title"},
        {"Before\n## Title ##\n\nAfter", "text:Before|h2:Title|text:After"},
        {"####### seven", "text:####### seven"},
        {"A\n- b\n- c\n\nD", "text:A|-:b|-:c|text:D"},
        {"3. Saturn", "3:Saturn"},
        {"    - four blanks", "text:- four blanks"},
        {"99999999999. row\n- b", "text:99999999999. row|-:b"},
        {"ab\tc\n\n-\tд", "text:ab  c|-:д"},
        {"See [Saturn](self://select/typeID=2 \"The \"ringed\" one\")!",
         "text:See <a href=\"self://select/typeID=2\" title=\"The &quot;ringed&quot; one\">"
         "Saturn</a>!"},
        {"[](<https://a.example/b_(c)>)",
         "text:<a href=\"https://a.example/b_(c)\">https://a.example/b_(c)</a>"},
        {"[at https://a.example](b)", "text:<a href=\"b\">at https://a.example</a>"},
        {"[a [b] c](d) and [no link]", "text:<a href=\"d\">a [b] c</a> and [no link]"},
        {"**very** __old__ ** not ** **open", "text:<b>very</b> <b>old</b> ** not ** **open"},
        {"**open ***a** __b__ __c", "text:<b>open *</b>a** <b>b</b> __c"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Told(text), expected) << text;
}

TEST(MarkdownParser, GivesUpOnHostileTextsAndKeepsThem) {
    const Engine::Log::Capture log;
    const std::string brackets(5000, '['), stars = "**" + std::string(20'000, '*');
    EXPECT_EQ(Told(brackets), "text:" + brackets);
    EXPECT_FALSE(Told(stars).empty());
    // None of the 12,000 openings is ever closed, yet the pair of underscores behind them must
    // still become bold.
    const std::string open = Repeated(12'000, "**open ");
    EXPECT_EQ(Told(open + "__bold__ __open"), "text:" + open + "<b>bold</b> __open");
    // \xff is never valid in UTF-8, and such a text keeps even its link as it was written.
    EXPECT_EQ(Told("broken \xff [a](b)"), "text:broken \xff [a](b)");
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Warning, "without its markup"));
}

}  // namespace
