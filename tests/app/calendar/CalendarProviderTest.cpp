/*
 * Checks how the provider reads, sorts, searches and refreshes the calendar. It gets its files
 * from three places: the packaged folder, the cache of earlier downloads and a local server. The
 * fixture fills the packaged folder with small files that mix good rows with bad ones, and each
 * test then changes one of the places. Most expectations compare event ids, so the order of the
 * list is checked together with its content. A refresh answers later, through a callback, so the
 * tests have to step until it comes.
 */
#include "app/calendar/CalendarProvider.h"

#include <gmock/gmock.h>

#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Settings.h"
#include "foundation/device/Paths.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyObject.h"
#include "tests/resources/net/NetTest.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr const char* Eclipses = "C2566D26-B426-013B-9CCD-BFDBA0D0DD88";
constexpr const char* Conjunctions = "42A43680-72F3-C465-8032-FC1940762696";
constexpr const char* Occultations = "D6F59F02-528F-D5EC-9106-928AA714A25E";
constexpr const char* Discoveries = "7BC96B9F-7A7B-39CA-965A-2223DDAFE81D";

// One row as the calendar files hold it: the id beside the data, both inside "doc".
Json Row(const std::string& id, Json data) {
    return {{"doc", {{"_id", id}, {"data", std::move(data)}}}};
}

std::string File(std::vector<Json> rows) {
    return Json{{"rows", std::move(rows)}}.dump();
}

// Only "late", "early" and "undated" can be shown, and they stand here out of order so that the
// sorting is tested. The other rows each have a flaw or a type that keeps them out, such as an
// unknown type, no name, a name of a megabyte, an impossible date or a type without a picture. The
// last two are not even rows of the right shape, and must not spoil the rest.
std::string SmallEvents() {
    return File({
        Row("late", {{"name", "The Mars opposition"},
                     {"type", Eclipses},
                     {"startDate", 2460002},
                     {"endDate", 2460002.5},
                     {"media", "own"},
                     {"info", "Own words"}}),
        Row("early", {{"name", "%%EVENT_Conjunction*events%%"},
                      {"type", Conjunctions},
                      {"selectedObject", "2-5"},
                      {"objects", {"2-4", 7, "2-5"}},
                      {"startDate", 2460001},
                      {"endDate", 0}}),
        Row("undated", {{"name", "Some day (at last)"},
                        {"info", "%%EVENT_Conjunction*events%%"},
                        {"type", Eclipses},
                        {"objects", "2-3"}}),
        Row("star", {{"name", "x"}, {"type", Conjunctions}, {"objects", {"2-4", "1-7"}}}),
        Row("hidden", {{"name", "x"}, {"type", Occultations}}),
        Row("unknown", {{"name", "x"}, {"type", "none"}}),
        Row("custom", {{"name", "x"}}),
        Row("nameless", {{"type", Eclipses}}),
        Row("endless", {{"name", std::string(1 << 20, 'x')}, {"type", Eclipses}}),
        Row("never", {{"name", "x"}, {"type", Eclipses}, {"startDate", -1e300}}),
        Row("no picture", {{"name", "x"}, {"type", Discoveries}}),
        "no row",
        Json{{"doc", 5}},
    });
}

// The id of a type is a prefix followed by the guid that events name as their type. Discoveries
// have no picture, which keeps their events out of the list. The last row has an empty id and must
// do no harm.
std::string SmallTypes() {
    const auto type = [](const char* guid, const char* name, const char* media) {
        return Row(
            std::string("eventType_2_") + guid,
            {{"name", name}, {"description", "About " + std::string(name)}, {"media", media}});
    };
    return File({type(Eclipses, "Darkness", "dark"), type(Conjunctions, "Meeting", "pair"),
                 type(Occultations, "Covering", "cover"), type(Discoveries, "Find", ""),
                 Row("", {{"name", "without an id"}})});
}

