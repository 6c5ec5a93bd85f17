/*
 * Declares search tabs that share one base: it keeps a reference to the provider and offers a
 * helper that fills a section from a list of object pointers. Each concrete tab overrides LoadImpl
 * to supply its own content. The solar system tab also keeps state between loads, a map from
 * object type to group tab and a subscription.
 */
#pragma once

#include <map>

#include "engine/core/Event.h"
#include "sky/model/SkyObjectType.h"
#include "ui/search/SearchTab.h"

namespace Corvane::Sky {
class SolarObject;
}

namespace Corvane::Kelvara2 {

class KelvaraSearchProvider;

class KelvaraSearchTab : public Interface::SearchTab {
public:
    KelvaraSearchTab(KelvaraSearchProvider& provider, const std::string& title, bool isSearchable)
        : SearchTab(title, isSearchable), Provider(provider) {}

    // A reference, not ownership: the provider must outlive each tab that was made with it.
    KelvaraSearchProvider& Provider;

protected:
    template <class T>
    void AddItems(Interface::SearchSection& section, const std::vector<T*>& objects);
};

/// Sun and planets, each with its moons and spacecraft, then the groups of small bodies.
class SolarSystemSearchTab : public KelvaraSearchTab {
public:
    explicit SolarSystemSearchTab(KelvaraSearchProvider& provider);

    bool LoadImpl() override;

private:
    void AddGroup(Interface::SearchSection& section, const char* tag, Sky::SkyObjectType type);
    void AddSolarObject(Interface::SearchSection& section, Sky::SolarObject& body,
                        SearchTab& parent);
    void LoadType(Sky::SkyObjectType type);
    void UpdateSolarObjects();

    // The pointers own nothing, so an entry must not be used after its tab is gone. A type can
    // have one tab at most.
    std::map<Sky::SkyObjectType, SearchTab*> children_;  // of the groups
    // Members are destroyed in reverse order, so this one goes before children_.
    Engine::Subscription solarObjectsUpdate_;
};

/// Brightest first.
class StarsSearchTab : public KelvaraSearchTab {
public:
    explicit StarsSearchTab(KelvaraSearchProvider& provider)
        : KelvaraSearchTab(provider, "STAR", true) {}

    bool LoadImpl() override;
};

/// Spacecraft by the bodies that they went to.
class MissionsSearchTab : public KelvaraSearchTab {
public:
    explicit MissionsSearchTab(KelvaraSearchProvider& provider)
        : KelvaraSearchTab(provider, "SATELLITES", true) {}

    bool LoadImpl() override;

private:
    void AddMissions(Sky::SolarObject& body);
};

}  // namespace Corvane::Kelvara2
