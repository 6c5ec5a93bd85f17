/*
 * Feeds small tables, made by hand, to CheckTexts and MakeFiles. Make fills an entry with English
 * in each language, and In then changes a single one, so that a finding can come from that
 * language alone.
 */
#include "tools/texts/Check.h"

#include <gtest/gtest.h>

#include "foundation/texts/StringList.h"

using namespace Corvane::Texts;

namespace {

// Texts are stored in the order of Languages(), so the position there is the index here. The
// language has to be in that list; otherwise the index is past the end.
std::string& In(const char* language, Entry& entry) {
    return entry.texts[std::ranges::find(Languages(), language) - Languages().begin()];
}

/// A text that is the same in all languages but one.
Entry Make(const std::string& english, const std::string& dutch) {
    Entry entry{"KEY", std::vector<std::string>(Languages().size(), english), "main.tsv:2"};
    In("nl", entry) = dutch;
    return entry;
}

}  // namespace

TEST(TextCheck, FindsWhatSomebodyCouldNotRead) {
    struct Case {
        Entry entry;
        const char* finding;
    };
    const Case cases[] = {
        {Make("Sun", "Zon"), ""},
        {Make("Sun", ""), "main.tsv:2: KEY: nl: no text"},
        {Make("%A% and %B%", "%B%, %A%"), ""},
        {Make("Go to %A%", "Ga naar %B%"),
         "main.tsv:2: KEY: nl: other words between percent signs than in English"},
        {Make("%value1% million km", "%value2%億km"), ""},
        {Make("AD", "AD "), "main.tsv:2: KEY: nl: a blank at an end, which English doesn't have"},
        {Make(" AD", " n.Chr."), ""},
    };
    for (const Case& c : cases) {
        const auto findings = CheckTexts({{"main", {c.entry}}});
        EXPECT_EQ(findings.empty() ? "" : findings.front(), c.finding);
    }
    // Both entries carry the key "KEY" that Make gives them, and this is the one thing to find.
    EXPECT_EQ(CheckTexts({{"main", {Make("a", "b"), Make("c", "d")}}}).size(), 1u)
        << "a key that stands there twice";
}

TEST(TextCheck, ChineseOfTaiwanHasItsOwnFileName) {
    // The text for Taiwan goes into the file marked "zh", while "zh_CN" has a file of its own,
    // which still holds the English text here.
    Entry entry = Make("Mars", "Mars");
    In("zh_TW", entry) = "火星";
    const auto files = MakeFiles({{"name", {entry}}});
    EXPECT_EQ(files.size(), Languages().size());
    EXPECT_EQ(StringList::Read(files.at("zh_name.strings")).Item("KEY"), "火星");
    EXPECT_EQ(StringList::Read(files.at("zh_CN_name.strings")).Item("KEY"), "Mars");
}
