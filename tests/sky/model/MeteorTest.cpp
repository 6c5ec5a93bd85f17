#include "sky/model/Meteor.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"

using Corvane::Sky::Meteor;

TEST(Meteor, FallsOnTheSameDaysInAllTimeZones) {
    for (const char* zone : {"America/Los_Angeles", "UTC", "Asia/Tokyo"}) {
        Engine::Options options;
        options.timeZone = zone;
        options.locale = "en_US";
        const Engine::Runtime runtime(options);
        Meteor shower;
        shower.startDay = 5;
        shower.finishDay = 31;
        EXPECT_EQ(shower.Comment(), "6 January - 1 February") << zone;
    }
}