// c1, c2 and c4 remain. c1 has no name of its own and takes that of its type, "Darkness". c3, c5
// and c6 match none of the events that can be shown.
std::string SmallCategories() {
    return File({Row("c1", {{"eventType", Eclipses}, {"object", "2-4"}}),
                 Row("c2", {{"eventType", Conjunctions}, {"name", "All meetings"}}),
                 Row("c3", {{"eventType", Discoveries}}),
                 Row("c4", {{"eventType", ""}, {"object", "2-5"}, {"name", "Jupiter"}}),
                 Row("c5", {{"object", "2-6"}, {"name", "Saturn"}}),
                 Row("c6", {{"name", "Nothing"}})});
}

/// A packaged calendar of its own, and a server for newer ones.
class Calendar : public NetTest {
protected:
    // The paths must be set before a test makes its provider. The cache folder starts without any
    // calendar, so the packaged files are what counts at first.
    Calendar() {
        Localization::Install();
        Paths::SetStreamingAssetsPath(folder_ / "packaged");
        Paths::SetTemporaryCachePath(folder_ / "kept");
        Package("events.txt", SmallEvents());
        Package("eventTypes.txt", SmallTypes());
        Package("categories.txt", SmallCategories());
    }
    // The bodies come from the program's real packaged data, so the path points there for a moment
    // and then returns to the test's calendar. Without this call no body exists and events cannot
    // name their objects.
    void FillSky() {
        Paths::SetStreamingAssetsPath(Engine::Application::PackagedDataPath());
        Sky::Objects::Instance().FillSolarObjects();
        Paths::SetStreamingAssetsPath(folder_ / "packaged");
    }
    void Package(const std::string& name, const std::string& text) {
        Engine::Files::WriteAtomically(folder_ / "packaged/calendar" / name, text);
    }
    void Serve(const std::string& name, const std::string& text) {
        server_.Serve("/calendars/Kelvara2/v6/" + name, text);
    }
    static std::vector<std::string> Ids(const CalendarEvents& events) {
        std::vector<std::string> ids;
        for (const auto& event : *events)
            ids.push_back(event->EventID());
        return ids;
    }
    /// As if an hour had passed since the last one: servers compare whole seconds.
    bool Refresh(CalendarProvider& calendar) {
        const std::filesystem::path events = folder_ / "kept/Calendar/events.txt";
        // The first refresh finds no cached file yet, so there is nothing to make older.
        if (std::filesystem::exists(events))
            std::filesystem::last_write_time(
                events, std::filesystem::last_write_time(events) - std::chrono::hours(1));
        // Empty until the callback runs, which keeps "no answer yet" apart from "failed".
        std::optional<bool> answer;
        calendar.UpdateData([&](bool success) { answer = success; });
        // Tests that there is no answer at all yet, not that the answer is false.
        EXPECT_FALSE(answer) << "answered inside the call";
        EXPECT_TRUE(StepUntil([&] { return answer.has_value(); }));
        return answer.value_or(false);
    }
};

// Missing or unreadable values fall back one by one. An undated event starts at 0 and so comes
// first, an end of 0 counts as none, and the number 7 among the object ids of "early" is skipped.
// "undated" gives its objects as a string instead of a list, so it has none, and its text, which
// needs them, gives way to that of its type.
TEST_F(Calendar, KeepsWhatCanBeShownInTheOrderOfTime) {
    CalendarProvider calendar;
    const auto events = calendar.GetEvents();
    ASSERT_THAT(Ids(events), ElementsAre("undated", "early", "late"));
    CalendarEvent &undated = *(*events)[0], &early = *(*events)[1], &late = *(*events)[2];
    EXPECT_EQ(undated.StartDate(), 0);
    EXPECT_THAT(undated.ObjectIDs(), IsEmpty());
    EXPECT_EQ(undated.Description(), "About Darkness") << "its objects can't be read";
    EXPECT_EQ(undated.MediaID(), "dark");
    EXPECT_EQ(undated.IconRect(), (Engine::Rect{80, 40, 40, 40}));
    EXPECT_EQ(early.FinishJD(), std::nullopt);
    EXPECT_THAT(early.ObjectIDs(), ElementsAre("2-4", "2-5"));
    EXPECT_EQ(early.Name(), "Meeting") << "no object is there to be named";
    EXPECT_EQ(late.FinishJD(), 2460002.5);
    EXPECT_EQ(late.Description(), "Own words");
    EXPECT_EQ(late.MediaID(), "own");

    std::vector<std::string> categories;
    for (const auto& category : *calendar.GetCategories())
        categories.push_back(category->Name());
    EXPECT_THAT(categories, ElementsAre("Jupiter", "All meetings", "Darkness"));
    EXPECT_THAT(Ids(calendar.GetEvents((*calendar.GetCategories())[0].get())),
                ElementsAre("early"));
    // Both events are chosen by their type alone: the category also names the object 2-4, which
    // neither of them has.
    EXPECT_THAT(Ids(calendar.GetEvents((*calendar.GetCategories())[2].get())),
                ElementsAre("undated", "late"));

    // The index is that of the first event that starts at or after the date. 2460001 finds "early"
    // itself, half a day later finds "late", and a date after them all gives 3, the size of the
    // list.
    const std::pair<double, int> places[] = {{0, 0}, {2460001, 1}, {2460001.5, 2}, {2460003, 3}};
    for (const auto& [jd, index] : places)
        EXPECT_EQ(CalendarProvider::FindIndex(jd, events), index) << jd;
}

