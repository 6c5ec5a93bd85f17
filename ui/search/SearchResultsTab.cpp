/*
 * Keeps what was found for the typed text in two sections: the results, and below them at most one
 * row about searching further. SetSearchText fills the results through the provider's FilterItems.
 * FindMore asks the external source, whose pages come back through its Found event and are
 * appended by OnFoundExternal. Both ways end in OnLoaded, so that the page showing the tab
 * rebuilds its list.
 */
#include "ui/search/SearchResultsTab.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "ui/search/ISearchProvider.h"

namespace Corvane::Interface {

// The results must be the first section added: SearchTabView::OpenBestResult looks for them at
// index 0.
SearchResultsTab::SearchResultsTab(ISearchProvider& searchProvider)
    : SearchTab("SEARCH", true),
      searchProvider_(searchProvider),
      resultsSection_(AddSection()),
      findMoreSection_(AddSection()) {}

void SearchResultsTab::SetSearchText(const std::string& text) {
    if (text == searchText_)
        return;
    // OnFoundExternal takes any page without asking which text it belongs to, so the old search is
    // stopped before the new results go in.
    if (source_)
        source_->StopSearching();
    UpdateResults(text);
    searchText_ = text;
}

void SearchResultsTab::UpdateResults() {
    if (searchText_)
        UpdateResults(*searchText_);
}

void SearchResultsTab::UpdateResults(const std::string& text) {
    searchProvider_.FilterItems(text, results_);
    resultsSection_.Clear();
    resultsSection_.AddItems(results_);
    const bool canFindMore = source_ && FindMoreItem;
    ShowBelow(!canFindMore && results_.empty() && NothingFoundItem ? NothingFoundItem
                                                                   : FindMoreItem);
    OnLoaded();
}

void SearchResultsTab::ShowBelow(const SearchRow& row) {
    findMoreSection_.Clear();
    if (row)
        findMoreSection_.AddItem(row);
}

void SearchResultsTab::SetExternalSearchSource(IExternalSearchSource* source) {
    source_ = source;
    found_ = source ? source->Found.Add([this](IExternalSearchSource&, const SearchRows& rows) {
        OnFoundExternal(rows);
    })
                    : Engine::Subscription();
}

void SearchResultsTab::FindMore() {
    if (!source_ || !searchText_)
        return;
    Engine::Log::Info("Searching for " + *searchText_);
    source_->StartSearching(*searchText_);
}

void SearchResultsTab::OnFoundExternal(const SearchRows& rows) {
    const auto addOnce = [](const SearchRow& row, SearchRows& list) {
        const bool isNew = !std::ranges::count(list, row);
        if (isNew)
            list.push_back(row);
        return isNew;
    };
    bool anyNew = false;
    for (const SearchRow& row : rows) {
        // With A and B listed, a page of B and C adds only C.
        if (!addOnce(row, results_))
            continue;
        anyNew = true;
        resultsSection_.AddItem(row);
        // This list isn't emptied when the text changes, so a row may be in it already from an
        // earlier search.
        addOnce(row, previousExternalResults_);
        SearchIndex::Instance().AddItem(row);
    }
    // A page with nothing new counts as the end, even if the source has not said so.
    ShowBelow(anyNew && !source_->IsSearchEnded() ? FindMoreItem : NoMoreItem);
    OnLoaded();
}

}  // namespace Corvane::Interface
