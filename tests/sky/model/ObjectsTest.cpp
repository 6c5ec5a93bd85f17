/*
 * Checks the bodies held by the Objects singleton: their places and magnitudes, the lists offered
 * for selection, the star order, the orrery's scaling, and spacecraft read from the database. Each
 * test builds a SkyInTest first, which starts the runtime and fills the solar bodies, then takes
 * them by tag through Body. Where an observer is needed, a SkyStandIn follows, and its Show(jd)
 * comes before places are read. Objects is shared state within a test, so the steps of a test
 * build on each other.
 */
#include "sky/model/Objects.h"

#include <gtest/gtest.h>

#include <cmath>

#include "astronomy/motion/BodyMath.h"
#include "astronomy/time/DateText.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "sky/model/SolarConstructor.h"
#include "sky/model/Star.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Corvane::Astronomy::ParseDate;
using Corvane::MathLib::Vector3D;

// Astrometric places and magnitudes by PyEphem 4.1.
TEST(Objects, StandWhereAnAlmanacHasThem) {
    SkyInTest sky;
    // Right ascension is in hours and declination in degrees. A magnitude of NAN means that it is
    // not compared.
    struct Case {
        const char *date, *tag;
        double ra, dec, magnitude;
    };
    const Case cases[] = {
        {"2000-01-01T12:00", "Sun", 18.7526, -23.0332, -26.8},
        {"2000-01-01T12:00", "Moon", 14.8304, -10.9029, NAN},
        {"2000-01-01T12:00", "Mercury", 18.1390, -24.4204, -0.5},
        {"2000-01-01T12:00", "Venus", 15.9934, -18.4519, -3.9},
        {"2000-01-01T12:00", "Mars", 22.0350, -13.1805, 1.05},
        {"2000-01-01T12:00", "Jupiter", 1.5913, 8.5959, -2.4},
        {"2000-01-01T12:00", "Saturn", 2.5844, 12.6163, 0.14},
        {"2000-01-01T12:00", "Uranus", 21.1656, -17.0188, 5.9},
        {"2000-01-01T12:00", "Neptune", 20.3629, -19.2124, 7.98},
        {"2000-01-01T12:00", "Pluto", 16.7618, -11.3962, 13.9},
        {"2024-04-08T18:20", "Saturn", 23.0685, -7.8014, 1.14},
        {"2026-12-25", "Ceres", 7.5106, 28.5480, NAN},
    };
    SkyStandIn observer;
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.tag) + " on " + c.date);
        const double jd = ParseDate(c.date);
        // GetRa and GetDec take an origin but no date, so the bodies have to be moved to jd before
        // they are asked.
        observer.Show(jd);
        SolarObject& body = sky.Body(c.tag);
        const Vector3D from = observer.Center(jd);
        // 0.005 h of right ascension is 0.075 degrees on the equator, as an hour spans 15 degrees.
        EXPECT_NEAR(body.GetRa(from), c.ra, 0.005);
        EXPECT_NEAR(body.GetDec(from), c.dec, 0.03);
        // A comparison with NAN is false, so without this check EXPECT_NEAR would fail for the
        // rows that have no magnitude.
        if (!std::isnan(c.magnitude)) {
            EXPECT_NEAR(body.GetMagnitude(*Objects::sun(), jd, observer), c.magnitude, 0.4);
        }
    }
}

TEST(Objects, HalleyPassedTheEarthInApril1986) {
    SkyInTest sky;
    SkyStandIn observer;
    const double jd = ParseDate("1986-04-11");
    observer.Show(jd);
    SolarObject& halley = sky.Body("1P_Halley");
    // Positions are in Earth radii. 23481.07 of them make one astronomical unit, so this asks for
    // a distance of 0.417 AU.
    EXPECT_NEAR(halley.position.magnitude() / 23481.07, 0.417, 0.005);
    // Everybody could see it; the core alone would be of magnitude 13.
    EXPECT_EQ(halley.GetValueForKey("VISUAL_MAGNITUDE", jd, *Objects::sun(), observer), "-");
}

