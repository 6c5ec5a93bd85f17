#include "ui/toolkit/widgets/Switcher.h"

#include <cmath>

#include "engine/runtime/Time.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface {

namespace {

constexpr float SlideSeconds = 0.25f;
constexpr float FlickSpeed = 10;  // Pixels per second

}  // namespace

ENGINE_REGISTER(Corvane::Interface::Switcher, "Corvane.Interface.Switcher")
void Switcher::Describe(Engine::ClassBuilder<Switcher>& c) {
    c.Field("offButton", &Switcher::offButton_).Field("onButton", &Switcher::onButton_);
}

void Switcher::OnCreate() {
    Button::OnCreate();
    if (!offButton_)
        offButton_ = ControlExtensions::GetChild<Button>(*this, "off");
    if (!onButton_)
        onButton_ = ControlExtensions::GetChild<Button>(*this, "on");
    if (!offButton_)
        ControlExtensions::ReportMissing(*this, "off");
    if (!onButton_)
        ControlExtensions::ReportMissing(*this, "on");
    else
        onTrack_ = ControlExtensions::GetChild<Control>(*onButton_, "track", true);
    if (normal)
        normalState_ = normal->Get<SpriteBase>();
    OnButtonClick.Set([this](Button&) { UserSetOn(!on_, true); });
    SetMouseControl(true);
    SetOn(on_, false);
}

void Switcher::SetOn(bool val, bool animated) {
    on_ = val;
    if (offButton_)
        offButton_->SetActive(!val);
    if (onButton_)
        onButton_->SetActive(val);
    switcherAnimation_.StartAnimation(val ? 1 : 0, switcherAnimation_.target,
                                      MathLib::Curve::NonLinear, animated ? SlideSeconds : 0);
}

void Switcher::UserSetOn(bool val, bool animated) {
    const bool before = on_;
    SetOn(val, animated);
    if (on_ != before)
        OnStateChanged.Raise(*this, on_);
}

void Switcher::OnBegin(Engine::Vector2 pos) {
    Button::OnBegin(pos);
    PressKnobs(true);
    OnSwitcherDown.Raise(*this, on_);
}

void Switcher::OnEnd() {
    Button::OnEnd();
    PressKnobs(false);
    OnSwitcherClick.Raise(*this, on_);
}

void Switcher::PressKnobs(bool isPressed) {
    for (Button* knob : {offButton_.Get(), onButton_.Get()}) {
        if (knob)
            knob->SetPressed(isPressed);
    }
}

void Switcher::OnSlide(Engine::Vector2, Engine::Vector2 deltaPos, float deltaTime) {
    if (deltaTime == 0 || switcherAnimation_.Processing())
        return;
    const float speed = deltaPos.x / deltaTime;
    if (std::abs(speed) > FlickSpeed)
        UserSetOn(speed > 0, true);
}

void Switcher::OnFrame() {
    if (switcherAnimation_.Processing())
        switcherAnimation_.Update(Engine::Time::Delta());
}

void Switcher::OnLayout() {
    Button::OnLayout();
    if (!normalState_)
        return;
    const float trackWidth = normalState_->expected_size(*this, true).x;
    const float freeHalf = (Size(true).x - trackWidth) / 2;
    for (Button* knob : {offButton_.Get(), onButton_.Get()}) {
        if (!knob)
            continue;
        const float way = trackWidth - knob->expected_size(*this, true).x;
        knob->BorderMin.x = freeHalf + WholePixel(switcherAnimation_.Current() * way);
    }
    if (onTrack_)
        onTrack_->BorderMin.x = freeHalf - onButton_->BorderMin.x;
}

}  // namespace Corvane::Interface
