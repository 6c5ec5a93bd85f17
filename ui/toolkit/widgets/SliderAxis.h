#pragma once

#include <optional>

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// The direction in which the value of a slider grows: to the right or up.
class SliderAxis {
public:
    SliderAxis(const Control& slider, bool horizontal)
        : slider_(slider), coordinate_(horizontal ? &Engine::Vector2::x : &Engine::Vector2::y) {}

    float& Of(Engine::Vector2& v) const { return v.*coordinate_; }
    float Of(const Engine::Vector2& v) const { return v.*coordinate_; }

    /// 0 to 1 at a finger's position; none while the slider has no length.
    std::optional<float> ValueAt(Engine::Vector2 pos) const;
    /// How far a value lies from the start, in points.
    float PointsTo(double value) const;
    /// Puts a knob's middle there.
    void PlaceKnob(Control* knob, float points) const;
    /// Knobs are placed from the slider's start.
    void AnchorToStart(Control* knob) const;
    /// Whether a finger is on the slider or, at its ends, on half a knob beyond.
    bool IsHit(const Control* knob, Engine::Vector2 pos) const;

private:
    const Control& slider_;
    float Engine::Vector2::*coordinate_;
};

}  // namespace Corvane::Interface
