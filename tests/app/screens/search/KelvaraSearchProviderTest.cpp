/*
 * Runs the search provider against a sky built by SceneInTest and checks what its tabs, its text
 * search and its selection event give back. The helpers at the top turn rows into titles or times,
 * so that the tests can compare plain strings. A scene is set up before the provider in each test,
 * as the provider's rows stand for objects of that sky. Typed text goes either straight through
 * FilterItems or through SearchResults, which keeps its text and filters again when the objects
 * change. Work that finishes later, such as loading a category or asking a server, is awaited with
 * StepUntil.
 */
#include "app/screens/search/KelvaraSearchProvider.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "app/core/scene/SolarScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/screens/search/SatellitesSearch.h"
#include "engine/core/Text.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Node.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "tests/app/core/SceneInTest.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace Corvane::Kelvara2 {
namespace {

using Interface::SearchRow;
using Interface::SearchRows;
using Interface::SearchTab;

std::vector<std::string> Titles(const SearchRows& rows) {
    std::vector<std::string> titles;
    for (const SearchRow& row : rows)
        titles.push_back(row->displayName());
    return titles;
}

// Starts from an empty list on each call, so rows of an earlier search can't mix with the new
// ones. The order is the provider's own, and the tests rely on it when they take the first row.
SearchRows Find(KelvaraSearchProvider& provider, const std::string& text) {
    SearchRows rows;
    provider.FilterItems(text, rows);
    return rows;
}

// Searches the sections in order and returns the first row whose shown title matches exactly, case
// included. Groups are not entered; Open does that one level at a time.
SearchRow RowIn(SearchTab& tab, const std::string& title) {
    for (int s = 0; s < tab.NumSections(); ++s)
        for (int i = 0; i < tab[s].NumItems(); ++i)
            if (tab[s][i]->displayName() == title)
                return tab[s][i];
    // Throwing ends the test with the missing title in its message, where an empty row would fail
    // later at its first use.
    throw std::runtime_error("no row " + title);
}

// The row must be a group, since its children are dereferenced at once. The result refers to the
// group's own tab, so a caller that keeps it sees later changes.
SearchTab& Open(SearchTab& tab, const std::string& title) {
    return *RowIn(tab, title)->Children();
}

// Times are compared by their log text, which also shows both values when a check fails. The cast
// is unchecked: the row has to come from this provider.
std::string TimeOf(const SearchRow& row) {
    return static_cast<const KelvaraSearchItem&>(*row).SelectTime.Log();
}

TEST(KelvaraSearchProvider, ShowsSpacecraftWhenTheyWereThere) {
    const SceneInTest scene;
    KelvaraSearchProvider provider;
    const auto mission = [](int id) -> Sky::MissionSolarObject& {
        return *Sky::Objects::Instance().FindMissionById(id);
    };
    // Spans the time from the start of one orbit to the end of another; passing the same orbit
    // twice gives just that orbit's time.
    const auto during = [](const Sky::SolarOrbit& first, const Sky::SolarOrbit& last) {
        return SelectTime::ExactOrNothing(first.startJD, last.finishJD).Log();
    };
    const auto& near = mission(199600801).baseObject->orbits();
    const auto& satellites = Engine::Node::FindFirst<SolarScript>()->MissionsForEarth();
    // The search compares ids through a projection. The first star takes the element from the
    // iterator, the second the satellite from the element.
    const auto& hubble = **std::ranges::find(satellites, 20580, &Sky::SkyObject::id);
    const auto& curiosity = *mission(201107001).StationaryOrbit;
    // The expected time depends on the kind of craft: a stationary orbit for the rover, time in
    // orbit for the satellite, and for NEAR Shoemaker the second orbit up to the third from the
    // end. With six orbits that would be indices 1 to 3. Voyager 2 found by name has no time of
    // its own.
    const std::pair<std::string, std::string> cases[] = {
        {"Curiosity", during(curiosity, curiosity)},
        {"Hubble", SolarScript::TimeInOrbit(hubble).Log()},
        {"NEAR Shoemaker", during(*near[1], *near[near.size() - 3])},
        {"Voyager 2", SelectTime::Nothing().Log()}};
    for (const auto& [title, time] : cases) {
        const SearchRows rows = Find(provider, title);
        // Ends the test on an empty result, because the next check reads the first row.
        ASSERT_THAT(rows, Not(IsEmpty())) << title;
        EXPECT_EQ(TimeOf(rows[0]), time) << title;
    }
    // Each planet shows it at its flyby.
    SearchTab& solar = provider.GetTab(0);
    const SearchRow atUranus = RowIn(Open(solar, "Uranus"), "Voyager 2");
    const SearchRow atNeptune = RowIn(Open(solar, "Neptune"), "Voyager 2");
    EXPECT_NE(TimeOf(atUranus), TimeOf(atNeptune));
    // The flyby rows differ in time but lead to the same mission object, and the text search below
    // still lists that mission once.
    EXPECT_EQ(static_cast<KelvaraSearchItem&>(*atUranus).SkyObject(), &mission(197707601));
    EXPECT_THAT(Titles(Find(provider, "voyager 2")), ElementsAre("Voyager 2"));
}

TEST(KelvaraSearchProvider, GroupsFollowNewElements) {
    const SceneInTest scene;
    KelvaraSearchProvider provider;
    SearchTab& solar = provider.GetTab(0);
    // Held as a reference across the removal below, so the test sees this very tab change and not
    // a newly opened one.
    SearchTab& comets = Open(solar, "Comets");
    EXPECT_THAT(Titles(Open(solar, "Dwarf planets").Items()), Contains("Pluto"));
    EXPECT_THAT(Titles(Open(Open(solar, "Dwarf planets"), "Pluto").Items()), Contains("Charon"));

    auto& results = provider.SearchResults();
    results.SetSearchText("halley");
    ASSERT_EQ(results[0].NumItems(), 1);
    // The row is kept by value because it leaves the results below and is still needed to find its
    // object, compare its title and try to select it.
    const SearchRow halley = results[0][0];
    int updates = 0;
    const auto subscription = results.Loaded.Add([&] { ++updates; });
    auto& objects = Sky::Objects::Instance();
    // The removal is followed by an explicit update call. One such call must raise Loaded once,
    // and the results must filter again by "halley" although nobody sets the text anew.
    objects.RemoveEllipticalSolarObject(
        &dynamic_cast<Sky::SolarObject&>(*static_cast<KelvaraSearchItem&>(*halley).SkyObject()));
    objects.OnSolarObjectsUpdate();
    EXPECT_EQ(updates, 1);
    EXPECT_THAT(Titles(comets.Items()), Not(Contains(halley->displayName())));
    EXPECT_THAT(Titles(results.Items()), ElementsAre("Nothing found"));

    int selected = 0;
    const auto choice = provider.ItemSelected.Add([&](KelvaraSearchItem&) { ++selected; });
    // The return value and the event are separate answers. The removed comet's row gives true, the
    // placeholder row gives false, and neither raises ItemSelected.
    EXPECT_TRUE(provider.SelectItem(*halley));
    EXPECT_FALSE(provider.SelectItem(*results.NothingFoundItem));
    EXPECT_EQ(selected, 0) << "there is nothing to fly to";
    // While an object is locked, choosing another one raises no event, whereas choosing the locked
    // one does: the count stays 0 after Jupiter and becomes 1 after Mars.
    LockObjectManager::SetLockObject(&SceneInTest::Body("Mars"));
    provider.SelectItem(*Find(provider, "jupiter")[0]);
    EXPECT_EQ(selected, 0) << "an exhibit shows one object";
    provider.SelectItem(*Find(provider, "mars")[0]);
    EXPECT_EQ(selected, 1);
    // The lock is set through the class and not through the scene, so it is released here before
    // other tests run.
    LockObjectManager::SetLockObject(nullptr);
}

TEST(KelvaraSearchProvider, ListsACategoryOfSatellites) {
    const SceneInTest scene;
    KelvaraSearchProvider provider;
    SatellitesCategorySearchTab tab(provider, "", SolarScript::MainCategoryName());
    // Load returns before the category is there, which the next line checks; the rows come while
    // StepUntil runs frames.
    tab.Load();
    EXPECT_FALSE(tab.HasLoaded());
    ASSERT_TRUE(StepUntil([&] { return tab.HasLoaded(); }));
    EXPECT_THAT(Titles(tab.Items()), Contains("Hubble Space Telescope"));
}

TEST(KelvaraSearchProvider, AsksAServerForMoreSatellites) {
    Engine::Options options = SceneInTest::Options();
    // The options are read when the scene is built, so going online has to be chosen before that.
    options.offline = false;
    const SceneInTest scene([] {}, options);
    Sky::SatellitesCollection::ShouldAddSatellite() = nullptr;  // All, not only those with a model
    HttpTestServer server;
    // The address is known once the server runs, and it has to be in the settings before the
    // search asks for more.
    Engine::Settings::Set("SatellitesSearchServerURL", server.Url(""));
    server.Serve("/-/search", R"({"rows": [{"doc": {"name": "VANGUARD 1",
        "tle1": "1 00005U 58002B   00179.78495062  .00000023  00000-0  28098-4 0  4753",
        "tle2": "2 00005  34.2682 348.7242 1859667 331.7664  19.3264 10.82419157413667"}}]})");
    KelvaraSearchProvider provider;
    SatellitesSearchSource source(provider);
    auto& results = provider.SearchResults();
    results.SetExternalSearchSource(&source);
    results.SetSearchText("vangu");
    // Setting the text searches what is already known. The server is asked by FindMore, so its
    // satellite must still be absent here.
    EXPECT_THAT(Titles(results.Items()), Not(Contains("VANGUARD 1")));
    results.FindMore();
    ASSERT_TRUE(StepUntil([&] { return !Titles(results[0].Items()).empty(); }));
    EXPECT_THAT(Titles(results.Items()), ElementsAre("VANGUARD 1"));
    EXPECT_TRUE(source.IsSearchEnded());
    // The text was typed in small letters, yet the request carries it in capitals.
    EXPECT_NE(server.Requests().back().query.find("VANGU"), std::string::npos);

    const Sky::SkyObject* selected = nullptr;
    const auto choice = provider.ItemSelected.Add(
        [&](const KelvaraSearchItem& item) { selected = item.SkyObject(); });
    // This goes through the provider and not through the results, which shows that the satellite
    // from the server has joined the provider's own items.
    provider.SelectItem(*Find(provider, "vanguard")[0]);
    ASSERT_TRUE(selected);
    // The id comes from the orbital elements: the number field 00005 in the served lines becomes
    // 5.
    EXPECT_EQ(selected->id, 5);
}

