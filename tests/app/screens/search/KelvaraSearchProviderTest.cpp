#include "app/screens/search/KelvaraSearchProvider.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "app/core/scene/SolarScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/screens/search/SatellitesSearch.h"
#include "engine/core/Text.h"
#include "engine/culture/Culture.h"
#include "engine/scene/Node.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"
#include "tests/support/StepUntil.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace Corvane::Kelvara2 {
namespace {

using Interface::SearchItem;
using Interface::SearchRow;
using Interface::SearchRows;
using Interface::SearchTab;

std::vector<std::string> Titles(const SearchRows& rows) {
    std::vector<std::string> titles;
    for (const SearchRow& row : rows)
        titles.push_back(row->displayName());
    return titles;
}

SearchRows Find(KelvaraSearchProvider& provider, const std::string& text) {
    SearchRows rows;
    provider.FilterItems(text, rows);
    return rows;
}

SearchRow RowIn(SearchTab& tab, const std::string& title) {
    for (int s = 0; s < tab.NumSections(); ++s)
        for (int i = 0; i < tab[s].NumItems(); ++i)
            if (tab[s][i]->displayName() == title)
                return tab[s][i];
    throw std::runtime_error("no row " + title);
}

SearchTab& Open(SearchTab& tab, const std::string& title) {
    return *RowIn(tab, title)->Children();
}

std::string TimeOf(const SearchRow& row) {
    return static_cast<const KelvaraSearchItem&>(*row).SelectTime.Log();
}

TEST(KelvaraSearchProvider, ShowsSpacecraftWhenTheyWereThere) {
    const SceneInTest scene;
    KelvaraSearchProvider provider;
    const auto mission = [](int id) -> Sky::MissionSolarObject& {
        return *Sky::Objects::Instance().FindMissionById(id);
    };
    const auto during = [](const Sky::SolarOrbit& first, const Sky::SolarOrbit& last) {
        return SelectTime::ExactOrNothing(first.startJD, last.finishJD).Log();
    };
    const auto& near = mission(199600801).baseObject->orbits();
    const auto& satellites = Engine::Node::FindFirst<SolarScript>()->MissionsForEarth();
    const auto& hubble = **std::ranges::find(satellites, 20580, &Sky::SkyObject::id);
    const auto& curiosity = *mission(201107001).StationaryOrbit;
    const std::pair<std::string, std::string> cases[] = {
        {"Curiosity", during(curiosity, curiosity)},
        {"Hubble", SolarScript::TimeInOrbit(hubble).Log()},
        {"NEAR Shoemaker", during(*near[1], *near[near.size() - 3])},
        {"Voyager 2", SelectTime::Nothing().Log()}};
    for (const auto& [title, time] : cases) {
        const SearchRows rows = Find(provider, title);
        ASSERT_THAT(rows, Not(IsEmpty())) << title;
        EXPECT_EQ(TimeOf(rows[0]), time) << title;
    }
    // Each planet shows it at its flyby.
    SearchTab& solar = provider.GetTab(0);
    const SearchRow atUranus = RowIn(Open(solar, "Uranus"), "Voyager 2");
    const SearchRow atNeptune = RowIn(Open(solar, "Neptune"), "Voyager 2");
    EXPECT_NE(TimeOf(atUranus), TimeOf(atNeptune));
    EXPECT_EQ(static_cast<KelvaraSearchItem&>(*atUranus).SkyObject(), &mission(197707601));
    EXPECT_THAT(Titles(Find(provider, "voyager 2")), ElementsAre("Voyager 2"));
}

TEST(KelvaraSearchProvider, GroupsFollowNewElements) {
    const SceneInTest scene;
    KelvaraSearchProvider provider;
    SearchTab& solar = provider.GetTab(0);
    SearchTab& comets = Open(solar, "Comets");
    EXPECT_THAT(Titles(Open(solar, "Dwarf planets").Items()), Contains("Pluto"));
    EXPECT_THAT(Titles(Open(Open(solar, "Dwarf planets"), "Pluto").Items()), Contains("Charon"));

    auto& results = provider.SearchResults();
    results.SetSearchText("halley");
    ASSERT_EQ(results[0].NumItems(), 1);
    const SearchRow halley = results[0][0];
    int updates = 0;
    const auto subscription = results.Loaded.Add([&] { ++updates; });
    auto& objects = Sky::Objects::Instance();
    objects.RemoveEllipticalSolarObject(
        &dynamic_cast<Sky::SolarObject&>(*static_cast<KelvaraSearchItem&>(*halley).SkyObject()));
    objects.OnSolarObjectsUpdate();
    EXPECT_EQ(updates, 1);
    EXPECT_THAT(Titles(comets.Items()), Not(Contains(halley->displayName())));
    EXPECT_THAT(Titles(results.Items()), ElementsAre("Nothing found"));

    int selected = 0;
    const auto choice = provider.ItemSelected.Add([&](KelvaraSearchItem&) { ++selected; });
    EXPECT_TRUE(provider.SelectItem(*halley));
    EXPECT_FALSE(provider.SelectItem(*results.NothingFoundItem));
    EXPECT_EQ(selected, 0) << "there is nothing to fly to";
    LockObjectManager::SetLockObject(&SceneInTest::Body("Mars"));
    provider.SelectItem(*Find(provider, "jupiter")[0]);
    EXPECT_EQ(selected, 0) << "an exhibit shows one object";
    provider.SelectItem(*Find(provider, "mars")[0]);
    EXPECT_EQ(selected, 1);
    LockObjectManager::SetLockObject(nullptr);
}

TEST(KelvaraSearchProvider, ListsACategoryOfSatellites) {
    const SceneInTest scene;
    KelvaraSearchProvider provider;
    SatellitesCategorySearchTab tab(provider, "", SolarScript::MainCategoryName());
    tab.Load();
    EXPECT_FALSE(tab.HasLoaded());
    ASSERT_TRUE(StepUntil([&] { return tab.HasLoaded(); }));
    EXPECT_THAT(Titles(tab.Items()), Contains("Hubble"));
}

/// Two letters list what somebody means, and a whole name, with or without its accents, brings it
/// among the first.
TEST(KelvaraSearchProvider, FindsEverythingInEveryLanguage) {
    const SceneInTest scene;
    for (const std::string& language : Localization::SupportedLanguages()) {
        Localization::SetActiveLanguage(language);
        KelvaraSearchProvider provider;
        std::map<std::u16string, SearchRows> found;
        const auto find = [&](const std::u16string& text) -> const SearchRows& {
            const auto [query, isNew] = found.try_emplace(text);
            if (isNew)
                query->second = Find(provider, Engine::Text::FromUtf16(text));
            return query->second;
        };
        int count = 0;
        for (const SearchRow& row : provider.Items()) {
            const std::string& title = row->displayName();
            const auto& item = static_cast<const KelvaraSearchItem&>(*row);
            if (item.SkyObject()->type() == Sky::SkyObjectType::Star)
                continue;
            ++count;
            const std::u16string plain = Interface::SearchIndex::PrepareString(title);
            const SearchRows& byName = find(plain);
            EXPECT_LT(std::ranges::find(byName, row) - byName.begin(), 5) << language << title;
            EXPECT_THAT(find(plain.substr(0, 2)), Contains(row)) << language << ": " << title;
        }
        EXPECT_GT(count, 200);
    }
    Localization::SetDefaultLanguage();  // The choice would outlive the test.
}

}  // namespace
}  // namespace Corvane::Kelvara2
