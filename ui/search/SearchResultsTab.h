#pragma once

#include <optional>
#include <string>

#include "ui/search/SearchTab.h"

namespace Corvane::Interface {

class ISearchProvider;

/// Somebody else who finds rows, page by page.
class IExternalSearchSource {
public:
    virtual ~IExternalSearchSource() = default;

    /// There is no further page.
    virtual bool IsSearchEnded() const = 0;
    virtual bool IsSearching() const = 0;
    virtual void StartSearching(const std::string& text) = 0;
    virtual void StopSearching() = 0;
    /// With the rows of a page; empty: there is none.
    Engine::Event<IExternalSearchSource&, const SearchRows&> Found;
};

/// What was found for the typed text.
class SearchResultsTab : public SearchTab {
public:
    explicit SearchResultsTab(ISearchProvider& searchProvider);

    // Rows below the results; null: none.
    SearchRow FindMoreItem;      // asks the external source
    SearchRow NoMoreItem;        // it has no more
    SearchRow NothingFoundItem;  // there are no results

    const std::optional<std::string>& SearchText() const { return searchText_; }
    /// Searches when the text has changed.
    void SetSearchText(const std::string& text);
    /// The same text again: there may be other rows now.
    void UpdateResults();

    IExternalSearchSource* ExternalSearchSource() const { return source_; }
    void SetExternalSearchSource(IExternalSearchSource* source);
    void FindMore();
    const SearchRows& PreviousExternalResults() const { return previousExternalResults_; }

private:
    void UpdateResults(const std::string& text);
    void OnFoundExternal(const SearchRows& rows);
    /// Null: nothing.
    void ShowBelow(const SearchRow& row);

    ISearchProvider& searchProvider_;
    IExternalSearchSource* source_ = nullptr;
    Engine::Subscription found_;
    std::optional<std::string> searchText_;
    SearchRows results_;
    SearchSection& resultsSection_;
    SearchSection& findMoreSection_;
    SearchRows previousExternalResults_;  // each once
};

}  // namespace Corvane::Interface
