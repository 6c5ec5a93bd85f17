/*
 * Runs DeviceFPSQuality at made-up frame rates and checks the quality it settles on.
 */
#include "app/core/quality/DeviceFPSQuality.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"

using namespace Corvane;

TEST(DeviceFPSQuality, SettlesWhereTheDeviceCanFollow) {
    struct Case {
        double framesPerSecond;
        int target;
        int frames;
        int quality;
    };
    // At full speed the quality is still 6 after 15 frames and reaches 10 by 100. Half the target
    // rate holds 6, and a sixth of it falls to 0. Running faster than a target of 10 earns no
    // rise.
    const Case cases[] = {
        {60, 60, 15, 6}, {60, 60, 100, 10}, {30, 60, 100, 6}, {10, 60, 200, 0}, {60, 10, 100, 6},
    };
    for (const auto& [framesPerSecond, target, frames, quality] : cases) {
        Engine::Options options;
        // The frame time is fixed, so 100 frames at 60 per second count as about 1.7 seconds on
        // any machine.
        options.frameTime = 1 / framesPerSecond;
        Engine::Runtime runtime(options);
        Engine::Time::SetTargetFrameRate(target);
        Engine::Node::Create("Quality")->Add<Kelvara2::DeviceFPSQuality>();
        for (int i = 0; i < frames; ++i)
            runtime.Step();
        EXPECT_EQ(Device::DynamicQuality(), quality)
            << framesPerSecond << " of " << target << " after " << frames;
    }
}
