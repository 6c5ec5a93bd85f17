#include "engine/bridge/desktop/DesktopPlaces.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/runtime/Application.h"
#include "tests/engine/bridge/desktop/PrivateBus.h"
#include "tests/engine/bridge/desktop/TestServices.h"
#include "tests/support/Environment.h"
#include "tests/support/StepUntil.h"

namespace Engine::Desktop {
namespace {

TEST(DesktopPlacesTest, AsksGeoClueOnTheSystemsBusOrElseTheSessions) {
    constexpr const char* SessionBus = "DBUS_SESSION_BUS_ADDRESS";
    constexpr const char* SystemBus = "DBUS_SYSTEM_BUS_ADDRESS";
    const PrivateBus system(SystemBus);
    const PrivateBus session;
    const auto sessionBus = std::make_shared<DesktopBus>(DesktopBus::Which::Session);
    const struct {
        const char* home;  // the bus with GeoClue
        bool isAllowed;
        std::string told;
    } cases[] = {
        {nullptr, true, "not available"},
        {SystemBus, true, "51.4779 -0.0015 0"},
        {SessionBus, true, "51.4779 -0.0015 0"},
        {SystemBus, false, "denied"},
    };
    for (const auto& [home, isAllowed, told] : cases) {
        SCOPED_TRACE(fmt::format("{}: {}", home ? home : "nowhere", told));
        std::unique_ptr<TestServices> desktop;
        if (home) {
            const Environment there(SessionBus, std::getenv(home));
            desktop = std::make_unique<TestServices>();
        }
        if (!isAllowed) {
            desktop->Do("deny");
            ASSERT_TRUE(desktop->Prints("The place is denied"));
        }

        std::mutex mutex;
        std::string last;
        const auto tell = [&](const std::string& answer) {
            const std::scoped_lock lock(mutex);
            last = answer;
        };
        const auto hears = [&](const std::string& answer) {
            return StepUntil([&] {
                const std::scoped_lock lock(mutex);
                return last == answer;
            });
        };
        const auto places = std::make_shared<DesktopPlaces>(sessionBus);
        const Subscription answers[] = {
            places->Found.Add([&](const Android::Places::Place& place) {
                tell(fmt::format("{} {} {}", place.latitude, place.longitude, place.altitude));
            }),
            places->Denied.Add([&] { tell("denied"); }), places->Failed.Add(tell)};
        places->CheckAvailable(
            [&](bool available) { tell(available ? "available" : "not available"); });
        if (!home) {
            EXPECT_TRUE(hears(told));
            continue;
        }
        ASSERT_TRUE(hears("available"));
        places->Start();
        EXPECT_TRUE(hears(told));
        places->Stop();
        EXPECT_TRUE(desktop->Prints("DeleteClient"));
        std::vector<std::string> lines = desktop->Lines("");
        lines.erase(lines.begin(), std::ranges::find(lines, "CreateClient"));
        EXPECT_THAT(lines,
                    testing::ElementsAre("CreateClient", "DesktopId = " + Application::BundleId(),
                                         "RequestedAccuracyLevel = 4", "Start of the place service",
                                         "DeleteClient"));
    }
}

TEST(DesktopPlacesTest, SaysSoWhenTheBusHasGoneAway) {
    const PrivateBus system("DBUS_SYSTEM_BUS_ADDRESS");
    PrivateBus session;
    const auto bus = std::make_shared<DesktopBus>(DesktopBus::Which::Session);
    const auto places = std::make_shared<DesktopPlaces>(bus);
    std::atomic<bool> isAvailable = false;
    {
        const TestServices desktop;
        places->CheckAvailable([&](bool available) { isAvailable = available; });
        ASSERT_TRUE(StepUntil([&] { return isAvailable.load(); }));
    }
    session.End();
    ASSERT_TRUE(StepUntil([&] { return !bus->Connected(); }));
    std::string failure;
    const auto failed = places->Failed.Add([&](const std::string& message) { failure = message; });
    places->Start();
    EXPECT_EQ(failure, "GeoClue can't be asked");
}

}  // namespace
}  // namespace Engine::Desktop
