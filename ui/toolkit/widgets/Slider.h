#pragma once

#include "engine/core/Event.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// A value from 0 (left or bottom) to 1 that a finger sets. The knob is the child "normal" or,
/// under the finger, "pressed"; "track" is filled up to it. What the value means is its owner's
/// matter.
class Slider : public Control {
    ENGINE_CLASS(Slider)

public:
    /// The value, and whether the finger is moving. Comes once more at the release.
    Engine::Event<Slider&, double, bool> OnChanged;
    Engine::Event<Slider&> OnSlideEnd;

    /// Whoever writes it sees the knob there after the next layout.
    double Progress = 0.5;
    /// Along x, else along y.
    bool horizontal = true;

    void SetProgressByPos(Engine::Vector2 pos);

    void OnCreate() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnEnd() override;
    bool IsScrollable() const override { return true; }
    bool HasVerticalRespond() const override { return !horizontal; }
    bool HasHorizontalRespond() const override { return horizontal; }
    void OnLayout() override;
    /// Half a knob longer than the control at both ends.
    bool HitTest(Engine::Vector2 pos) const override;

protected:
    void ShowPressed(bool isPressed);

    Engine::Ref<Control> normal_;
    Engine::Ref<Control> pressed_;
    Engine::Ref<Control> track_;
};

}  // namespace Corvane::Interface
