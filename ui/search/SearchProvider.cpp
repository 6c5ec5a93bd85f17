/*
 * Gives the search screen its common look and behaviour: default templates, spacing, the rule for
 * opening groups and the list of all rows. `SearchList` asks these operations while it builds and
 * spaces its rows.
 */
#include "ui/search/SearchProvider.h"

#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

// The tab gets this object before it is fully built, so its constructor may keep the reference but
// not rely on derived classes.
SearchProvider::SearchProvider() : searchResults_(*this) {}

SearchRows SearchProvider::Items() {
    SearchRows rows;
    const auto append = [&](const SearchRows& more) {
        rows.insert(rows.end(), more.begin(), more.end());
    };
    for (const auto& tab : Tabs) {
        // Each tab is loaded before its rows are read. Earlier external results follow, and
        // duplicates stay in.
        tab->Load();
        append(tab->Items());
    }
    append(searchResults_.PreviousExternalResults());
    return rows;
}

bool SearchProvider::ShouldOpenGroup(const SearchItem& row) {
    // A selectable row with children is selected by a tap; its right-hand control opens them.
    return !row.isSelectable && row.HasChildren();
}

std::string SearchProvider::PanelShadowTemplatePath() {
    return "Templates/Interface/PanelShadow";
}

std::string SearchProvider::SectionHeaderTemplatePath() {
    return "Templates/Interface/Header";
}

std::string SearchProvider::GetItemTemplatePath(int, int, int) {
    return "Templates/Interface/ListItem";
}

std::string SearchProvider::GetItemGroupControlTemplatePath(int, int, int) {
    return "Templates/Interface/ListItemDetails";
}

std::string SearchProvider::GetItemIconTemplatePath(int, int, int) {
    return "Templates/Interface/Search/Icon";
}

Control* SearchProvider::GetCustomIcon(const SearchItem& row) {
    const IExternalSearchSource* source = searchResults_.ExternalSearchSource();
    // Only the "find more" row, known by its address, gets a wheel, and only while the source is
    // searching.
    if (&row != searchResults_.FindMoreItem.get() || !source || !source->IsSearching())
        return nullptr;
    return UIUtils::MakeStyled<Control>("Templates/Interface/WaitWheel");
}

float SearchProvider::GetSectionSpace(const SearchSection& section, const SearchTab& /*tab*/) {
    // Exactly 0 without a title, which `NeedsSeparator` compares with.
    return section.Title.empty() ? 0 : 20;
}

float SearchProvider::GetItemSpace(const SearchItem& /*row*/, const SearchTab& /*tab*/) {
    return 48;
}

void SearchProvider::SetActiveNavigationBar(NavigationBar* navigationBar, bool isSearchable) {
    if (navigationBar)
        navigationBar->SetActive(!isSearchable);
}

void SearchProvider::LocalizeTitle(SpriteText* title, const std::string& tag) {
    if (title)
        title->SetText(Localization::Localize(tag));
}

}  // namespace Corvane::Interface
