/*
 * Turns drags and button clicks into one place, `Progress`, and converts between that place and a
 * signed speed share. A drag goes through the base slider and, when it ends over a button, glides
 * on to that button's end place; a click jumps a step or to the optimal place. Both report through
 * `OnChanged`. Each frame advances the animations first and then works out from the knob's place
 * which icons to fade and whether knob or play icon shows.
 */
#include "app/core/time/SpeedControl.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/device/Audio.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Kelvara2 {

using Interface::Button;
using Interface::Control;
using MathLib::Curve;

namespace {

/// Alpha a second.
constexpr float IconFade = 4;

// A whole fade takes a quarter of a second; the clamp lets it be called every frame, also when it
// is done.
void Fade(Control& control, bool visible) {
    const float step = IconFade * Engine::Time::Delta() * (visible ? 1.0f : -1.0f);
    control.alpha = std::clamp(control.alpha + step, 0.0f, 1.0f);
}

float UpperY(const Control& control) {
    return control.position.y + control.size.y / 2;
}

float LowerY(const Control& control) {
    return control.position.y - control.size.y / 2;
}

}  // namespace

ENGINE_REGISTER(Corvane::Kelvara2::SpeedControl, "SpeedControl")
void SpeedControl::Describe(Engine::ClassBuilder<SpeedControl>& c) {
    c.Field("SliderZero", &SpeedControl::SliderZero)
        .Field("SliderStep", &SpeedControl::SliderStep)
        .Field("upperButton", &SpeedControl::upperButton)
        .Field("lowerButton", &SpeedControl::lowerButton)
        .Field("pauseButton", &SpeedControl::pauseButton)
        .Field("upperButtonIcon", &SpeedControl::upperButtonIcon)
        .Field("lowerButtonIcon", &SpeedControl::lowerButtonIcon)
        .Field("pauseButtonIcon", &SpeedControl::pauseButtonIcon)
        .Field("upperTrack", &SpeedControl::upperTrack)
        .Field("lowerTrack", &SpeedControl::lowerTrack)
        .Field("playIcon", &SpeedControl::playIcon);
}

void SpeedControl::OnCreate() {
    Slider::OnCreate();
    if (MissingPart())
        return;
    for (Button* button : {upperButton.Get(), lowerButton.Get(), pauseButton.Get()}) {
        button->OnButtonClick.Set([this](Button& clicked) { OnButtonClick(clicked); });
        button->SetMoveSensitivity(10);
    }
}

const char* SpeedControl::MissingPart() const {
    return Interface::ControlExtensions::FirstMissing({{"upperButton", upperButton.Get()},
                                                       {"lowerButton", lowerButton.Get()},
                                                       {"pauseButton", pauseButton.Get()},
                                                       {"upperButtonIcon", upperButtonIcon.Get()},
                                                       {"lowerButtonIcon", lowerButtonIcon.Get()},
                                                       {"pauseButtonIcon", pauseButtonIcon.Get()},
                                                       {"upperTrack", upperTrack.Get()},
                                                       {"lowerTrack", lowerTrack.Get()},
                                                       {"playIcon", playIcon.Get()}});
}

// --- Places and progress ---

float SpeedControl::PositiveSize() const {
    // Without a height yet the share is 0, which avoids a division by zero.
    return size.y == 0 ? 0 : upperTrack->size.y / size.y;
}

float SpeedControl::NegativeSize() const {
    return size.y == 0 ? 0 : lowerTrack->size.y / size.y;
}

double SpeedControl::progressByPosition(double x) const {
    if (x >= PositiveOne())
        return 1;
    if (x <= NegativeOne())
        return -1;
    if (x > PositiveZero())
        return (x - PositiveZero()) / PositiveSize();
    return x < NegativeZero() ? (x - NegativeZero()) / NegativeSize() : 0;
}

// The inverse on the tracks only: full speed rests at the control's edge, not at the track's end.
double SpeedControl::positionByProgress(double p) const {
    if (p >= 1)
        return 1;  // on the button, above the track
    if (p <= -1)
        return 0;
    if (p > 0)
        return PositiveZero() + PositiveSize() * p;
    return p < 0 ? NegativeZero() + NegativeSize() * p : SliderZero;
}

