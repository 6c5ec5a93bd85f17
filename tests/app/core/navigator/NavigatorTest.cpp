#include "app/core/navigator/Navigator.h"

#include <gtest/gtest.h>

#include "astronomy/time/TimeUtils.h"
#include "engine/runtime/Runtime.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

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
