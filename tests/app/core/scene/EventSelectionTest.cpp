/*
 * Hands calendar events to SkyCore in a running scene and checks what comes of them: the date and
 * speed of the clock, the body that is followed, the direction of the camera and its distance. A
 * test fills an Event, Events::Show passes it to SkyCore::EventSelection and steps three frames,
 * and the expectations read the viewer, the camera and the TimeManager. These are shared by the
 * events of one test, so each event starts from the state that the one before left. The last tests
 * check the meeting of a ray with a sphere and the limits of the clock's speed.
 */
#include <gtest/gtest.h>

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/IShownEvent.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/Projection.h"
#include "astronomy/time/DateText.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using MathLib::Vector3D;
using Sky::SkyObject;

namespace {

// An event with fixed answers. It is of exactly one type, its finish may be absent, and its ids
// stay empty unless a test fills them.
struct Event : IShownEvent {
    Event(EventType kind, SkyObject* object, double start, std::optional<double> finish = {})
        : kind(kind), object(object), start(start), finish(finish) {}
    SkyObject* SelectedObject() override { return object; }
    std::optional<double> StartDate() override { return start; }
    std::optional<double> FinishJD() override { return finish; }
    std::vector<std::string> ObjectIDs() override { return ids; }
    bool IsOfType(EventType asked) override { return asked == kind; }

    EventType kind;
    SkyObject* object;
    double start;
    std::optional<double> finish;
    std::vector<std::string> ids;
};

struct Events : SceneInTest {
    Events() { Open(); }
    // The mode is static and outlives the scene. An opposition switches it on, and the next test
    // would start with it.
    ~Events() { States::isOrreryMode = false; }
    void Show(Event event) {
        // The flag is taken back after the three frames, so whatever a test steps later runs with
        // the usual animation.
        Camera().NoAnimation = true;
        SkyCore::Instance->EventSelection(event);
        Frames(3);
        Camera().NoAnimation = false;
    }
    /// Degrees between where the camera looks and another direction.
    double Off(const Vector3D& direction) {
        // Angle gives radians, and 57.2958 is 180 / π: 0.0175 becomes about 1 degree.
        return Vector3D::Angle(Viewer().Forward(), direction) * 57.2958;
    }
    Vector3D Way(const char* from, const char* to) {
        return (Body(to).realPosition - Body(from).realPosition).normalized();
    }
};

// Gives null when the id belongs to something other than a SolarObject. The tests mostly
// dereference the result at once, so their ids must be in the catalogue.
Sky::SolarObject* BodyOf(const char* id) {
    return dynamic_cast<Sky::SolarObject*>(CalendarProvider::GetSkyObjectByObjectId(id));
}

// Julian dates, counted in days from noon: .193 is 16:38. The solar eclipse lasts 0.137 days or 3
// h 17 min, that of the Moon 0.057 days or 82 min.
constexpr double TotalEclipse2024 = 2460409.193, TotalEclipseEnd = 2460409.330;
constexpr double MoonEclipse2025 = 2460926.230, MoonEclipseEnd = 2460926.287;

}  // namespace

// Published: the middle of the eclipse of 8 April 2024 was over Mexico, 25° N, 104° W.
TEST(EventSelection, ShowsASolarEclipseFromWhereTheShadowFalls) {
    Events scene;
    scene.Show(
        {EventType::TotalSolarEclipse, &scene.Body("Earth"), TotalEclipse2024, TotalEclipseEnd});
    const double jd = Sky::TimeManager::Instance().JD();
    EXPECT_NEAR(jd, TotalEclipse2024, 0.01);
    // The whole event is to pass in ten seconds: 0.137 days / 10 gives a speed of 0.0137 days a
    // second.
    EXPECT_NEAR(Sky::TimeManager::Instance().JDspeed(), (TotalEclipseEnd - TotalEclipse2024) / 10,
                1e-4);
    EXPECT_EQ(scene.Followed(), "Earth base");
    const double middle = (TotalEclipse2024 + TotalEclipseEnd) / 2;
    // The pole is turned with the Earth to the middle of the eclipse. The camera looks at the
    // Earth's centre, so the reverse of its direction points from the centre to the place below
    // it. If that is 65° from the pole, the latitude is 90 - 65 = 25.
    const Vector3D pole = scene.Body("Earth").baseObject->GetLocalRotation(middle) * Vector3D::up;
    const double latitude = 90 - Vector3D::Angle(-scene.Viewer().Forward(), pole) * 57.2958;
    EXPECT_NEAR(latitude, 25, 4);
}

