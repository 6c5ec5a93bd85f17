#include "app/core/scene/OrreryView.h"

#include <gtest/gtest.h>

#include "app/core/scene/IMainScreen.h"
#include "app/core/state/States.h"
#include "sky/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;

namespace {

float SizeOf(std::string_view tag) {
    SceneInTest::Viewer().InvalidateCaches();
    return SceneInTest::Viewer().PixelSize(SceneInTest::Body(tag));
}

}  // namespace

TEST(OrreryView, ABodyKeepsItsSizeOnTheScreenHoweverQuicklyTheViewChanges) {
    SceneInTest scene;
    scene.Open();
    scene.Select("Saturn");
    scene.Arrive();
    const float size = SizeOf("Saturn");
    for (const bool immediately : {true, false}) {
        for (const bool on : {true, false}) {
            IMainScreen::Current()->SetOrreryMode(on, immediately);
            scene.Frames(immediately ? 1 : 60);
            EXPECT_NEAR(SizeOf("Saturn") / size, 1, 0.02) << immediately << on;
        }
    }
}

// There it would have no size, and the camera would never come away from it.
TEST(OrreryView, GivesWayToASpacecraft) {
    SceneInTest scene;
    scene.Open();
    constexpr int VoyagerTwo = 197707601;
    Sky::MissionSolarObject* voyager = Sky::Objects::Instance().FindMissionById(VoyagerTwo);
    ASSERT_TRUE(voyager);
    const auto showOrrery = [](bool on) { IMainScreen::Current()->SetOrreryMode(on, false); };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"shown",
         [&] {
             scene.Arrive();
             showOrrery(true);
             scene.Frames(60);
         }},
        {"on its way out",
         [&] {
             scene.Arrive();
             showOrrery(true);
             scene.Frames(60);
             showOrrery(false);
             scene.Frames(3);
         }},
        {"waiting for the end of a flight", [&] { showOrrery(true); }}};
    for (const auto& [what, prepare] : cases) {
        scene.Select("Jupiter");
        scene.Frames(10);
        prepare();
        scene.Selection().SetSelectedObject(voyager);
        scene.Arrive();
        scene.Frames(60);
        EXPECT_FALSE(States::isOrreryMode) << what;
        EXPECT_GT(scene.Viewer().PixelSize(*voyager), 100) << what;
    }
}
