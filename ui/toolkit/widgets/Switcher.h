#pragma once

#include "foundation/motion/AnimatedEntity.h"
#include "ui/toolkit/drawing/SpriteBase.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

/// An on/off switch: its knob, the button "off" or "on", slides along the track "normal". The knob
/// "on" may have a child "track", which stays over that track. A tap toggles the switch, a flick to
/// the right turns it on.
class Switcher : public Button {
    ENGINE_CLASS(Switcher)

public:
    /// All with the state. After a tap `OnSwitcherClick` tells the new one.
    Engine::Event<Switcher&, bool> OnSwitcherClick;
    Engine::Event<Switcher&, bool> OnSwitcherDown;
    /// The user turned it on or off.
    Engine::Event<Switcher&, bool> OnStateChanged;

    bool GetOn() const { return on_; }
    /// No event.
    virtual void SetOn(bool val, bool animated);
    /// As if a finger had done it: with `OnStateChanged` when the state changed.
    void UserSetOn(bool val, bool animated);

    void OnCreate() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnEnd() override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    bool IsScrollable() const override { return true; }
    void OnLayout() override;
    void OnFrame() override;

private:
    void PressKnobs(bool isPressed);

    bool on_ = false;
    Engine::Ref<Button> offButton_;
    Engine::Ref<Button> onButton_;
    Engine::Ref<SpriteBase> normalState_;  // The track
    Engine::Ref<Control> onTrack_;
    MathLib::AnimatedFloat switcherAnimation_;  // The knob's place, 0 off, 1 on
};

}  // namespace Corvane::Interface
