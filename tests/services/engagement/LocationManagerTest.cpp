#include "services/engagement/LocationManager.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "tests/support/FixedTime.h"

using Corvane::Location;
using namespace Corvane::LocationService;

namespace {

/// Allowed at once, and says nothing until the test gives it a place.
struct SlowService : EmptyLocationService {
    bool IsLocationServiceAllowed() const override { return true; }
    bool Update() override { return false; }
};

}  // namespace

TEST(LocationManager, WaitsForAServiceThatMakesNoProgressAndStartsItAgain) {
    Engine::Options options = FixedTime(400, 200);
    options.frameTime = 1;
    Engine::Runtime runtime(options);
    LocationManager& manager = *LocationManager::Instance();
    std::string told;
    const auto started = manager.OnStarted.Add([&] { told += "started "; });
    const auto failed = manager.OnError.Add([&](const std::string& error) { told += error + " "; });
    const auto found =
        manager.OnLocationUpdated.Add([&](const Location& place) { told += place.ToString(); });
    manager.RequestLocation(true);
    runtime.Step();
    EXPECT_EQ(told, "") << "without a service";

    auto service = std::make_unique<SlowService>();
    SlowService& slow = *service;
    manager.UseService(std::move(service));
    manager.RequestLocation(true);
    for (int second = 0; second < 65; ++second)
        runtime.Step();
    EXPECT_EQ(told, "started Can't initialize location: time out started ");
    told.clear();
    slow.SetCurrentLocation(Location{.Latitude = 55.5, .Longitude = -190.01});
    EXPECT_EQ(told, "55° 30'COMMON_NORTH_LETTER 169° 59'COMMON_WEST_LETTER");
}
