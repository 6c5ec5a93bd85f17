/*
 * Runs the location manager once with a service that never gets anywhere and once with the
 * desktop's place service on a recording device. Each event that the manager raises is appended to
 * one string, so a single comparison covers which events came and in what order. Requests take
 * effect as the runtime is stepped, so the tests step between asking, answering and comparing.
 */
#include "services/engagement/LocationManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "tests/support/FixedTime.h"
#include "tests/support/RecordingBridge.h"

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
    // Each step now counts as one second, so the loop below passes 65 seconds without waiting for
    // them.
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
    // The manager takes ownership of the service, so the test keeps a reference for giving it a
    // place later; it holds as long as the manager keeps this service.
    SlowService& slow = *service;
    manager.UseService(std::move(service));
    manager.RequestLocation(true);
    for (int second = 0; second < 65; ++second)
        runtime.Step();
    // The time limit must run out once within the 65 steps and the restart must follow, but a
    // second time-out must not come yet.
    EXPECT_EQ(told, "started Can't initialize location: time out started ");
    told.clear();
    slow.SetCurrentLocation(Location{.Latitude = 55.5, .Longitude = -190.01});
    EXPECT_EQ(told, "55° 30'COMMON_NORTH_LETTER 169° 59'COMMON_WEST_LETTER");
}

TEST(LocationManager, AsksTheDesktopForThePlaceOnceForEachRequest) {
    const std::string found =
        "started 55° 30'COMMON_NORTH_LETTER 83° 00'COMMON_EAST_LETTER stopped ";
    const std::string refused = "started stopped User not allowed location service ";
    // Both requests of a case share one manager, so the second shows what was remembered. After a
    // refusal a person's request searches again, which makes 2 searches, but the program's own is
    // dropped without an event, which leaves 1.
    const struct {
        const char* what;
        bool isAvailable;
        bool isAllowed;
        bool secondByUser;  // who asks for the second time
        std::string first, second;
        int searches;
    } cases[] = {
        {"no service", false, true, true, "", "", 0},
        {"found", true, true, false, found, "started stopped ", 2},  // The place is the same.
        {"refused, and asked again by a person", true, false, true, refused, refused, 2},
        {"refused, and asked again by the program", true, false, false, refused, "", 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Engine::Runtime runtime(FixedTime(400, 200));
        Engine::RecordingBridge device;
        device.places.available.atOnce = c.isAvailable;
        LocationManager& manager = *LocationManager::Instance();
        std::string told;
        // The handlers write to `told`, which is declared earlier and so outlives the
        // subscriptions.
        const Engine::Subscription subscriptions[] = {
            manager.OnStarted.Add([&] { told += "started "; }),
            manager.OnStopped.Add([&] { told += "stopped "; }),
            manager.OnError.Add([&](const std::string& error) { told += error + " "; }),
            manager.OnLocationUpdated.Add(
                [&](const Location& place) { told += place.ToString() + " "; })};
        const auto request = [&](bool byUser) {
            told.clear();
            manager.RequestLocation(byUser);
            for (int frame = 0; frame < 3; ++frame)
                runtime.Step();
            // The answer comes from another thread, and `join` makes sure that it has been raised
            // before the next step, which has to bring it to the handlers.
            std::thread([&] {
                if (c.isAllowed)
                    device.places.Found.Raise({55.5, 83, 0});
                else
                    device.places.Denied.Raise();
            }).join();
            runtime.Step();
            EXPECT_FALSE(manager.IsAsking());
            return told;
        };
        EXPECT_EQ(request(true), c.first);
        EXPECT_EQ(request(c.secondByUser), c.second);
        // Taken once after both requests, so the counts cover the pair; each start needs its stop,
        // after a refusal as well.
        const auto calls = device.TakeCalls();
        EXPECT_EQ(std::ranges::count(calls, "Places.Start()"), c.searches);
        EXPECT_EQ(std::ranges::count(calls, "Places.Stop()"), c.searches);
    }
}