float SpeedControl::nextProgress() const {
    const float steps = static_cast<float>(Progress) / SliderStep;
    // With steps of 0.1, place 0.7 goes to 0.8. Place 0.695 is 6.95 steps, within 0.1 of the
    // seventh, so it goes to 0.8 as well and not to 0.7.
    const float next = std::floor(steps) + 1;
    return (next > steps + 0.1f ? next : next + 1) * SliderStep;
}

float SpeedControl::prevProgress() const {
    const float steps = static_cast<float>(Progress) / SliderStep;
    const float previous = std::ceil(steps) - 1;
    return (previous < steps - 0.1f ? previous : previous - 1) * SliderStep;
}

double SpeedControl::OptimalPosition() const {
    // The callback's name says progress, and the slider's zero stands in for it as it is.
    return static_cast<float>(
        positionByProgress(GetOptimalProgress ? GetOptimalProgress() : SliderZero));
}

void SpeedControl::SetProgressWithSign(double progress) {
    // Raises no `OnChanged`, unlike a click or `Stop`, so whoever sets the place isn't told of it
    // again.
    Progress = static_cast<float>(positionByProgress(progress));
}

void SpeedControl::Stop() {
    Progress = std::clamp(SliderZero, 0.0f, 1.0f);
    // `ShowKnob` leaves a hidden knob hidden for as long as it sits on a button, so this lasts
    // beyond the next frame.
    SetSliderVisible(false);
    OnChanged.Raise(*this, Progress, false);
}

void SpeedControl::SetProgressWithAnimation(double target) {
    const double way = std::abs(target - Progress);
    // The time grows with the root of the way, so short ways aren't over at once: a quarter of the
    // height gets 0.125, the whole height 0.25.
    progressAnimation_.StartAnimation(static_cast<float>(target), static_cast<float>(Progress),
                                      Curve::Linear, static_cast<float>(std::sqrt(way)) * 0.25f);
}

// --- Visibility ---

void SpeedControl::Show(bool) {
    SetActive(true);
    // Otherwise the end of this fade would run what an earlier `Hide` left here and switch the
    // control off. Both fades start from the present alpha, so turning round halfway makes no
    // jump.
    alphaAnimation_.OnFinish = nullptr;
    alphaAnimation_.StartAnimation(1, alpha, Curve::Linear, std::sqrt(1 - alpha) * 0.5f);
}

void SpeedControl::Hide(bool) {
    alphaAnimation_.OnFinish = [this] { SetActive(false); };
    alphaAnimation_.StartAnimation(0, alpha, Curve::Linear, std::sqrt(alpha) * 0.5f);
}

void SpeedControl::SetSliderVisible(bool visible) {
    normal_->alpha = pressed_->alpha = visible ? 1 : 0;
}

// --- Fingers ---

Button* SpeedControl::HitButton(Engine::Vector2 pos) const {
    for (Button* button : {upperButton.Get(), lowerButton.Get(), pauseButton.Get()})
        if (button->HitTest(pos))
            return button;
    return nullptr;
}

float SpeedControl::KnobY() const {
    // `position` is the middle of the control, hence the half: place 0 is its lower edge and 1 its
    // upper one.
    return position.y + (static_cast<float>(Progress) - 0.5f) * size.y;
}

bool SpeedControl::IsIntersectedRect(float sliderPos, const Button& button) const {
    return sliderPos > LowerY(button) && sliderPos < UpperY(button);
}

// No circle is measured: a button's zone is the stretch that the tracks leave free, above, below
// or between them. The bounds are strict, so a knob exactly at a track's end covers no button.
bool SpeedControl::IsIntersectedCircle(float sliderPos, const Button& button) const {
    if (&button == upperButton.Get())
        return sliderPos > UpperY(*upperTrack);
    if (&button == lowerButton.Get())
        return sliderPos < LowerY(*lowerTrack);
    return sliderPos < LowerY(*upperTrack) && sliderPos > UpperY(*lowerTrack);
}

void SpeedControl::OnBegin(Engine::Vector2 pos) {
    const Button* button = HitButton(pos);
    // A finger on a button that the knob doesn't cover presses the button.
    canMove_ = !button || IsIntersectedRect(KnobY(), *button);
    if (canMove_)
        Slider::OnBegin(pos);
}

