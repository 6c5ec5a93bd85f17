/*
 * Opens the tutorial as the application does, by a flag that the main screen takes up within some
 * frames, and then turns its slides by each kind of input. The panel remembers which slides were
 * shown, and that decides between the captions "Skip" and "Close". After each input the tests run
 * enough frames for the slide to come to rest before they read its index. The variant for TV is
 * opened by name and leads back to the sky.
 */
#include "app/screens/tutorial/TutorialView.h"

#include <gtest/gtest.h>

#include "app/core/state/States.h"
#include "app/screens/tutorial/TutorialViewTV.h"
#include "engine/runtime/Preferences.h"
#include "foundation/device/LaterServices.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

using namespace Corvane::Kelvara2;

namespace {

// The flag alone opens nothing; the screen sees it in one of the following frames. The panel
// belongs to the panel manager, so the reference holds while the scene lives, and the tests use it
// after the panel has closed too.
TutorialView& OpenTutorial(MainScreenInTest& scene) {
    States::shouldShowTutorial = true;
    scene.Frames(40);
    return *scene.screen->panelManager->GetPanel<TutorialView>(false);
}

}  // namespace

TEST(Tutorial, OpensOnceAndCanBeClosedWhenAllWasSeen) {
    MainScreenInTest scene;
    std::vector<std::string> events;
    // Set before the tutorial opens, so that no event is missed. Other categories are dropped,
    // since the rest of the screen logs through the same hook.
    Corvane::LaterServices::Current().LogEvent = [&](const std::string& category,
                                                     const std::string& action,
                                                     const std::string& label, bool) {
        if (category == "Tutorial")
            events.push_back(action + " " + label);
    };
    TutorialView& tutorial = OpenTutorial(scene);
    EXPECT_FALSE(States::shouldShowTutorial);
    // The default of 1 makes a missing entry fail: the 0 must really have been written.
    EXPECT_EQ(Engine::Preferences::GetInt("ShouldShowTutorial", 1), 0) << "nor in the next run";
    EXPECT_EQ(tutorial.pageIndicator->PageCount(), 8);
    // The number in a tag is not the index plus one. The fifth slide, index 4, has the tag of
    // number 6.
    EXPECT_EQ(tutorial.slideView->slideData[4].titleStringTag, "tutorial_slide_6_title");

    // Jumping from 0 to 7 passes over slides 1 to 6 without showing them, so the last slide alone
    // doesn't earn the caption "Close". The loop below shows the six others.
    tutorial.slideView->SetCurrentSlide(7);
    EXPECT_EQ(tutorial.skipButtonTitle->Text(), "Skip") << "there are slides between";
    for (int slide = 1; slide < 7; ++slide)
        tutorial.slideView->SetCurrentSlide(slide);
    EXPECT_EQ(tutorial.skipButtonTitle->Text(), "Close");
    tutorial.OnBackButtonPressed();
    scene.Frames(40);
    EXPECT_TRUE(scene.OpenPanels().empty());

    // A new opening forgets what was seen and starts with "Skip" again, on the same panel object.
    scene.screen->OpenTutorial();
    scene.Frames(40);
    EXPECT_EQ(tutorial.skipButtonTitle->Text(), "Skip");
    tutorial.slideView->SetCurrentSlide(2);
    tutorial.OnBackButtonPressed();
    // The action is the caption at the time of closing, the label the index of the current slide:
    // the loop ended on 6, and the second visit on 2.
    EXPECT_EQ(events, (std::vector<std::string>{"Close 6", "Skip 2"}));
}

TEST(Tutorial, LeavesTheFlightAtTheStartInView) {
    MainScreenInTest scene;
    scene.Select("Mars");
    States::shouldShowTutorial = true;
    // Forty frames open the panel in the other tests. Here they pass during the flight, so the
    // tutorial must wait and not give up: it opens after the arrival.
    scene.Frames(40);
    EXPECT_TRUE(scene.Camera().Flying());
    EXPECT_TRUE(scene.OpenPanels().empty());
    scene.Arrive();
    scene.Frames(40);
    EXPECT_EQ(scene.OpenPanels(), std::vector<std::string>{"TutorialView"});
}