TEST(Objects, OfferWhatCanBeSelected) {
    SkyInTest sky;
    Objects& objects = Objects::Instance();
    // The ninth planet is put at the end of the list by its own call, so it has to be filled in
    // before the size and the last entry are checked.
    objects.FillNinth();
    EXPECT_EQ(objects.planets().size(), 36u);  // without the centre of Pluto's system
    EXPECT_EQ(objects.planets().back()->tag(), "Ninth");
    // The centre of Pluto's system stays reachable as a solar object, but the search over
    // selectable sky objects must not return it.
    EXPECT_EQ(objects.SkyObjectByTag("PlutoSystem"), nullptr);
    ASSERT_NE(objects.SolarObjectByTag("PlutoSystem"), nullptr);
    EXPECT_EQ(sky.Body("Moon").baseObject->ParentName(2451545), "Earth");
    EXPECT_FALSE(sky.Body("Pluto").IsMoon);
    EXPECT_TRUE(sky.Body("Charon").IsMoon);
    EXPECT_EQ(sky.Body("1P_Halley").objString, "9-1000036");
}

TEST(Objects, StarsAreInAlphabeticalOrderByTheNextFrame) {
    SkyInTest sky(1 / 60.0);
    Objects& objects = Objects::Instance();
    objects.FillStars();
    // With the fixed frame time of 1/60 s files arrive by the next frame, so one step must be
    // enough both to load and to sort the stars.
    sky.runtime.Step();
    const auto& stars = objects.map[SkyObjectType::Star];
    EXPECT_EQ(stars.size(), objects.stars.size());
    // is_sorted asks for strict order only against a reversal, so neighbours that compare as equal
    // pass. The casts to a reference throw if anything but a Star is in the list.
    EXPECT_TRUE(std::is_sorted(stars.begin(), stars.end(), [](SkyObject* a, SkyObject* b) {
        return Star::Compare(dynamic_cast<Star&>(*a), dynamic_cast<Star&>(*b)) < 0;
    }));
}

TEST(Objects, OrreryKeepsOnlyTheSelectedSystemsMoonsApart) {
    SkyInTest sky;
    Objects& objects = Objects::Instance();
    SkyStandIn observer;
    const double jd = 2451545;
    // The moons in `apart` keep their real distance from the planet; the other tested moons are
    // drawn together with it.
    struct Case {
        const char* selected;
        std::vector<std::string> apart;
    };
    const Case cases[] = {{"Jupiter", {"Io", "Callisto"}},
                          {"Io", {"Io", "Callisto"}},
                          {"Pluto", {"Charon"}},
                          {"Mars", {"Phobos"}}};
    for (const Case& c : cases) {
        // The outcome depends on the selection, so it is set before the multipliers are reset and
        // the date is shown.
        observer.selected = &sky.Body(c.selected);
        objects.ResetGlobalMultiplier(true);
        objects.SetFakeSizeProgress(1);
        observer.Show(jd);
        for (const char* tag : {"Io", "Callisto", "Charon", "Phobos", "Titan"}) {
            SolarObject& moon = sky.Body(tag);
            const bool isApart = std::find(c.apart.begin(), c.apart.end(), tag) != c.apart.end();
            // A selected moon stands for its whole system: with Io selected, Callisto keeps the
            // multiplier 1 too, while Charon, Phobos and Titan get 0. Titan belongs to no case and
            // is always 0 here.
            EXPECT_EQ(moon.baseObject->OrbitGlobalMultiplier, isApart ? 1 : 0)
                << tag << " with " << c.selected;
        }
        // Leaving the orrery must give every system its orbits back, also the ones that were not
        // selected; Titan stands for these. It also gives the next case a clean start.
        objects.ResetGlobalMultiplier(false);
        objects.SetFakeSizeProgress(0);
        EXPECT_EQ(sky.Body("Titan").baseObject->OrbitGlobalMultiplier, 1);
    }
    SolarObject& mars = sky.Body("Mars");
    const double distance = mars.baseObject->GetHeliocentricEclipticPosition(jd, true).magnitude();
    mars.SetFakeSizeProgress(0.5);
    // Progress blends linearly between the real orbit and the scaled one. With a scale of 0.2,
    // half the way would give 1 + (0.2 - 1) / 2 = 0.6 of the real distance.
    EXPECT_NEAR(mars.baseObject->GetHeliocentricEclipticPosition(jd, true).magnitude(),
                distance * (1 + (mars.FakeOrbitScale() - 1) / 2), distance * 1e-6);
}

