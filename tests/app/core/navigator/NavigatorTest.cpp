#include "app/core/navigator/Navigator.h"

#include <gtest/gtest.h>

#include "astronomy/time/TimeUtils.h"
#include "engine/runtime/Runtime.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "tests/app/core/SceneInTest.h"

using namespace Corvane;
using Kelvara2::Navigator;
using Sky::Objects;

TEST(Navigator, TheSunStandsInTheSouthAtNoon) {
    const Engine::Runtime runtime;
    Objects::Instance().FillSolarObjects();
    Navigator navigator;
    // True noon at 16.4 degrees east, on the day of the solstice: 90 - latitude + 23.4.
    const double noon = TimeUtils::UTCtoJD({2024, 6, 20, 10, 56, 10});
    const std::pair<double, double> cases[] = {{48.2, 65.2}, {60, 53.4}};
    for (const auto& [latitude, altitude] : cases) {
        navigator.GetObserver()->SetCurrentLocation({latitude, 16.4, 0});
        EXPECT_NEAR(Objects::sun()->GetAltitude(noon, navigator), altitude, 0.1);
        EXPECT_NEAR(Objects::sun()->GetAzimuth(noon, navigator), 180, 1);
    }
    navigator.GetObserver()->SetCurrentLocation({48.2, 16.4, 6371});
    EXPECT_NEAR(navigator.Position(noon).magnitude(), 1.001, 1e-9);
}

/// From a place that nobody has chosen it would stand a degree away, two of its own widths.
TEST(Navigator, InTheSceneTheMoonStandsWhereAlmanacsHaveIt) {
    Kelvara2::SceneInTest scene;
    const double jd = TimeUtils::UTCtoJD({1992, 4, 11, 23, 59, 1});
    Sky::TimeManager::Instance().SetJD(jd);
    scene.Frames(1);
    Navigator& navigator = *Kelvara2::SkyCore::navigator;
    const MathLib::Vector3D observer = navigator.Position(jd) + navigator.Center(jd);
    Sky::SolarObject& moon = scene.Body("Moon");
    // Meeus, Astronomical Algorithms, example 47.a, turned to the equinox of 2000
    EXPECT_NEAR(moon.GetRa(observer) * 15, 134.80, 0.05);
    EXPECT_NEAR(moon.GetDec(observer), 13.74, 0.05);
}
