#pragma once

#include "engine/core/Log.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/sky/model/SkyInTest.h"

namespace Corvane::Sky {

/// The shipped spacecraft, with the seasonal one.
struct FlightsInTest {
    FlightsInTest() : runtime(AtChristmas()) {
        Objects::Instance().FillSolarObjects();
        Objects::Instance().FillMissionsFromProvider(MissionDataProvider::Instance());
    }

    static Engine::Options AtChristmas() {
        Engine::Options options = SkyInTest::InUtc();
        options.now = Engine::DateTime(2026, 12, 20, 12, 0, 0, 0, Engine::DateTimeKind::Utc);
        return options;
    }

    static MissionSolarObject& Flight(std::string_view name) {
        MissionSolarObject* flight = Objects::Instance().MissionByName(name);
        if (!flight)
            throw std::runtime_error("no flight has the name " + std::string(name));
        return *flight;
    }

    Engine::Runtime runtime;
};

}  // namespace Corvane::Sky