// People with a mouse click, or turn its wheel; a drag is the last thing they try.
TEST(Tutorial, IsTurnedByClicksTheWheelAndDrags) {
    MainScreenInTest scene;
    const TutorialView& tutorial = OpenTutorial(scene);
    const auto slide = [&] { return tutorial.slideView->CurrentSlide(); };
    scene.Tap("Panels/TutorialView/SafeZone/Slides");
    EXPECT_EQ(slide(), 1);
    // A negative notch goes forward, a positive one back. From slide 1 the steps give 2, 1 and 0,
    // and one more notch back stays at 0.
    for (const auto& [notches, expected] : {std::pair{-1.f, 2}, {1.f, 1}, {1.f, 0}, {1.f, 0}}) {
        tutorial.slideView->OnWheel(notches);
        scene.Frames(40);
        EXPECT_EQ(slide(), expected);
    }
    // No speed is reported here, so the distance decides. From slide 0, 150 pixels to the left
    // reach slide 1, 20 pixels spring back to it, and 150 to the right return to 0.
    for (const auto& [way, expected] : {std::pair{-150.f, 1}, {-20.f, 1}, {150.f, 0}}) {
        tutorial.slideView->OnMove({}, {way, 0});
        tutorial.slideView->OnEnd();
        scene.Frames(60);
        EXPECT_EQ(slide(), expected) << "after a slow drag of " << way << " pixels";
    }
    tutorial.slideView->SetCurrentSlide(7);
    // A tap means the next slide, and behind slide 7 there is none.
    scene.Tap("Panels/TutorialView/SafeZone/Slides");
    EXPECT_EQ(slide(), 7);
}

TEST(Tutorial, IsTurnedByArrowKeysWhileTheSkyRests) {
    using namespace Engine::InputEvents;
    using Engine::Key;
    MainScreenInTest scene;
    const TutorialView& tutorial = OpenTutorial(scene);
    const auto view = scene.Camera().CameraRotation();
    // Left and Right turn one slide and stop at the first one; Up changes nothing.
    for (const auto& [key, expected] : {std::pair{Key::Right, 1},
                                        {Key::Right, 2},
                                        {Key::Up, 2},
                                        {Key::Left, 1},
                                        {Key::Left, 0},
                                        {Key::Left, 0}}) {
        Engine::InputState::Current().Add(KeyPressed{key, {}});
        // The key stays down for ten frames, long enough to turn the camera if the sky took the
        // key as well.
        scene.Frames(10);
        Engine::InputState::Current().Add(KeyReleased{key});
        scene.Frames(40);
        EXPECT_EQ(tutorial.slideView->CurrentSlide(), expected);
    }
    EXPECT_LT(Corvane::MathLib::QuaternionD::Angle(scene.Camera().CameraRotation(), view), 1e-6);
}

TEST(TutorialViewTV, LeadsIntoTheSkyAndBack) {
    MainScreenInTest scene;
    auto& view = *scene.screen->panelManager->GetPanel<TutorialViewTV>(true);
    EXPECT_EQ(view.title->Text(), "Kelvara 2");
    EXPECT_EQ(view.remoteTexts.size(), 3u);
    // The same view is opened twice. The first time its button says "Play", after a visit to the
    // sky "Resume".
    for (const char* button : {"Play", "Resume"}) {
        scene.screen->OpenPanel("TutorialViewTV");
        scene.Frames(40);
        EXPECT_TRUE(view.IsOpened());
        EXPECT_EQ(view.playTitle->Text(), Corvane::LaterServices::Current().Localize(button, ""));
        // Selecting names the sky as the next state, and the frames after it close the panel.
        EXPECT_EQ(view.SelectCurrent(), StateMachine::Panel::Sky);
        scene.Frames(40);
        EXPECT_TRUE(scene.OpenPanels().empty());
    }
}