TEST(Objects, TakeOverNewElementsAtOnce) {
    SkyInTest sky;
    SolarObject& ceres = sky.Body("Ceres");
    const double jd = 2461100;
    const Vector3D before = ceres.baseObject->GetHeliocentricEclipticPosition(jd, false);
    // The row is copied, so the change below goes to the body alone and not to the table.
    EllipticalObject row = *ObjectsDB::GetElliptical(ceres.id);
    row.meanAnomaly += 90;
    SolarConstructor::ResetEllipticalObject(ceres, row);
    const Vector3D after = ceres.baseObject->GetHeliocentricEclipticPosition(jd, false);
    // A quarter turn on a nearly circular orbit moves the body by about 1.41 times its distance
    // from the Sun, so a position kept from the old elements would be noticed.
    EXPECT_GT(Vector3D::Distance(before, after), before.magnitude());
}

TEST(Objects, SpacecraftFlyAsTheDatabaseTells) {
    SkyInTest sky;
    Objects& objects = Objects::Instance();
    SolarObject& moon = sky.Body("Moon");
    OrbitMissionObject orbiter;
    orbiter.id = 7;
    orbiter.parent = moon.id;
    orbiter.name = "Seven";
    orbiter.launchTime = orbiter.epoch = 2451545;
    orbiter.period = 1;                    // day
    orbiter.semiMajorAxis = 1e-4;          // AU
    OrbitMissionObject visitor = orbiter;  // Nobody knows how it flew.
    visitor.id = 8;
    visitor.period = visitor.semiMajorAxis = 0;
    LandingMissionObject lander;
    lander.id = 9;
    lander.parent = moon.id;
    lander.name = "Nine";
    lander.launchTime = 2451545;

    // The rows exist only inside this transaction. FillMissionObjects has to read them before the
    // rollback, which leaves the database as it was; the objects made from them stay.
    ObjectsDB::Database().BeginTransaction();
    ObjectsDB::Database().InsertAll<OrbitMissionObject>({orbiter, visitor});
    ObjectsDB::Database().Insert(lander);
    objects.FillMissionObjects(moon);
    ObjectsDB::Database().Rollback();

    const double jd = 2451645;
    // Gives the distance from the parent's centre in Earth radii, or 0 when no mission has the id.
    const auto height = [&](int32_t id) {
        const MissionSolarObject* mission = objects.FindMissionById(id);
        return mission ? mission->baseObject->GetEclipticPosition(jd).magnitude() : 0;
    };
    // 1e-4 AU times 23481.07 Earth radii is 2.3481.
    EXPECT_NEAR(height(7), 2.3481, 1e-3);
    EXPECT_EQ(height(8), 0);
    // A lander rests 1 percent of the radius above the Moon's mean surface.
    EXPECT_NEAR(height(9), moon.baseObject->Radius * 1.01, 1e-6);

    objects.PrintObjects();
    const std::string list = Utils::ReadAllText(Paths::PersistentDataPath() + "/Objects.txt");
    EXPECT_NE(list.find("Ceres,8,2000001\n"), std::string::npos);
    // The search starts at the comma, so the name printed for the mission does not matter; the
    // line ends with the orbiter's id 7.
    EXPECT_NE(list.find(",10,7\n"), std::string::npos);
}
