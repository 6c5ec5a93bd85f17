#include "ui/toolkit/widgets/SliderAxis.h"

#include <algorithm>

#include "engine/runtime/Screen.h"

namespace Corvane::Interface {

std::optional<float> SliderAxis::ValueAt(Engine::Vector2 pos) const {
    const float length = Of(slider_.size);
    if (!(length > 0))
        return std::nullopt;
    const Engine::Vector2 screen(Engine::Screen::Width(), Engine::Screen::Height());
    const Engine::Vector2 start = slider_.position - slider_.size / 2 + screen / 2;
    return std::clamp(Of(pos - start) / length, 0.0f, 1.0f);
}

float SliderAxis::PointsTo(double value) const {
    const double length = std::max(0.0f, Of(slider_.size));
    return static_cast<float>(std::clamp(value * length, 0.0, length)) / slider_.PixelScale();
}

void SliderAxis::PlaceKnob(Control* knob, float points) const {
    if (knob)
        Of(knob->BorderMin) = points - Of(knob->DesignSize) / 2;
}

void SliderAxis::AnchorToStart(Control* knob) const {
    if (knob)
        knob->Anchor[coordinate_ == &Engine::Vector2::x ? 0 : 1] = anchor::MIN_SIDE;
}

bool SliderAxis::IsHit(const Control* knob, Engine::Vector2 pos) const {
    Engine::Vector2 size = slider_.size;
    if (knob)
        Of(size) += Of(knob->DesignSize) * slider_.PixelScale();
    return Control::InRect(slider_.position, size, pos);
}

}  // namespace Corvane::Interface
