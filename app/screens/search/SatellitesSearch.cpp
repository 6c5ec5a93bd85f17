/*
 * Brings satellites into the search in two ways: a tab that fills itself when its category has
 * been read, and a source that looks for them by text. Both take their rows from the provider, so
 * a satellite keeps one row however it was found.
 */
#include "app/screens/search/SatellitesSearch.h"

#include "app/screens/search/KelvaraSearchProvider.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"

namespace Corvane::Kelvara2 {

namespace SatellitesCollection = Sky::SatellitesCollection;

bool SatellitesCategorySearchTab::LoadImpl() {
    // Subscribes before asking, or a refresh raised during the call would be missed. Returning
    // false leaves the tab unloaded until the handler calls SetHasLoaded.
    refreshed_ = SatellitesCollection::RefreshNeeded().Add(
        [this](const std::string& name) { HandleSatellitesRefreshed(name); });
    SatellitesCollection::LoadCategory(CategoryName, true, true);
    return false;
}

void SatellitesCategorySearchTab::HandleSatellitesRefreshed(const std::string& categoryName) {
    if (categoryName != CategoryName)
        return;
    // Ends the subscription, as another refresh would add a second section. A category that is not
    // found still counts as loaded, without a section.
    refreshed_ = {};
    if (const auto* category = SatellitesCollection::FindCategory(CategoryName)) {
        Interface::SearchSection& section = AddSection();
        for (Sky::SatelliteSolarObject* satellite : category->satellites)
            section.AddItem(Provider.GetItem(*satellite));
    }
    SetHasLoaded(true);
}

bool SatellitesSearchSource::IsSearchEnded() const {
    return SatellitesCollection::IsSearchEnded();
}

bool SatellitesSearchSource::IsSearching() const {
    return SatellitesCollection::IsSearching();
}

void SatellitesSearchSource::StartSearching(const std::string& text) {
    // The callback holds only a weak pointer. Once the source is destroyed, lock() gives null and
    // a late answer is dropped.
    const std::weak_ptr<SatellitesSearchSource*> source = self_;
    Dispatcher::Add(SatellitesCollection::FindMore(text, [source](const auto& satellites) {
        if (const auto self = source.lock())
            (*self)->Complete(satellites);
    }));
}

void SatellitesSearchSource::StopSearching() {
    SatellitesCollection::CancelSearch();
}

void SatellitesSearchSource::Complete(const std::vector<Sky::SatelliteSolarObject*>& satellites) {
    Interface::SearchRows rows;
    for (Sky::SatelliteSolarObject* satellite : satellites)
        rows.push_back(provider_.GetItem(*satellite));
    Found.Raise(*this, rows);
}

}  // namespace Corvane::Kelvara2
