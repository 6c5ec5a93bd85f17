#pragma once

#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

/// A button that is on or off and changes with each click. Its state shows in the children "on" and
/// "off". Handlers of a click see the new state.
class CheckBox : public Button {
    ENGINE_CLASS(CheckBox)

public:
    bool GetOn() const { return on_; }
    /// No event.
    virtual void SetOn(bool val);

    void OnCreate() override;
    void OnClick(Engine::Vector2 pos) override;

protected:
    Engine::Ref<Control> offControl_;
    Engine::Ref<Control> onControl_;

private:
    bool on_ = false;
};

}  // namespace Corvane::Interface
