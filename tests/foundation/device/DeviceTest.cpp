/*
 * Checks how the scale, safe zones, quality and description follow from a device profile that the
 * tests write themselves. A fixture resets the engine's global state and then sets width, height
 * and dpi, because answers are kept between calls and would otherwise leak from one case into the
 * next. The tests at the end work with a running engine instead: they change the screen size, step
 * a frame and look at what Orientation has made of it.
 */
#include "foundation/device/Device.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Orientation.h"
#include "foundation/device/SafeZones.h"
#include "tests/support/RecordingBridge.h"

using namespace Corvane;
using Engine::DeviceProfile;

class DeviceTest : public testing::Test {
protected:
    // Runs after a failed test as well. The tests write to global state, and some of them begin
    // without UseScreen and count on finding it reset.
    ~DeviceTest() override { Engine::Application::RunResetActions(); }

    // Resets first and fetches the profile afterwards, so the three numbers are written on top of
    // fresh state. The reset also drops the kept pixel scale; without it the later rows of a table
    // would get the scale of the first screen.
    static void UseScreen(int width, int height, float dpi) {
        Engine::Application::RunResetActions();
        DeviceProfile& profile = DeviceProfile::Current();
        profile.width = width;
        profile.height = height;
        profile.dpi = dpi;
    }
};

TEST_F(DeviceTest, ChoosesScaleAndLayoutByTheScreen) {
    struct Case {
        int width;
        int height;
        float dpi;
        float small;
        float roundedSmall;
        float big;
        float roundedBig;
        bool isTablet;
    };
    // PixelScale rounds to halves below 2 and to whole numbers above: 1.6293 gives 1.5, but 2.6243
    // gives 3 and not 2.5. The first two rows are one screen turned round and must agree. With a
    // dpi of 0 the scales are 1 and 1.5, and the device is no tablet.
    const Case cases[] = {
        {1080, 2340, 400, 2.6243f, 3, 2.7616f, 3, false},
        {2340, 1080, 400, 2.6243f, 3, 2.7616f, 3, false},
        {2048, 1536, 264, 2.0000f, 2, 2.6634f, 3, true},
        {1280, 720, 96, 0.7798f, 1, 1.1334f, 1, true},
        {1920, 1080, 96, 0.8970f, 1, 1.5011f, 1.5f, true},
        {2560, 1440, 96, 1.0142f, 1, 1.8688f, 2, true},
        {3840, 2160, 163, 1.6293f, 1.5f, 2.8820f, 3, true},
        {1280, 720, 0, 1, 1, 1.5f, 1.5f, false},
    };
    for (const Case& c : cases) {
        UseScreen(c.width, c.height, c.dpi);
        // The dpi belongs in the name because the width 1280 occurs twice.
        const std::string name = std::to_string(c.width) + " at " + std::to_string(c.dpi);
        EXPECT_NEAR(Utils::NotRoundedPixelScale(Utils::SmallScale), c.small, 5e-5) << name;
        EXPECT_NEAR(Utils::NotRoundedPixelScale(Utils::BigScale), c.big, 5e-5) << name;
        // Rounded scales are halves or whole numbers, which a float holds exactly, so these two
        // compare without a tolerance.
        EXPECT_EQ(Utils::PixelScale(Utils::SmallScale), c.roundedSmall) << name;
        EXPECT_EQ(Utils::PixelScale(), c.roundedBig) << name;
        EXPECT_EQ(Device::IsTablet(), c.isTablet) << name;
    }
}

TEST_F(DeviceTest, KeepsTheScaleWhenTheWindowIsResized) {
    UseScreen(1280, 720, 96);
    EXPECT_EQ(Utils::PixelScale(), 1);
    // A new size alone leaves the kept scale at 1; ResetPixelScale makes the next call work it out
    // from 3840x2160.
    Engine::Screen::SetSize(3840, 2160);
    EXPECT_EQ(Utils::PixelScale(), 1);
    Utils::ResetPixelScale();
    EXPECT_GT(Utils::PixelScale(), 1);
}

TEST_F(DeviceTest, ScalesWhatTheScreenTakesAway) {
    struct Case {
        int width;
        int height;
        DeviceProfile::Border border;  // left, top, right, bottom
        Insets expected;               // left, right, top, bottom
    };
    // In portrait the top shrinks by 36/44 and the bottom by 28/34: 132 gives 108 and 102 gives
    // 84, while the left 20 is dropped. In landscape the side takes the 36/44, so 132 gives 108,
    // the top 50 is dropped and the bottom 63 passes unchanged. The float divisors matter, as 36 /
    // 44 in integers is 0.
    const Case cases[] = {
        {1080, 2340, {0, 100, 0, 60}, {0, 0, 36 / 44.0f * 100, 28 / 34.0f * 60}},
        {1080, 2340, {}, {}},
        {1080, 2340, {20, 132, 0, 102}, {0, 0, 108, 84}},
        {2340, 1080, {132, 50, 0, 63}, {108, 0, 0, 63}},
    };
    for (const Case& c : cases) {
        UseScreen(c.width, c.height, 400);
        DeviceProfile::Current().unsafeBorder = c.border;
        for (int i = 0; i < 2; ++i) {  // The second answer comes out of the cache.
            const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
            EXPECT_FLOAT_EQ(insets.left, c.expected.left);
            EXPECT_FLOAT_EQ(insets.right, c.expected.right);
            EXPECT_FLOAT_EQ(insets.top, c.expected.top);
            EXPECT_FLOAT_EQ(insets.bottom, c.expected.bottom);
        }
        // No reset comes before the next question, so the cache has to notice by itself that the
        // border differs from the one it answered for.
        DeviceProfile::Current().unsafeBorder = {};
        EXPECT_EQ(SafeZones::GetInterfaceSafeZoneInsets(), Insets());
    }
}

