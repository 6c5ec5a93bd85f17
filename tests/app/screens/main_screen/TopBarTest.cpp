/*
 * Gives the top bar of a narrow phone a long title and then a short one, to see the previous
 * object's name give way and come back.
 */
#include "app/screens/main_screen/TopBar.h"

#include <gtest/gtest.h>

#include "tests/app/screens/main_screen/MainScreenInTest.h"

using namespace Corvane::Kelvara2;

TEST(TopBar, OnAPhoneTheTitleComesBeforeTheNameOfThePreviousObject) {
    Engine::Options options = SceneInTest::Options();
    options.size = {360, 780};
    MainScreenInTest scene(options);
    scene.Select("Mars");
    scene.Arrive();
    auto& bar = dynamic_cast<TopBar&>(scene.At("TopBar"));
    EXPECT_EQ(bar.Previous->Text(), "Sun");
    EXPECT_EQ(bar.Previous->alpha, 1);
    // The width beside the visible name; a hidden name has to give the title over 20 more.
    const float room = bar.Title->Size(true).x;

    bar.SetTitle("Mars - Missions to it");
    scene.Frames(2);
    EXPECT_EQ(bar.Previous->alpha, 0);
    EXPECT_GT(bar.Title->Size(true).x, room + 20);
    EXPECT_TRUE(scene.IsShown("TopBar/Row/BackButton"));

    bar.SetTitle("Mars");
    scene.Frames(2);
    EXPECT_EQ(bar.Previous->alpha, 1);
}