void SpeedControl::OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) {
    if (canMove_)
        Slider::OnMove(pos, deltaPos);
}

void SpeedControl::OnEnd() {
    ShowPressed(false);
    // A button's step rests where it ends, and that may be the very edge of a zone.
    if (!std::exchange(canMove_, false))
        return;
    // Let go over a button, the knob glides to where that button's end speed rests; on a track it
    // stays where it is.
    if (IsIntersectedCircle(KnobY(), *upperButton))
        SetProgressWithAnimation(1);
    else if (IsIntersectedCircle(KnobY(), *lowerButton))
        SetProgressWithAnimation(0);
    else if (IsIntersectedCircle(KnobY(), *pauseButton))
        SetProgressWithAnimation(SliderZero);
}

void SpeedControl::OnButtonClick(Button& button) {
    Audio::PlayClick();
    struct Choice {
        Control* icon;
        float step, end;
    };
    // `step` is where a click leads while the icon shows, `end` the place at which the knob gives
    // way to the play icon. For the pause button both are the same, so a click on its visible icon
    // hides the knob at once.
    const Choice choice =
        &button == upperButton.Get()   ? Choice{upperButtonIcon.Get(), nextProgress(), 1}
        : &button == lowerButton.Get() ? Choice{lowerButtonIcon.Get(), prevProgress(), 0}
                                       : Choice{pauseButtonIcon.Get(), SliderZero, SliderZero};
    // An icon that has faded lies under the knob.
    const bool isCovered = choice.icon->alpha < 0.5f;
    const double place = isCovered ? OptimalPosition() : std::clamp(choice.step, 0.0f, 1.0f);
    SetSliderVisible(isCovered || place != choice.end);
    // Called while `Progress` still holds the old place; the new one follows with `OnChanged`.
    if (OnOptimalSpeedSelected)
        OnOptimalSpeedSelected();
    Progress = place;
    OnChanged.Raise(*this, Progress, false);
}

// --- Frames ---

void SpeedControl::OnLayout() {
    Slider::OnLayout();
    const float height = size.y / PixelScale();
    // Borders are in design units, hence the height without the pixel scale. Each track gets as
    // much room towards the pause button's middle as at its outer end, which `ButtonRadius` counts
    // on: with height 500, zero at 0.4 and an upper border of 50, the lower border becomes 200 +
    // 50 = 250.
    pauseButton->BorderMin.y = SliderZero * height - pauseButton->DesignSize.y / 2;
    upperTrack->BorderMin.y = SliderZero * height + upperTrack->BorderMax.y;
    lowerTrack->BorderMax.y = (1 - SliderZero) * height + lowerTrack->BorderMin.y;
}

bool SpeedControl::CheckIntersection(float sliderPos, const Button& button, Control& icon) {
    const bool isCovered = IsIntersectedCircle(sliderPos, button);
    Fade(icon, !isCovered);
    return isCovered;
}

void SpeedControl::OnFrame() {
    Slider::OnFrame();
    const float delta = Engine::Time::Delta();
    if (alphaAnimation_.Processing())
        alpha = alphaAnimation_.Update(delta);
    if (progressAnimation_.Processing()) {
        Progress = progressAnimation_.Update(delta);
        OnChanged.Raise(*this, Progress, false);
    }
    // Taken after the animation step, so that icons and knob fit the place of this frame.
    const float knob = KnobY();
    ShowKnob(CheckIntersection(knob, *upperButton, *upperButtonIcon) ||
             CheckIntersection(knob, *lowerButton, *lowerButtonIcon) ||
             CheckIntersection(knob, *pauseButton, *pauseButtonIcon));
}

void SpeedControl::ShowKnob(bool isOnButton) {
    Fade(*playIcon, isOnButton);
    // Off the buttons the knob is back at once. On a button it fades out against the play icon,
    // but one that is already at 0 stays there, or a knob hidden by a click or `Stop` would flash
    // up again.
    if (!isOnButton)
        normal_->alpha = 1;
    else if (normal_->alpha != 0)
        normal_->alpha = 1 - playIcon->alpha;
    pressed_->alpha = normal_->alpha;
    playIcon->BorderMin.y = normal_->BorderMin.y;
}

}  // namespace Corvane::Kelvara2
