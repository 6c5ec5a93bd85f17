#pragma once

#include "engine/runtime/Runtime.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/studio/SkyStandIn.h"

namespace Corvane::Sky {

/// The solar system of the shipped catalogue in a running layer, with the device in UTC and the
/// same clock in each run.
struct SkyInTest {
    /// With a fixed frame time files are loaded by the next frame.
    explicit SkyInTest(std::optional<double> frameTime = {}) : runtime(InUtc(frameTime)) {
        Objects::Instance().FillSolarObjects();
    }

    static Engine::Options InUtc(std::optional<double> frameTime = {}) {
        Engine::Options options;
        options.frameTime = frameTime;
        options.now = Engine::DateTime(2026, 3, 1, 12, 0, 0, 0, Engine::DateTimeKind::Utc);
        options.timeZone = "UTC";
        options.locale = "en_US";
        return options;
    }

    static SolarObject& Body(std::string_view tag) {
        SolarObject* body = Objects::Instance().SolarObjectByTag(tag);
        if (!body)
            throw std::runtime_error("no body has the tag " + std::string(tag));
        return *body;
    }

    Engine::Runtime runtime;
};

}  // namespace Corvane::Sky
