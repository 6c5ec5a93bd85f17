/*
 * Drives a results tab through one search session: nothing found, a hit from the shared index,
 * then rows that an external source adds. The provider answers queries from the global SearchIndex
 * and counts them, the source only notes whether it is being asked, and the test raises Found
 * itself in place of late results. The steps build on each other, since a row found earlier
 * changes what a later query returns.
 */
#include "ui/search/SearchResultsTab.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "ui/search/SearchProvider.h"

using testing::ElementsAre;

namespace Corvane::Interface {
namespace {

SearchRow Row(const std::string& name) {
    auto row = std::make_shared<SearchItem>();
    row->SetDisplayName(name);
    row->isSelectable = row->isSearchable = true;
    return row;
}

struct Provider : SearchProvider {
    void FilterItems(const std::string& text, SearchRows& result) override {
        ++queries;
        SearchIndex::Instance().FindExactSubsting(text, result);
    }
    std::vector<std::string> Shown() {
        std::vector<std::string> names;
        for (const SearchRow& row : SearchResults().Items())
            names.push_back(row->displayName());
        return names;
    }
    int queries = 0;
};

struct Source : IExternalSearchSource {
    bool IsSearchEnded() const override { return isEnded; }
    bool IsSearching() const override { return isSearching; }
    void StartSearching(const std::string&) override { isSearching = true; }
    void StopSearching() override { isSearching = false; }
    bool isEnded = false, isSearching = false;
};

TEST(SearchResultsTab, AddsWhatOthersFind) {
    const Engine::Runtime runtime{Engine::Options()};
    SearchIndex::Instance().AddItem(Row("Iridium 1"));
    Provider provider;
    Source source;
    SearchResultsTab& results = provider.SearchResults();
    results.NothingFoundItem = Row("nothing");
    results.SetSearchText("x");
    EXPECT_THAT(provider.Shown(), ElementsAre("nothing"));
    results.FindMoreItem = Row("more");
    results.NoMoreItem = Row("no more");
    results.SetExternalSearchSource(&source);
    results.SetSearchText("iri");
    // Only "x" and the first "iri" may reach FilterItems, so the count stays at 2.
    results.SetSearchText("iri");
    EXPECT_EQ(provider.queries, 2) << "the same text again";
    EXPECT_THAT(provider.Shown(), ElementsAre("Iridium 1", "more"));

    results.FindMore();
    EXPECT_TRUE(source.isSearching);
    const SearchRow second = Row("Iridium 2");
    source.Found.Raise(source, {second});
    EXPECT_THAT(provider.Shown(), ElementsAre("Iridium 1", "Iridium 2", "more"));
    // A row that is already listed adds nothing, and the last row turns from "more" to "no more".
    source.Found.Raise(source, {second});
    EXPECT_THAT(provider.Shown(), ElementsAre("Iridium 1", "Iridium 2", "no more"));
    // A new text stops the running external search. The lower-case text still matches "Iridium 2",
    // which nobody but Found has delivered.
    results.SetSearchText("iridium 2");
    EXPECT_FALSE(source.isSearching);
    EXPECT_THAT(provider.Shown(), ElementsAre("Iridium 2", "more")) << "the index knows it now";
}

}  // namespace
}  // namespace Corvane::Interface