TEST(EventSelection, TimeBeginsToRunWhenThePictureIsThere) {
    Events scene;
    const auto eclipse = std::make_shared<Event>(EventType::TotalSolarEclipse, &scene.Body("Earth"),
                                                 TotalEclipse2024, TotalEclipseEnd);
    // Goes through the black picture, unlike Show, which calls EventSelection directly.
    SkyCore::Instance->OnShowEvent(eclipse);
    scene.Frames(60);  // The picture is black after 50.
    ASSERT_TRUE(scene.Camera().NoAnimation);
    // NoAnimation falls when the picture is back. The limit of 300 frames ends the loop if it
    // never does.
    for (int i = 0; i < 300 && scene.Camera().NoAnimation; ++i)
        scene.Frames(1);
    // Days that pass in one second of the show. The clock may have run for a twentieth of that at
    // most when the picture appears.
    const double second = (TotalEclipseEnd - TotalEclipse2024) / 10;
    const Sky::TimeManager& clock = Sky::TimeManager::Instance();
    EXPECT_NEAR(clock.JD(), TotalEclipse2024, 0.05 * second);
    // Fifty frames of 0.02 s are one second, so the clock must have advanced by one such step.
    scene.Frames(50);
    EXPECT_NEAR(clock.JD(), TotalEclipse2024 + second, 0.1 * second);
}

TEST(EventSelection, LooksWhereTheEventIs) {
    struct Case {
        EventType kind;
        const char* object;  // empty: none
        // Julian dates; a finish of 0 stands for an event without an end.
        double start, finish;
        const char* followed;
        bool orrery;
        // Without a function the direction isn't checked.
        std::function<Vector3D(Events&)> look;
    };
    // The camera stands in the north and looks down, against the up axis.
    const auto north = [](Events&) { return -Vector3D::up; };
    const Case cases[] = {
        {EventType::LunarEclipse, "Moon", MoonEclipse2025, MoonEclipseEnd, "Moon base", false,
         [](Events& e) { return e.Way("Earth", "Moon"); }},
        {EventType::Equinox, "", 2461120.115, 0, "Sun base", false, north},
        {EventType::Opposition, "Mars", 2460691.6, 0, "Sun base", true, north},
        {EventType::MoonAtPerigee, "Moon", 2460691.6, 0, "Earth base", true, north},
        {EventType::Perihelion, "Earth", 2460680, 0, "Sun base", false, nullptr},
    };
    // One scene serves all cases, so the orrery that the opposition switches on must also go off
    // again for the perihelion.
    Events scene;
    for (const Case& c : cases) {
        // An empty name becomes a null object and a finish of 0 an empty optional, as for the
        // equinox, which belongs to no body.
        scene.Show({c.kind, *c.object ? &scene.Body(c.object) : nullptr, c.start,
                    c.finish > 0 ? std::optional(c.finish) : std::nullopt});
        const int kind = static_cast<int>(c.kind);
        EXPECT_NEAR(Sky::TimeManager::Instance().JD(), c.start, 0.1) << kind;
        EXPECT_EQ(scene.Followed(), c.followed) << kind;
        EXPECT_EQ(States::isOrreryMode, c.orrery) << kind;
        if (c.look) {
            EXPECT_LT(scene.Off(c.look(scene)), 1) << kind;
        }
        // The thousandth leaves room for rounding when the camera stands exactly at its limit.
        EXPECT_LE(scene.Camera().CameraDistance(), scene.Camera().limits.MaxDistance * 1.001)
            << kind;
    }
}

