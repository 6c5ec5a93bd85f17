#pragma once

#include "engine/runtime/Runtime.h"
#include "sky/demo/SkyStandIn.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

/// The solar system of the shipped catalogue in a running layer, with the device in UTC.
struct SkyInTest {
    SkyInTest() : runtime(InUtc()) { Objects::Instance().FillSolarObjects(); }

    static Engine::Options InUtc() {
        Engine::Options options;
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
