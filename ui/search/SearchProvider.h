/*
 * Gives a search provider its defaults: it owns the tabs, hands them out by index, finds nothing
 * for a typed text and lets only accessible rows be selected. SearchView asks it for tabs and
 * templates, and SearchResultsTab calls FilterItems for each new text. A derived class puts its
 * tabs into `Tabs` and overrides what it needs.
 */
#pragma once

#include <memory>
#include <vector>

#include "ui/search/ISearchProvider.h"

namespace Corvane::Interface {

/// A provider with the usual look and no content: derived classes fill `Tabs`.
class SearchProvider : public ISearchProvider {
public:
    SearchProvider();

    int NumTabs() const override { return static_cast<int>(Tabs.size()); }
    // No range check: the index must lie between 0 and NumTabs() - 1. SearchView asks for tab 0
    // while it is set up, so there must be a tab by then.
    SearchTab& GetTab(int tabIndex) override { return *Tabs[tabIndex]; }
    SearchResultsTab& SearchResults() override { return searchResults_; }
    SearchRows Items() override;
    void AddToSearchableItems(const SearchRow& /*row*/) override {}
    // The caller passes the list that still holds the last search's rows, so an override must
    // replace them, not append.
    void FilterItems(const std::string& /*text*/, SearchRows& result) override { result.clear(); }

    bool SelectItem(SearchItem& row) override { return row.isAccessible; }
    bool DetailClick(SearchItem& row) override { return row.isAccessible; }
    bool ShouldOpenGroup(const SearchItem& row) override;
    bool GetPlayClickOnItemAudio(int, int, int) override { return true; }
    bool GetPlayClickOnGroupAudio(int, int, int) override { return true; }

    std::string PanelShadowTemplatePath() override;
    std::string SectionHeaderTemplatePath() override;
    std::string GetItemTemplatePath(int, int, int) override;
    std::string GetItemGroupControlTemplatePath(int, int, int) override;
    std::string GetItemIconTemplatePath(int, int, int) override;
    SearchColorTags GetColorTags(const SearchItem&, const SearchTab&) override { return {}; }
    ItemDetailsType GetItemDetailType(const SearchItem&, const SearchTab&) override {
        return ItemDetailsType::None;
    }
    /// A wheel while the external source searches.
    Control* GetCustomIcon(const SearchItem& row) override;
    float GetSectionSpace(const SearchSection& section, const SearchTab& tab) override;
    float GetItemSpace(const SearchItem& row, const SearchTab& tab) override;

    // The title is null when the page's template has none; the same goes for LocalizeTitle.
    void InitTitle(SpriteText*) override {}
    /// In place of the search field.
    void SetActiveNavigationBar(NavigationBar* navigationBar, bool isSearchable) override;
    void LocalizeTitle(SpriteText* title, const std::string& tag) override;
    void SetPlaceHolder(EditText&) override {}
    void SetSearchInfo(Control&, const SearchItem&, const std::string&, bool) override {}
    void SetSearchInfo(const std::map<std::pair<int, int>, Engine::Ref<Control>>&, const SearchTab&,
                       bool) override {}

protected:
    // Their order is that of the tab bar. SearchView keeps plain pointers to them, so a tab must
    // live as long as the view uses it.
    std::vector<std::unique_ptr<SearchTab>> Tabs;

private:
    // Stands apart from `Tabs`, so NumTabs() doesn't count it and it gets no check box.
    SearchResultsTab searchResults_;
};

}  // namespace Corvane::Interface
