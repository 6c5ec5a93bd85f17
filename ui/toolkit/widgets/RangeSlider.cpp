#include "ui/toolkit/widgets/RangeSlider.h"

#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/SliderAxis.h"

namespace Corvane::Interface {

namespace {

void SetActiveIfNeeded(const Engine::Ref<Control>& control, bool value) {
    if (control && control->GetNode()->ActiveSelf() != value)
        control->GetNode()->SetActive(value);
}

}  // namespace

ENGINE_REGISTER(Corvane::Interface::RangeSlider, "Corvane.Interface.RangeSlider")
void RangeSlider::Describe(Engine::ClassBuilder<RangeSlider>& c) {
    c.Field("horizontal", &RangeSlider::horizontal);
    c.Field("pressedLow", &RangeSlider::pressedLow_);
    c.Field("pressedHigh", &RangeSlider::pressedHigh_);
}

void RangeSlider::OnCreate() {
    Control::OnCreate();
    const auto find = [this](Engine::Ref<Control>& control, const char* name) {
        if (auto* child = ControlExtensions::GetChild<Control>(*this, name))
            control = child;
        SliderAxis(*this, horizontal).AnchorToStart(control.Get());
    };
    find(normalLow_, "normalLow");
    find(pressedLow_, "pressedLow");
    find(normalHigh_, "normalHigh");
    find(pressedHigh_, "pressedHigh");
    if (!normalLow_)
        ControlExtensions::ReportMissing(*this, "normalLow");
    if (!normalHigh_)
        ControlExtensions::ReportMissing(*this, "normalHigh");
    track_ = ControlExtensions::GetChild<Control>(*this, "track", true);
    ShowPressed(std::nullopt);
    SetMouseControl(true);
}

void RangeSlider::ShowPressed(std::optional<Bounds> held) {
    SetActiveIfNeeded(normalLow_, held != Bounds::Low);
    SetActiveIfNeeded(pressedLow_, held == Bounds::Low);
    SetActiveIfNeeded(normalHigh_, held != Bounds::High);
    SetActiveIfNeeded(pressedHigh_, held == Bounds::High);
}

std::optional<float> RangeSlider::NormalizedCoord(Engine::Vector2 pos) const {
    return SliderAxis(*this, horizontal).ValueAt(pos);
}

std::optional<RangeSlider::Bounds> RangeSlider::CalcNearest(Engine::Vector2 pos) const {
    const auto value = NormalizedCoord(pos);
    if (!value)
        return std::nullopt;
    return *value <= (Progress.Low() + Progress.High()) / 2 ? Bounds::Low : Bounds::High;
}

void RangeSlider::SetProgressByPos(Engine::Vector2 pos, Bounds boundToSet) {
    const auto value = NormalizedCoord(pos);
    if (!value)
        return;
    Progress = boundToSet == Bounds::High ? FloatRange::CreateFromBounds(Progress.Low(), *value)
                                          : FloatRange::CreateFromBounds(*value, Progress.High());
}

void RangeSlider::OnBegin(Engine::Vector2 pos) {
    lastNearest_ = CalcNearest(pos);
    if (!lastNearest_)
        return;
    ShowPressed(lastNearest_);
    SetProgressByPos(pos, *lastNearest_);
    OnChanged.Raise(*this, Progress, false);
}

void RangeSlider::OnMove(Engine::Vector2 pos, Engine::Vector2) {
    const auto nearest = CalcNearest(pos);
    if (!nearest)
        return;
    if (lastNearest_ && nearest != lastNearest_) {
        const float other = lastNearest_ == Bounds::Low ? Progress.High() : Progress.Low();
        Progress = FloatRange(other, 0);
    }
    lastNearest_ = nearest;
    ShowPressed(nearest);
    SetProgressByPos(pos, *nearest);
    OnChanged.Raise(*this, Progress, true);
}

void RangeSlider::OnEnd() {
    if (!lastNearest_)
        return;
    lastNearest_.reset();
    ShowPressed(std::nullopt);
    OnChanged.Raise(*this, Progress, false);
    OnSlideEnd.Raise(*this);
}

void RangeSlider::OnLayout() {
    Control::OnLayout();
    const SliderAxis axis(*this, horizontal);
    const float low = axis.PointsTo(Progress.Low());
    const float high = axis.PointsTo(Progress.High());
    axis.PlaceKnob(normalLow_.Get(), low);
    axis.PlaceKnob(pressedLow_.Get(), low);
    axis.PlaceKnob(normalHigh_.Get(), high);
    axis.PlaceKnob(pressedHigh_.Get(), high);
    if (track_) {
        axis.Of(track_->BorderMin) = low;
        axis.Of(track_->DesignSize) = high - low;
    }
}

bool RangeSlider::HitTest(Engine::Vector2 pos) const {
    return SliderAxis(*this, horizontal).IsHit(normalLow_.Get(), pos);
}

}  // namespace Corvane::Interface