TEST_F(DeviceTest, TellsWhenTheQualityChanges) {
    int changes = 0;
    const auto subscription = Device::OnQualityChanged().Add([&] { ++changes; });
    // The first question already counts as a change, to 100; the second finds the same value and
    // tells nobody.
    EXPECT_EQ(Device::Quality(), 100);
    EXPECT_EQ(Device::Quality(), 100);
    EXPECT_EQ(changes, 1);
    Device::SetDynamicQuality(6);
    Device::SetDynamicQuality(6);
    EXPECT_EQ(Device::Quality(), 6);
    EXPECT_EQ(changes, 2);
    // A quality in the profile wins over the dynamic 6.
    DeviceProfile::Current().quality = 3;
    EXPECT_EQ(Device::Quality(), 3);
    DeviceProfile::Current().quality.reset();
    Device::SetDynamicQuality(Device::QualityNotSet);
    EXPECT_EQ(Device::Quality(), 100);
    // The answer has gone from 6 to 3 and on to 100 since the last count, yet just one more change
    // was told.
    EXPECT_EQ(changes, 3);
}

TEST_F(DeviceTest, DescribesItselfInLines) {
    UseScreen(1080, 2340, 400);
    DeviceProfile::Current().model = "Phone 7";
    const auto lines = [] {
        const std::string text = Device::GetDeviceDescription();
        return std::count(text.begin(), text.end(), '\n');
    };
    // Neither language function is set yet, so their two lines are left out; setting both takes
    // the count from 21 to 23.
    EXPECT_EQ(lines(), 21);
    LaterServices::Current().ActiveLanguage = [] { return "de"; };
    LaterServices::Current().SystemLanguage = [] { return "en"; };
    EXPECT_EQ(lines(), 23);
    Device::GetDeviceAdditionalDescription() = [] { return "more"; };
    const std::string text = Device::GetDeviceDescription();
    // The additional text comes last, straight after the line break of the system language.
    for (const char* part :
         {"Model: Phone 7\nResolution: 1080x2340\n", "DeviceDPI: 400\nVersion : ",
          "Is Tablet: No\nSplit Mode: No\nActive Language: de\n", "System Language: en\nmore"})
        EXPECT_NE(text.find(part), text.npos) << part << " in\n" << text;
    EXPECT_TRUE(Device::IsAtLeast("Phone 6"));
    EXPECT_FALSE(Device::IsAtLeast("Phone 8"));
}

TEST_F(DeviceTest, AsksTheDeviceForItsClockEachTime) {
    Engine::RecordingBridge device;
    EXPECT_FALSE(Device::Is12HourFormat());
    // The same bridge is altered between the questions, so an answer kept from the first one would
    // fail here.
    device.systemInfo.is24HourFormat = false;
    EXPECT_TRUE(Device::Is12HourFormat());
    device.systemInfo.sdkInt = std::nullopt;
    EXPECT_FALSE(Device::GetAndroidSDKInt());
}

TEST(OrientationTest, GivesTheInterfaceTheScaleOfANewSize) {
    Engine::Runtime runtime;
    // Called for its effect: the instance has to exist before the steps, since it makes the scale
    // follow the size. The resize test above has none and keeps its old scale.
    Orientation::Instance();
    const std::pair<std::pair<int, int>, float> cases[] = {
        {{1920, 1080}, 1.5f}, {{1280, 720}, 1}, {{3840, 2160}, 3}};
    runtime.Step();
    for (const auto& [size, scale] : cases) {
        Engine::Screen::SetSize(size.first, size.second);
        runtime.Step();
        EXPECT_EQ(Utils::PixelScale(), scale) << size.first;
    }
}

TEST(OrientationTest, TellsOfEachNewSizeOnce) {
    Engine::Runtime runtime;
    int changes = 0;
    const auto subscription = Orientation::Instance()->OrientationChanged.Add([&] { ++changes; });
    // The first step takes the starting size as known and tells nothing.
    runtime.Step();
    EXPECT_EQ(changes, 0);
    Engine::Screen::SetSize(Engine::Screen::Width() + 1, Engine::Screen::Height());
    runtime.Step();
    // A second step at the same size must not repeat the event.
    runtime.Step();
    EXPECT_EQ(changes, 1);
}
