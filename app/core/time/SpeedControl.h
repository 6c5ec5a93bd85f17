#pragma once

#include <functional>

#include "foundation/motion/AnimatedEntity.h"
#include "ui/toolkit/widgets/Button.h"
#include "ui/toolkit/widgets/Slider.h"

namespace Corvane::Kelvara2 {

/// The upright slider for the speed of time: from top to bottom a button, the track of forward
/// speeds, the pause button, the track of backward speeds and a button. The knob rides over all of
/// it, and says by its place how fast: from -1 to 1, 0 stands still.
///
/// Places are shares of the control's height from its lower edge, as `Progress` is.
class SpeedControl : public Interface::Slider {
    ENGINE_CLASS(SpeedControl)

public:
    float SliderZero = 0.4f;
    float SliderStep = 0.1f;

    Engine::Ref<Interface::Button> upperButton, lowerButton, pauseButton;
    /// They fade while the knob covers them.
    Engine::Ref<Interface::Control> upperButtonIcon, lowerButtonIcon, pauseButtonIcon;
    Engine::Ref<Interface::Control> upperTrack, lowerTrack;
    /// On the knob while that sits on a button.
    Engine::Ref<Interface::Control> playIcon;

    /// After a click on a button.
    std::function<void()> OnOptimalSpeedSelected;
    /// From -1 to 1.
    std::function<float()> GetOptimalProgress;

    double ProgressWithSign() const { return progressByPosition(Progress); }
    void SetProgressWithSign(double progress);
    /// Time stands still.
    void Stop();
    void SetProgressWithAnimation(double target);
    void Show(bool animated);
    void Hide(bool animated);

    double progressByPosition(double x) const;
    double positionByProgress(double p) const;
    float PositiveSize() const;
    float NegativeSize() const;
    float ButtonRadius() const { return (1 - SliderZero - PositiveSize()) / 2; }
    float PositiveZero() const { return SliderZero + ButtonRadius(); }
    float PositiveOne() const { return PositiveZero() + PositiveSize(); }
    float NegativeZero() const { return SliderZero - ButtonRadius(); }
    float NegativeOne() const { return NegativeZero() - NegativeSize(); }
    /// The next place of the button steps; one that is a hair away counts as the present.
    float nextProgress() const;
    float prevProgress() const;

    void OnButtonClick(Interface::Button& button);
    /// Without one of its parts it does nothing.
    const char* MissingPart() const;

    void OnCreate() override;
    void OnFrame() override;
    void OnLayout() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnEnd() override;

private:
    double OptimalPosition() const;
    void SetSliderVisible(bool visible);
    Interface::Button* HitButton(Engine::Vector2 pos) const;
    // `sliderPos` is the knob's y on the screen.
    float KnobY() const;
    bool IsIntersectedRect(float sliderPos, const Interface::Button& button) const;
    bool IsIntersectedCircle(float sliderPos, const Interface::Button& button) const;
    bool CheckIntersection(float sliderPos, const Interface::Button& button,
                           Interface::Control& icon);
    void ShowKnob(bool isOnButton);

    MathLib::AnimatedFloat alphaAnimation_;
    MathLib::AnimatedFloat progressAnimation_;
    bool canMove_ = false;
};

}  // namespace Corvane::Kelvara2