/// Two letters list what somebody means, and a whole name, with or without its accents, brings it
/// among the first. Names in Latin letters are known everywhere.
TEST(KelvaraSearchProvider, FindsEverythingInEveryLanguage) {
    for (const std::string language :
         {"en_US", "de_DE", "es_ES", "fr_FR", "it_IT", "ja_JP", "ko_KR", "ru_RU", "zh_CN", "zh_TW",
          "pt_BR", "hu_HU", "nl_NL"}) {
        Engine::Options options = SceneInTest::Options();
        options.locale = language;
        const SceneInTest scene([] {}, options);
        KelvaraSearchProvider provider;
        // Many titles share their first two letters, so each distinct text is searched once per
        // language and its rows are kept. A map's elements stay in place on insertion, which keeps
        // the returned references valid.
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
            // The prepared title is UTF-16, so the first two units below are two letters for these
            // names. Two bytes of UTF-8 would not even hold one Japanese character.
            const std::u16string plain = Interface::SearchIndex::PrepareString(title);
            const SearchRows& byName = find(plain);
            EXPECT_LT(std::ranges::find(byName, row) - byName.begin(), 5) << language << title;
            EXPECT_THAT(find(plain.substr(0, 2)), Contains(row)) << language << ": " << title;
        }
        // Guards against a loop that checked next to nothing because the provider came up nearly
        // empty.
        EXPECT_GT(count, 200);
        // Objects are recognised by tag, since their titles are translated: the satellites have
        // their catalogue numbers there.
        const std::pair<const char16_t*, const char*> latin[] = {
            {u"mars", "Mars"}, {u"sirius", "hr132349"}, {u"hubble", "20580"}, {u"iss", "25544"}};
        for (const auto& [word, tag] : latin) {
            const SearchRows& rows = find(word);
            const auto row = std::ranges::find_if(rows, [&, tag = tag](const SearchRow& r) {
                return static_cast<const KelvaraSearchItem&>(*r).SkyObject()->tag() == tag;
            });
            // A missing row stands at the end, at a distance of rows.size(). The smaller of that
            // and 10 is the limit, so with three rows 3 < 3 fails, and with none 0 < 0 does.
            EXPECT_LT(row - rows.begin(), std::min<long>(10, rows.size())) << language << tag;
        }
    }
}

}  // namespace
}  // namespace Corvane::Kelvara2