TEST(EventSelection, LeavesRoomForTheNameAboveTheClock) {
    Events scene;
    for (const auto& [name, jd] : {std::pair{"Mars", 2461456.16}, {"Jupiter", 2461447.52}}) {
        Sky::SolarObject& planet = scene.Body(name);
        scene.Show({EventType::Opposition, &planet, jd});
        SkyViewerScript& viewer = scene.Viewer();
        // The viewer takes places relative to the camera, hence the subtraction. On a screen 720
        // pixels high, y has to be above 72.
        const Vector3D place = FastWorldToScreenPoint(planet.position - viewer.Position(),
                                                      viewer.Rotation(), viewer.Tan());
        EXPECT_GT(place.y, 0.1 * Engine::Screen::Height()) << name;
    }
}

// Whoever looked at the comet far out before
TEST(EventSelection, StaysNearACometsPerihelion) {
    Events scene;
    Sky::SolarObject* comet = BodyOf("9-1000012");  // 67P
    // 1252 days after the perihelion. The comet is already selected when its event comes, so the
    // object stays the same and only the date changes.
    KelvaraTimeManager::Instance().SetJD(2458500);
    scene.Selection().SetSelectedObject(comet);
    scene.Frames(3);
    scene.Show({EventType::Perihelion, comet, 2457247.6});
    const double distance = scene.Camera().CameraDistance();
    // Show has stepped only three frames. A camera that still drifted towards another distance
    // would be off by more than a hundredth after 60 more.
    scene.Frames(60);
    EXPECT_NEAR(scene.Camera().CameraDistance() / distance, 1, 0.01);
}

TEST(EventSelection, ShowsTheMoonOverTheEarth) {
    Events scene;
    scene.Show({EventType::FirstQuarterMoon, &scene.Body("Moon"), 2461125.304});
    // Below the middle of the screen there is the Earth's edge, and the Moon above it.
    EXPECT_EQ(scene.Followed(), "Moon base");
    // The view isn't along the line from the Earth to the Moon but 22.5° beside it, which leaves
    // both in the picture.
    const double angle = scene.Off(scene.Way("Earth", "Moon"));
    EXPECT_NEAR(angle, 22.5, 1);
}

TEST(EventSelection, NarrowsTheDatesToThoseOfASpacecraft) {
    Events scene;
    auto& missions = Sky::Objects::Instance().missionObjects;
    // Any mission that comes to rest will do; the first one found is taken, and without one the
    // test stops.
    const auto landed = std::ranges::find_if(
        missions, [](const auto* mission) { return mission->StationaryOrbit != nullptr; });
    ASSERT_NE(landed, missions.end());
    Sky::MissionSolarObject& mission = **landed;
    const double landing = mission.StationaryOrbit->startJD;
    // An event half a day after the landing is moved back to the landing itself, while one a day
    // and a half after it keeps its own date.
    for (const auto& [days, expected] : {std::pair{0.5, landing}, {1.5, landing + 1.5}}) {
        scene.Show({EventType::SpacecraftLanding, &mission, landing + days});
        EXPECT_NEAR(Sky::TimeManager::Instance().JD(), expected, 1e-3) << days;
        // While the spacecraft is selected, the clock can't go back beyond its launch. Selecting
        // the Earth below restores the full range.
        EXPECT_EQ(Sky::TimeManager::Instance().MinJD, mission.LaunchJD());
    }
    scene.Select("Earth");
    EXPECT_EQ(Sky::TimeManager::Instance().MinJD, Sky::TimeManager::FromJD);
}

