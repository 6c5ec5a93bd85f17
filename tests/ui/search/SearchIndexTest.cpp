/*
 * Checks how texts are brought to one form, how found rows are ordered, when rows are filed and
 * how near misses are scored. Add hands a row to the index, where it waits until UpdateIndex or a
 * query files it. A query fills a list of rows, and Names turns that into text to compare.
 */
#include "ui/search/SearchIndex.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Text.h"
#include "ui/search/SearchItem.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Corvane::Interface {
namespace {

class Row : public SearchItem {
public:
    Row(const std::string& name, std::vector<std::string> texts) : texts_(std::move(texts)) {
        SetDisplayName(name);
        // Both are needed for a plain result; a row that can't be selected is left out of what a
        // query returns.
        isSelectable = isSearchable = true;
    }
    std::vector<std::string> searchTexts() const override { return texts_; }

private:
    std::vector<std::string> texts_;
};

// The result may be dropped, as the index still finds the row. Tests keep it to change the row
// after it was added.
SearchRow Add(SearchIndex& index, const std::string& name, std::vector<std::string> texts = {}) {
    auto row = std::make_shared<Row>(name, std::move(texts));
    index.AddItem(row);
    return row;
}

std::vector<std::string> Names(const SearchRows& rows) {
    std::vector<std::string> names;
    for (const SearchRow& row : rows)
        names.push_back(row->displayName());
    return names;
}

std::vector<std::string> Find(SearchIndex& index, std::string_view word) {
    SearchRows rows;
    index.FindExactSubsting(word, rows);
    return Names(rows);
}

TEST(SearchIndex, TextsAreComparedInOneForm) {
    // A space goes in where letters meet digits, so "apollo11" equals "Apollo 11", though "a1b"
    // gets only one. Runs of punctuation become one space, even at the start or end, and wide
    // forms become ordinary ones.
    const std::pair<const char*, const char*> cases[] = {
        {"Apollo 11", "apollo 11"},
        {"apollo11", "apollo 11"},
        {"67P/Churyumov–Gerasimenko", "67 p churyumov gerasimenko"},
        {"a1b", "a 1b"},
        {"アポロ１１号　Ａ", "アポロ 11 号 a"},
        {"(1) Ceres", " 1 ceres"},
        {"IO", "io"},
        {"Júpiter FÖLD", "jupiter fold"},
        {"Łódź", "lodz"},
        {"Großer Bär", "grosser bar"},
        {"Телескоп «Хаббл»", "телескоп хаббл "},
        {"Barnard’s Star", "barnard's star"},
        {"Ju\u0301piter", "jupiter"},
        {"Й ё 木星 목성 α", "й е 木星 목성 α"}};
    for (const auto& [text, prepared] : cases)
        EXPECT_EQ(Engine::Text::FromUtf16(SearchIndex::PrepareString(text)), prepared);
}

TEST(SearchIndex, BestRowsComeFirst) {
    SearchIndex index;
    EXPECT_THAT(Find(index, "mars"), IsEmpty());
    for (const char* name : {"Smarson", "Curiosity", "Mars Express", "Mars", "Apollo 11",
                             "Apollo 1", "67P/Churyumov", "木星", "목성", "aab", "Júpiter"})
        Add(index, name,
            name == std::string("Curiosity") ? std::vector<std::string>{"Rover on Mars", ""}
            : name == std::string("aab")     ? std::vector<std::string>{"unmarsed"}
                                             : std::vector<std::string>{});
    // Names come before extra texts, and the start of a word before its middle; equals keep the
    // order in which they were added. So "mars" puts Smarson third, but for "ars", which begins no
    // word, it comes first. Two Latin letters inside a word, like "ab" in "aab", find nothing,
    // while a single Chinese or Korean sign does.
    const std::pair<std::string, std::vector<std::string>> cases[] = {
        {"", {}},
        {"MARS", {"Mars Express", "Mars", "Smarson", "Curiosity", "aab"}},
        {" mars ", {"Mars Express", "Mars", "Smarson", "Curiosity", "aab"}},
        {"mars e", {"Mars Express"}},
        {"ars", {"Smarson", "Mars Express", "Mars", "Curiosity", "aab"}},
        {"apollo11", {"Apollo 11"}},
        {"apollo 1", {"Apollo 11", "Apollo 1"}},
        {"67p", {"67P/Churyumov"}},
        {"churyumov", {"67P/Churyumov"}},
        {"木", {"木星"}},
        {"성", {"목성"}},
        {"ab", {}},
        {"jupi", {"Júpiter"}},
        {"jÚpi", {"Júpiter"}},
        {"-", {"Mars Express", "Apollo 11", "Apollo 1", "67P/Churyumov", "Curiosity"}},
        {"\xED\xA0\xBD", {}},  // half a pair
        {"\n🚀", {}},
        {std::string(10000, 'a'), {}}};
    for (const auto& [word, names] : cases)
        EXPECT_EQ(Find(index, word), names) << word.substr(0, 20);
}

TEST(SearchIndex, FilesSomeRowsInEachFrameAndAllBeforeAQuery) {
    SearchIndex index;
    const SearchRow mars = Add(index, "Mars");
    index.AddItem(mars);
    Add(index, "Moon");
    const SearchRow group = Add(index, "Moons");
    group->isSelectable = false;
    Add(index, "Mimas");
    index.UpdateIndex(2);
    // Mars takes four nodes and Moon shares its first letter, adding three: 1 + 4 + 3 = 8. Moons
    // and Mimas still wait, and the query below files them.
    const size_t nodes = index.NodeCount();
    EXPECT_EQ(nodes, 1 + 7u) << "the root, Mars and Moon: the row that came twice cost nothing";
    EXPECT_THAT(Find(index, "m"), ElementsAre("Mars", "Moon", "Mimas"));
    index.AddItem(mars);
    mars->SetDisplayName("Ares");
    EXPECT_THAT(Find(index, "ares"), IsEmpty()) << "read once";
}

TEST(SearchIndex, FindsWordsWithMistakes) {
    SearchIndex index;
    for (const char* name : {"Mars", "Mercury", "Moon"})
        Add(index, name);
    SearchRows rows;
    EXPECT_EQ(index.FindMinDiff("mers", rows), 5);
    EXPECT_EQ(Names(rows).front(), "Mars");
    // The longest common part of "percy" and "mercury" is "erc", three letters, and Mercury has
    // seven, which fits 300 + 1/7. Mars shares just the r and comes second; Moon shares nothing.
    EXPECT_EQ(index.FindMaxSubstring("percy", rows), 300 + 1.0f / 7);
    EXPECT_THAT(Names(rows), ElementsAre("Mercury", "Mars"));
    // Of several words the best match decides: "moon" fits in four letters, "arse" in three. The
    // rows of the query before are replaced, not added to.
    index.FindMaxSubstring({"xx", "arse", "moon"}, rows);
    EXPECT_THAT(Names(rows), ElementsAre("Moon"));
}

}  // namespace
}  // namespace Corvane::Interface
