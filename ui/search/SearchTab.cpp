/*
 * Holds the rows of a page in sections and tracks whether they have been loaded. Load calls
 * LoadImpl when needed, and a change of the loaded flag raises Loaded, to which the page's view
 * listens.
 */
#include "ui/search/SearchTab.h"

#include <algorithm>

namespace Corvane::Interface {

// Compares addresses, and only of the section's own rows: a row inside a group is in Items() but
// not found here.
bool SearchSection::Contains(const SearchItem& row) const {
    return std::ranges::any_of(items_, [&](const SearchRow& item) { return item.get() == &row; });
}

SearchRows SearchSection::Items() const {
    SearchRows rows;
    for (const SearchRow& row : items_)
        AppendThisAndChildren(row, rows);
    return rows;
}

// The section has its own heap allocation, so the reference survives further additions, but not
// Clear().
SearchSection& SearchTab::AddSection(std::string title) {
    return *sections_.emplace_back(std::make_unique<SearchSection>(std::move(title)));
}

SearchRows SearchTab::Items() const {
    SearchRows rows;
    for (const auto& section : sections_) {
        const SearchRows items = section->Items();
        rows.insert(rows.end(), items.begin(), items.end());
    }
    return rows;
}

void SearchTab::SetHasLoaded(bool loaded) {
    if (std::exchange(hasLoaded_, loaded) != loaded)
        OnLoaded();
}

void SearchTab::Load() {
    if (!hasLoaded_ || NeedReload())
        SetHasLoaded(LoadImpl());
}

// A loaded tab raises Loaded when it is emptied, and again if LoadImpl finishes at once.
void SearchTab::Reset() {
    Clear();
    SetHasLoaded(false);
    Load();
}

}  // namespace Corvane::Interface