TEST(EventSelection, ShowsTheWorldThatASpacecraftMeets) {
    struct Case {
        EventType kind;
        const char *craft, *world;
        double jd;
    };
    const Case cases[] = {
        {EventType::SpacecraftLastContact, "10-200400601", "9-1000012", 2457661.94373},  // Rosetta
        {EventType::SpacecraftLanding, "10-199600801", "7-2000433", 2451953.33474},  // NEAR, Eros
        {EventType::SpacecraftFlyby, "10-200403001", "2-1", 2454480.29514},  // 200 km from Mercury
        {EventType::SpacecraftFlyby, "10-198412501", "9-1000036", 2446495.80582},  // Vega 1, Halley
        {EventType::SpacecraftLastContact, "10-195901401", "2-31", 2436825.37637},  // Luna 2
        {EventType::Perihelion, "9-1900009", "9-1900009", 2450204.9},               // Hyakutake
    };
    Events scene;
    for (const Case& c : cases) {
        Sky::SolarObject &craft = *BodyOf(c.craft), &world = *BodyOf(c.world);
        Event event(c.kind, &craft, c.jd);
        // The event's object is the craft; the world is known only from these ids. For Hyakutake
        // both are the same body.
        event.ids = {c.world, c.craft};
        scene.Show(event);
        scene.Frames(20);
        EXPECT_TRUE(scene.Viewer().IsVisible(world)) << c.craft;
        const Vector3D way = world.position - scene.Viewer().Position();
        // The sine of the angle that the world's radius covers. A camera nearer than the radius
        // would give more than 1, for which asin has no value, so it is cut off there.
        const double radius = std::asin(std::min(1.0, world.baseObject->Radius / way.magnitude()));
        // What counts is the edge of the world, not its centre. Seen from two radii away it covers
        // 30° to each side, and its centre may then be up to 60° from the middle of the view.
        EXPECT_LT(scene.Off(way.normalized()), 30 + radius * 57.2958) << c.craft;
        EXPECT_GT(scene.Viewer().PixelSize(world), 5) << c.craft;
    }
}

// Without a place or a speed, neither the camera nor the clock would ever find back.
TEST(EventSelection, AServedEventMayNameWhatHardlyFitsIt) {
    const std::pair<EventType, const char*> cases[] = {
        {EventType::SpacecraftFlyby, "2-91"},  // the world instead of the craft
        {EventType::OrbitInsertion, "2-91"},
        {EventType::Conjunction, "10-195700102"}};  // Sputnik 1
    Events scene;
    for (const auto& [kind, object] : cases) {
        Event event(kind, BodyOf(object), 2457217.99);
        // The ids name a spacecraft and a world, but the object is either that world or a craft
        // that isn't among them.
        event.ids = {"10-200600101", "2-91"};
        scene.Show(event);
        // One coordinate that isn't finite spoils the magnitude, so this single check covers all
        // three.
        EXPECT_TRUE(std::isfinite(scene.Viewer().Position().magnitude())) << object;
        EXPECT_TRUE(std::isfinite(Sky::TimeManager::Instance().JD())) << object;
    }
}

// From so near a world would be nothing but a wall.
TEST(EventSelection, ASpacecraftPassesAlongTheEdgeOfItsWorld) {
    struct Case {
        EventType kind;
        const char *craft, *world;
        double jd;
    };
    const Case cases[] = {
        {EventType::SpacecraftFlyby, "10-197707601", "2-8", 2447763.66389},        // Voyager 2
        {EventType::SpacecraftFlyby, "10-200704301", "2-4", 2454880.51944},        // Dawn, Mars
        {EventType::SpacecraftLastContact, "10-199706101", "2-6", 2458011.9382}};  // Cassini
    Events scene;
    for (const Case& c : cases) {
        Sky::SolarObject& world = *BodyOf(c.world);
        Event event(c.kind, BodyOf(c.craft), c.jd);
        event.ids = {c.world, c.craft};
        scene.Show(event);
        // Eight looks, one second apart, since the craft goes on moving after the event has been
        // shown.
        for (int second = 0; second < 8; ++second) {
            const Vector3D way = world.position - scene.Viewer().Position();
            const double radius = std::asin(world.baseObject->Radius / way.magnitude()) * 57.2958;
            EXPECT_GT(radius, 15) << "it would fill the screen's height";
            // The centre of the world is as far from the middle of the view as its own radius, so
            // the middle lies on its edge. With a radius of 40° the centre may be 28° to 52° away.
            EXPECT_NEAR(scene.Off(way.normalized()), radius, 12) << c.craft << " " << second;
            scene.Frames(50);
        }
    }
}

