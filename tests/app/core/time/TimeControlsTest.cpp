/*
 * Builds the time controls from their templates on a screen of fixed size and works them as a
 * finger, a wheel or a click would. The speed control is checked by the place of its knob, from 0
 * at the bottom to 1 at the top, and the date picker by the time its drums show. Since controls
 * and drums move over several frames, the tests let frames pass before they read a value that has
 * to settle. The last test compares all three controls with a stored picture.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/time/DrumTimePicker.h"
#include "app/core/time/SpeedControl.h"
#include "app/core/time/TextClock.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/scene/Layers.h"
#include "foundation/device/LaterServices.h"
#include "tests/support/PictureTest.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/UIUtils.h"

using namespace Engine;
using namespace Corvane::Interface;

namespace Corvane::Kelvara2 {
namespace {

/// A screen of 360 × 460 pixels, one of which is a point.
class TimeControlsTest : public PictureTest {
protected:
    TimeControlsTest() : PictureTest(360, 460) {
        Camera& camera = AddCamera({0.02f, 0.03f, 0.07f});
        camera.SetOrthographic(true);
        // Half the height of 460, which makes a unit of the scene one pixel.
        camera.SetOrthographicSize(230);
        camera.SetNear(-1000);
        camera.SetCullingMask(Layers::Mask("World") | Layers::Mask("Interface"));
        screen_ = Node::Create("Interface")->Add<Control>();
        screen_->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        screen_->forcedScale = 1;
    }

    // Puts a copy of the named template on the screen and returns its control. The template's root
    // node must carry a T, as the result is dereferenced at once. Styles and scale are set before
    // the two frames, so that the layout the tests measure already includes them.
    template <class T>
    T& Add(const char* name) {
        const auto original =
            Resources::Load<Template>(std::string("Templates/Interface/TimeMachine/") + name);
        Node* node = Instantiate(original, screen_->GetNode());
        UIUtils::ApplyStyles(node);
        T& control = *node->Get<T>();
        control.SetForcedScaleRecursive(1);
        Frames(2);
        return control;
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            RunFrames();
            screen_->Layout(nullptr);
        }
    }
    // Turns a drum by so many pixels, in ten moves with a frame after each, and then gives it 100
    // frames to come to rest, so callers may read the time right away. A positive way leads to
    // later values.
    void Drag(TextDrum& drum, float way) {
        drum.OnBegin({});
        MouseManager::SetFocus(&drum);
        for (int i = 0; i < 10; ++i) {
            drum.OnMove({}, {0, way / 10});
            Frames(1);
        }
        drum.OnEnd();
        Frames(100);
    }

    Ref<Control> screen_;
};

TEST_F(TimeControlsTest, TheSpeedControlHasItsZonesWhereTheButtonsAre) {
    auto& speed = Add<SpeedControl>("SpeedControl");
    EXPECT_FLOAT_EQ(speed.PositiveSize(), 0.4f);
    EXPECT_FLOAT_EQ(speed.NegativeSize(), 0.2f);
    // The zones add up to the whole length: lower button to 0.1, backwards to 0.3, pause to 0.5,
    // forwards to 0.9, upper button to 1. So 0.7 means (0.7 - 0.5) / 0.4 = 0.5, and 0.2 means (0.2
    // - 0.3) / 0.2 = -0.5.
    EXPECT_NEAR(speed.ButtonRadius(), 0.1f, 1e-6);
    // Place and what it means; both ways but in the zones of the buttons.
    const std::pair<double, double> cases[] = {{1, 1},      {0.95, 1},  {0.7, 0.5},
                                               {0.5, 0},    {0.4, 0},   {0.31, 0},
                                               {0.2, -0.5}, {0.05, -1}, {0, -1}};
    for (const auto& [place, progress] : cases)
        EXPECT_NEAR(speed.progressByPosition(place), progress, 1e-5) << "place: " << place;
    // 0.0001 is ten times the tolerance: it would be noticed if so slow a speed fell into the
    // pause.
    for (const double progress : {-1.0, -0.5, 0.0, 0.0001, 0.5, 1.0}) {
        speed.SetProgressWithSign(progress);
        EXPECT_NEAR(speed.ProgressWithSign(), progress, 1e-5);
    }
}

TEST_F(TimeControlsTest, ButtonsMoveTheKnobAStepOrToTheOptimalSpeed) {
    auto& speed = Add<SpeedControl>("SpeedControl");
    // The forward zone starts at 0.5 and is 0.4 long: 0.5 + 0.25 * 0.4 = 0.6.
    speed.GetOptimalProgress = [] { return 0.25f; };  // at 0.6
    struct Case {
        double from;
        Button& button;
        double to;
    };
    // From 0.35 the step ends at the pause, 0.4, while 0.395 already counts as the pause and goes
    // on to 0.5. At either end of the way the button there leads to the optimal speed. The pause
    // button stops a running clock and sends a stopped one to the optimal speed.
    const Case cases[] = {{0.395, *speed.upperButton, 0.5}, {0.35, *speed.upperButton, 0.4},
                          {0.7, *speed.lowerButton, 0.6},   {0.05, *speed.lowerButton, 0.6},
                          {0.7, *speed.pauseButton, 0.4},   {0.4, *speed.pauseButton, 0.6},
                          {1, *speed.upperButton, 0.6}};
    for (const Case& c : cases) {
        speed.Progress = c.from;
        Frames(30);
        speed.OnButtonClick(c.button);
        EXPECT_NEAR(speed.Progress, c.to, 1e-5) << c.button.GetNode()->Name() << " from " << c.from;
    }
}

TEST_F(TimeControlsTest, TheKnobSnapsWhenItIsLetGoOverAButton) {
    auto& speed = Add<SpeedControl>("SpeedControl");
    const auto at = [&](double place) {
        // The control is 200 pixels long around the middle of the screen: place 0.97 is at 230 +
        // 0.47 * 200 = 324.
        return Vector2{180, 230 + static_cast<float>(place - 0.5) * 200};
    };
    // 0.97 and 0.02 lie on the outer buttons and go to the ends, 0.45 lies in the pause and goes
    // to its middle; 0.7 is free and stays.
    const std::pair<double, double> cases[] = {{0.97, 1}, {0.7, 0.7}, {0.45, 0.4}, {0.02, 0}};
    for (const auto& [place, rest] : cases) {
        speed.Progress = 0.6;
        Frames(1);
        speed.OnBegin(at(0.6));
        speed.OnMove(at(place), {});
        speed.OnEnd();
        Frames(20);
        EXPECT_NEAR(speed.Progress, rest, 0.005) << "let go at " << place;
        EXPECT_FALSE(speed.GetNode()->Find("pressed")->ActiveSelf()) << "no finger is on it";
    }
    speed.Progress = 0.6;
    Frames(1);
    // The finger goes down in the upper button's zone, which starts at 0.9, so the move that
    // follows isn't a drag.
    speed.OnBegin(at(0.99));
    speed.OnMove(at(0.8), {});
    EXPECT_EQ(speed.Progress, 0.6) << "a finger on a button drags nothing";
}

TEST_F(TimeControlsTest, AStepOutOfThePauseStaysWhereverTheControlIs) {
    auto& speed = Add<SpeedControl>("SpeedControl");
    const std::pair<Button*, double> cases[] = {{speed.upperButton.Get(), 0.5},
                                                {speed.lowerButton.Get(), 0.3}};
    const Vector2 middle{180, 230};
    // Fixed to the lower side, the control moves with BorderMin.y, and the uneven steps of the
    // loop bring it to places that round differently.
    speed.Anchor[1] = anchor::MIN_SIDE;
    // The step ends at the edge of the pause's zone, on which side depends on rounding.
    for (float border = 0; border < 40; border += 0.73f) {
        speed.BorderMin.y = border;
        for (const auto& [button, place] : cases) {
            speed.Stop();
            Frames(15);
            speed.OnBegin(middle + button->position);
            speed.OnButtonClick(*button);
            // Letting go comes after the click and must not undo it: 0.5 and 0.3 are the edges of
            // the pause's zone, from which a knob could snap back to 0.4.
            speed.OnEnd();
            Frames(5);
            EXPECT_NEAR(speed.Progress, place, 1e-5) << button->GetNode()->Name() << ", " << border;
        }
    }
}

TEST_F(TimeControlsTest, DrumsComeToRestAndKeepTheDateReal) {
    auto& picker = Add<DrumTimePicker>("DrumTimePicker");
    picker.SetTime({2024, 1, 31, 10, 0});
    Frames(1);
    // The height of one entry: a drag by this much turns a drum by one.
    constexpr float Row = 32;
    // The 31st doesn't exist in February, so the day falls to the 29th in 2024 and, a year on, to
    // the 28th.
    Drag(*picker.Month, Row);
    EXPECT_EQ(picker.Time(), TimeStruct(2024, 2, 29, 10, 0));
    Drag(*picker.Year, Row);
    EXPECT_EQ(picker.Time().Day, 28);
    // From the 28th one row leads to the 29th, which February 2025 lacks. The drum goes on to the
    // 1st, and the month stays.
    Drag(*picker.Day, Row);
    EXPECT_EQ(picker.Time(), TimeStruct(2025, 2, 1, 10, 0)) << "the 29th is left forwards";
    Drag(*picker.Year, Row * 0.4f);
    EXPECT_EQ(picker.Time().Year, 2025) << "back to the nearest row";

    picker.SetTime({6000, 12, 31, 23, 59});
    // The years end at 6000: five more rows of pull change nothing.
    Drag(*picker.Year, 5 * Row);
    EXPECT_EQ(picker.Time().Year, 6000);
}

TEST_F(TimeControlsTest, MorningAndAfternoonFollowTheHour) {
    auto& picker = Add<DrumTimePicker>("DrumTimePicker");
    picker.AmPm = true;
    picker.SetTime({2024, 4, 8, 11, 0});
    Frames(2);
    // 11 becomes 12, which turns the other drum to its second entry. Turning that one back takes
    // 12 hours off and leaves 0.
    Drag(*picker.Hour, 32);
    EXPECT_EQ(picker.Am->CurrentIndex(), 1);
    Drag(*picker.Am, -32);
    EXPECT_EQ(picker.Time().Hour, 0);
    // A negative turn of the wheel leads on: two hours here, and below from morning to afternoon,
    // 2 + 12 = 14.
    picker.Hour->OnWheel(-2);
    Frames(100);
    EXPECT_EQ(picker.Time().Hour, 2);
    picker.Am->OnWheel(-1);
    Frames(100);
    EXPECT_EQ(picker.Time().Hour, 14);
}

TEST_F(TimeControlsTest, LookAsTheyShould) {
    // Keys other than "BC" stand for themselves, so the picture doesn't hang on a translation. It
    // is set before the controls are made.
    LaterServices::Current().Localize = [](const std::string& key, const std::string&) {
        return key == "BC" ? " BC" : key;
    };
    auto& speed = Add<SpeedControl>("SpeedControl");
    speed.Anchor = {anchor::MAX_SIDE, anchor::MIN_SIDE};
    speed.BorderMin.y = 40;
    speed.Progress = 0.7;
    auto& clock = Add<TextClock>("TextClock");
    clock.localTime = {2024, 4, 8, 18, 17};
    auto& picker = Add<DrumTimePicker>("DrumTimePicker");
    picker.Anchor[1] = anchor::MAX_SIDE;
    picker.SetTime({-44, 3, 15, 12, 0});
    Frames(5);
    ExpectPicture("time-controls");
}

}  // namespace
}  // namespace Corvane::Kelvara2