// An id is a kind and a number joined by a dash. Extra dashes do no harm, as "-2--31-" still finds
// the Moon, but a missing part, a third number, letters or an unknown number find nothing. The
// empty tag stands for a null result.
TEST_F(Calendar, FindsObjectsByKindAndNumber) {
    FillSky();
    const std::pair<const char*, const char*> cases[] = {
        {"2-3", "Earth"}, {"2-0", "Sun"}, {"-2--31-", "Moon"}, {"2", ""},
        {"2-", ""},       {"", ""},       {"2-3-4", ""},       {"2-x", ""},
        {"13-1", ""},     {"12-1", ""},   {"2-99999", ""}};
    for (const auto& [id, tag] : cases) {
        Sky::SkyObject* object = CalendarProvider::GetSkyObjectByObjectId(id);
        EXPECT_EQ(object ? object->tag() : "", tag) << id;
    }
    CalendarProvider calendar;
    // With the bodies filled, the placeholder in the name of "early" is replaced by a sentence
    // about its two objects.
    EXPECT_EQ((*calendar.GetEvents())[1]->Name(), "Mars meets Jupiter");
}

// Upper and lower case are alike, and "ars" does not find Mars because it is not the beginning of
// a word. "dark" finds "late" through the name of its type, since its own name and text do not
// have the word. Signs with a meaning in patterns are taken literally: "(" finds "(at last)",
// while "*" and the backslash find nothing. An empty search gives the whole list.
TEST_F(Calendar, ASearchFindsWordsByTheirBeginning) {
    FillSky();
    CalendarProvider calendar;
    using Found = std::vector<std::string>;
    const std::pair<const char*, Found> searches[] = {{"mar", {"early", "late"}},
                                                      {"mars", {"early", "late"}},
                                                      {"ma", {"early", "late"}},
                                                      {"ars", {}},
                                                      {"OPP", {"late"}},
                                                      {"dark", {"undated", "late"}},
                                                      {"jup", {"early"}},
                                                      {"(", {"undated"}},
                                                      {"*", {}},
                                                      {"\\", {}},
                                                      {"", {"undated", "early", "late"}}};
    for (const auto& [text, found] : searches)
        EXPECT_EQ(Ids(calendar.GetEvents(text)), found) << text;
}

// The lists are empty but never null here, so callers can go through them without asking.
TEST_F(Calendar, WithoutFilesItIsEmpty) {
    std::filesystem::remove_all(folder_ / "packaged");
    CalendarProvider calendar;
    EXPECT_THAT(*calendar.GetEvents(), IsEmpty());
    EXPECT_THAT(*calendar.GetCategories(), IsEmpty());
    EXPECT_THAT(*calendar.GetEvents("x"), IsEmpty());
}

// This test sets no server address. The refresh still answers, after the call and with false, and
// logs no error.
TEST_F(Calendar, WithoutAServerNobodyIsAsked) {
    const Engine::Log::Capture log;
    CalendarProvider calendar;
    EXPECT_FALSE(Refresh(calendar));
    EXPECT_THAT(log.Texts(Engine::LogLevel::Error), IsEmpty());
}