TEST(EventSelection, FindsWhereARayMeetsASphere) {
    struct Case {
        Vector3D from, direction;
        bool hits;
        Vector3D point;
    };
    // The sphere has radius 1 and lies at the origin. Of two crossings the nearer counts, z = -1.
    // A line that misses it still succeeds and gives its point closest to the centre. A sphere
    // behind the start fails, yet the point is set to the side of the surface that faces the
    // start.
    const Case cases[] = {{{0, 0, -10}, {0, 0, 1}, true, {0, 0, -1}},
                          {{5, 0, -10}, {0, 0, 1}, true, {5, 0, 0}},  // passes by
                          {{0, 0, -10}, {0, 0, -1}, false, {0, 0, -1}}};
    for (const Case& c : cases) {
        Vector3D hit;
        EXPECT_EQ(SkyCore::RaySphereIntersection(c.from, c.direction, {}, 1, hit), c.hits);
        EXPECT_LT(Vector3D::Distance(hit, c.point), 1e-9);
    }
}

// Largest speeds in days a second, worked out by hand.
TEST(TimeSpeed, FollowsTheView) {
    SceneInTest scene;
    scene.Open();
    const std::pair<const char*, double> cases[] = {{"Sun", 1.278}, {"Earth", 0.1276}};
    for (const auto& [tag, expected] : cases) {
        scene.Select(tag);
        scene.Arrive();
        scene.Frames(60);
        EXPECT_NEAR(Sky::TimeManager::Instance().MaxSpeed / expected, 1, 0.01) << tag;
        // The clock takes an eighth of the largest speed by itself: for the Earth 0.1276 * 0.125,
        // about 0.016 days or 23 minutes a second.
        EXPECT_NEAR(Sky::TimeManager::Instance().JDspeed() / expected, 0.125, 0.002) << tag;
    }
    scene.Select("Mars");
    // Five frames after the choice the flight has hardly begun, and the limit is ten times the
    // speed of the present.
    scene.Frames(5);
    EXPECT_NEAR(Sky::TimeManager::Instance().MaxSpeed, 10 * Sky::TimeManager::NowSpeed, 1e-9);
}

// Whoever chooses a spacecraft at its closest approach still sees the world ten seconds later.
TEST(TimeSpeed, LeavesTimeToLookAtAWorldInPassing) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    const struct {
        const char *craft, *date, *world;
    } cases[] = {{"Cassini", "1998-04-26T13:45", "Venus"},
                 {"Rosetta", "2007-02-25T01:57", "Mars"},
                 {"Voyager 2", "1989-08-25T03:56", "Neptune"}};
    for (const auto& [name, date, world] : cases) {
        Sky::SolarObject& craft = *Sky::Objects::Instance().MissionByName(name);
        // A reference, not a copy: the world moves on with the clock, and the angle below needs
        // its new place.
        const Vector3D& place = scene.Body(world).position;
        scene.Select("Sun");
        scene.Frames(2);
        // The date is set before the craft is selected, so the selection already finds it at its
        // closest approach.
        SelectTime::Exact(Astronomy::ParseDate(date)).Select(&craft);
        scene.Selection().SetSelectedObject(&craft);
        scene.Frames(5);
        const Vector3D before = place - craft.position;
        // Ten seconds. The direction from the craft to the world may turn by less than 30° in that
        // time.
        scene.Frames(500);
        EXPECT_LT(Vector3D::Angle(before, place - craft.position) * 57.3, 30) << name;
    }
}
