#pragma once

#include <memory>

#include "app/screens/search/SkySearchTabs.h"
#include "ui/search/SearchResultsTab.h"

namespace Corvane::Sky {
class SatelliteSolarObject;
}

namespace Corvane::Kelvara2 {

/// The satellites of one category, which may still have to be read. Nothing in this program makes
/// one: the search has all satellites in one tab.
class SatellitesCategorySearchTab : public KelvaraSearchTab {
public:
    SatellitesCategorySearchTab(KelvaraSearchProvider& provider, const std::string& title,
                                std::string categoryName)
        : KelvaraSearchTab(provider, title, false), CategoryName(std::move(categoryName)) {}

    const std::string CategoryName;

    bool LoadImpl() override;

private:
    void HandleSatellitesRefreshed(const std::string& categoryName);

    Engine::Subscription refreshed_;
};

/// Satellites that only the server knows. Nothing in this program makes one.
class SatellitesSearchSource : public Interface::IExternalSearchSource {
public:
    explicit SatellitesSearchSource(KelvaraSearchProvider& provider) : provider_(provider) {}

    bool IsSearchEnded() const override;
    bool IsSearching() const override;
    void StartSearching(const std::string& text) override;
    void StopSearching() override;

private:
    void Complete(const std::vector<Sky::SatelliteSolarObject*>& satellites);

    KelvaraSearchProvider& provider_;
    // An answer may come after the end of this source.
    std::shared_ptr<SatellitesSearchSource*> self_ =
        std::make_shared<SatellitesSearchSource*>(this);
};

}  // namespace Corvane::Kelvara2
