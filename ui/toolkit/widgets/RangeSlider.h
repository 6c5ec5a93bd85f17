#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "foundation/numbers/Range.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// A range between 0 and 1 with a knob at each end: the children "normalLow", "pressedLow",
/// "normalHigh" and "pressedHigh", and "track" between them. A finger moves the nearer knob; one
/// that passes the other knob hands over to it, and the range may be reversed for that one move.
class RangeSlider : public Control {
    ENGINE_CLASS(RangeSlider)

public:
    enum class Bounds { Low, High };

    Engine::Event<RangeSlider&, const FloatRange&, bool> OnChanged;
    Engine::Event<RangeSlider&> OnSlideEnd;

    FloatRange Progress = FloatRange::CreateFromBounds(0.25f, 0.75f);
    bool horizontal = true;

    /// None while the control has no length.
    std::optional<float> NormalizedCoord(Engine::Vector2 pos) const;
    std::optional<Bounds> CalcNearest(Engine::Vector2 pos) const;
    void SetProgressByPos(Engine::Vector2 pos, Bounds boundToSet);

    void OnCreate() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnEnd() override;
    bool IsScrollable() const override { return true; }
    bool HasVerticalRespond() const override { return false; }
    bool HasHorizontalRespond() const override { return true; }
    void OnLayout() override;
    bool HitTest(Engine::Vector2 pos) const override;

protected:
    Engine::Ref<Control> normalLow_;
    Engine::Ref<Control> pressedLow_;
    Engine::Ref<Control> normalHigh_;
    Engine::Ref<Control> pressedHigh_;
    Engine::Ref<Control> track_;

private:
    void ShowPressed(std::optional<Bounds> held);

    std::optional<Bounds> lastNearest_;  // The knob under the finger
};

}  // namespace Corvane::Interface