// The steps build on each other: a server without files, a good calendar, three kinds of nonsense,
// and a good calendar again. Only the good ones replace the list.
TEST_F(Calendar, ARefreshTakesWhatItUnderstandsAndKeepsTheRest) {
    Engine::Settings::Set("ServerURL", server_.Url());
    CalendarProvider calendar;
    EXPECT_FALSE(Refresh(calendar)) << "the server has no calendar";
    EXPECT_THAT(*calendar.GetEvents(), SizeIs(3));

    const std::string one =
        File({Row("new", {{"name", "New"}, {"type", Eclipses}, {"startDate", 2460005}})});
    Serve("events.txt", one);
    Serve("eventTypes.txt", SmallTypes());
    Serve("categories.txt", SmallCategories());
    // The refresh puts a new list in place and leaves this one as it was.
    const CalendarEvents before = calendar.GetEvents();
    EXPECT_TRUE(Refresh(calendar));
    EXPECT_THAT(Ids(calendar.GetEvents()), ElementsAre("new"));
    EXPECT_THAT(*before, SizeIs(3)) << "whoever shows a list keeps it";

    for (const char* nonsense : {"<html>Room number?</html>", R"({"error":"not_found"})", ""}) {
        Serve("events.txt", nonsense);
        EXPECT_FALSE(Refresh(calendar)) << nonsense;
        EXPECT_THAT(Ids(calendar.GetEvents()), ElementsAre("new")) << nonsense;
        // A new provider reads the files again, so this shows that the nonsense did not replace
        // the good copy in the cache either.
        EXPECT_THAT(Ids(CalendarProvider().GetEvents()), ElementsAre("new")) << "in the next run";
    }
    Serve("events.txt", SmallEvents());
    EXPECT_TRUE(Refresh(calendar));
    EXPECT_THAT(*calendar.GetEvents(), SizeIs(3));
}

// The delay keeps the first download under way while the second refresh begins. Each refresh gets
// its own answer and raises the event once, yet the server is asked for events.txt a single time.
TEST_F(Calendar, TwoRefreshesShareTheirDownloads) {
    Engine::Settings::Set("ServerURL", server_.Url());
    for (const char* file : {"events.txt", "eventTypes.txt", "categories.txt"})
        Serve(file, File({}));
    server_.Behave("/calendars/Kelvara2/v6/events.txt", {.delay = std::chrono::milliseconds(200)});
    CalendarProvider calendar;
    int answers = 0, finished = 0;
    const auto subscription = calendar.DataRequestFinished.Add(
        [&](CalendarProvider&, const CalendarDataRequestFinishedEventArgs& result) {
            EXPECT_TRUE(result.Success);
            ++finished;
        });
    for (int i = 0; i < 2; ++i)
        calendar.UpdateData([&](bool success) {
            EXPECT_TRUE(success);
            ++answers;
        });
    EXPECT_TRUE(StepUntil([&] { return answers == 2; }));
    EXPECT_EQ(finished, 2);
    int asked = 0;
    for (const auto& request : server_.Requests())
        asked += request.path.ends_with("events.txt") ? 1 : 0;
    EXPECT_EQ(asked, 1);
}

// The cached file breaks off in the middle, so the packaged three events are shown instead. A file
// with an empty list of rows, unlike nonsense, is a valid calendar and empties the list. It is
// taken although the server has neither of the other two files, which is why the result of the
// refresh is not checked.
TEST_F(Calendar, ABrokenFileInTheCacheGivesWayToThePackagedOneAndIsLoadedAnew) {
    Engine::Files::WriteAtomically(folder_ / "kept/Calendar/events.txt", "{\"rows\":");
    Engine::Settings::Set("ServerURL", server_.Url());
    CalendarProvider calendar;
    EXPECT_THAT(*calendar.GetEvents(), SizeIs(3));
    Serve("events.txt", File({}));
    Refresh(calendar);
    EXPECT_THAT(*calendar.GetEvents(), IsEmpty());
}

}  // namespace
}  // namespace Corvane::Kelvara2
