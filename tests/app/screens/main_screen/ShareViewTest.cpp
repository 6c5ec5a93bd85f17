/*
 * Opens the share bar on a phone with unsafe edges, switches from the panorama to the plain
 * picture, and closes the bar once by its button and once by the back key, counting on the way
 * what was shared and whether the program was asked to quit.
 */
#include "app/screens/main_screen/ShareView.h"

#include <gtest/gtest.h>

#include "foundation/device/ApplicationExtensions.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "ui/toolkit/controls/HardwareInputManager.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;

TEST(ShareBar, OffersAPanoramaFirstAndThenWhatWasChosen) {
    Engine::Options options = SceneInTest::Options();
    options.size = {360, 780};
    options.safeArea = Engine::DeviceProfile::Border{0, 33, 0, 20};
    MainScreenInTest scene(options);
    scene.Tap("TopBar/Row/PanoramaButton");
    auto& view = dynamic_cast<ShareView&>(scene.At("ShareView"));
    std::vector<bool> shared;
    const auto subscription = view.OnShareClick.Add([&] { shared.push_back(view.Is360On()); });
    EXPECT_TRUE(view.Is360On());
    EXPECT_EQ(view.BorderMin.y, 0);
    EXPECT_GT(view.DesignSize.y, 56) << "it keeps clear of the lower edge";
    EXPECT_NEAR(view.VisibleSize(), view.DesignSize.y, 0.01);

    // A tap given as a drag of no length. The offset is half of 360 by 780, since positions count
    // from the middle.
    scene.Drag(scene.At("ShareView/SafeZone/Switch").position + Engine::Vector2(180, 390), {}, 1);
    scene.Frames(1);
    EXPECT_FALSE(view.Is360On());
    EXPECT_TRUE(scene.IsShown("ShareView/SafeZone/Share"));
    EXPECT_FALSE(scene.IsShown("ShareView/SafeZone/Share360"));
    scene.Tap("ShareView/SafeZone/Cancel");
    EXPECT_FALSE(scene.IsShown("ShareView"));
    // Neither the switch nor Cancel may count as sharing.
    EXPECT_TRUE(shared.empty());

    scene.Tap("TopBar/Row/PanoramaButton");
    int quits = 0;
    // Counts the questions and answers false each time, since the count is at least 1 when
    // compared.
    ApplicationExtensions::AddCanQuitCheck([&] { return ++quits == 0; });
    Interface::HardwareInputManager::BackPressed().Raise();
    scene.Frames(60);
    EXPECT_FALSE(scene.IsShown("ShareView"));
    EXPECT_EQ(quits, 0) << "the back key closes the bar, not the program";
}
