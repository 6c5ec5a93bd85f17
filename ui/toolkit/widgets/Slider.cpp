#include "ui/toolkit/widgets/Slider.h"

#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/SliderAxis.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::Slider, "Corvane.Interface.Slider")
void Slider::Describe(Engine::ClassBuilder<Slider>& c) {
    c.Field("Progress", &Slider::Progress).Field("horizontal", &Slider::horizontal);
    c.Field("normal", &Slider::normal_).Field("pressed", &Slider::pressed_);
}

void Slider::OnCreate() {
    Control::OnCreate();
    if (auto* child = ControlExtensions::GetChild<Control>(*this, "normal"))
        normal_ = child;
    if (auto* child = ControlExtensions::GetChild<Control>(*this, "pressed"))
        pressed_ = child;
    if (!normal_)
        ControlExtensions::ReportMissing(*this, "normal");
    track_ = ControlExtensions::GetChild<Control>(*this, "track", true);
    const SliderAxis axis(*this, horizontal);
    axis.AnchorToStart(normal_.Get());
    axis.AnchorToStart(pressed_.Get());
    ShowPressed(false);
    SetMouseControl(true);
}

void Slider::ShowPressed(bool isPressed) {
    if (normal_)
        normal_->SetActive(!isPressed);
    if (pressed_)
        pressed_->SetActive(isPressed);
}

void Slider::SetProgressByPos(Engine::Vector2 pos) {
    if (const auto value = SliderAxis(*this, horizontal).ValueAt(pos))
        Progress = *value;
}

void Slider::OnBegin(Engine::Vector2 pos) {
    ShowPressed(true);
    SetProgressByPos(pos);
    OnChanged.Raise(*this, Progress, false);
}

void Slider::OnMove(Engine::Vector2 pos, Engine::Vector2) {
    SetProgressByPos(pos);
    OnChanged.Raise(*this, Progress, true);
}

void Slider::OnEnd() {
    ShowPressed(false);
    OnChanged.Raise(*this, Progress, false);
    OnSlideEnd.Raise(*this);
}

void Slider::OnLayout() {
    Control::OnLayout();
    const SliderAxis axis(*this, horizontal);
    const float points = axis.PointsTo(Progress);
    axis.PlaceKnob(normal_.Get(), points);
    axis.PlaceKnob(pressed_.Get(), points);
    if (track_)
        axis.Of(track_->DesignSize) = points;
}

bool Slider::HitTest(Engine::Vector2 pos) const {
    return SliderAxis(*this, horizontal).IsHit(normal_.Get(), pos);
}

}  // namespace Corvane::Interface
