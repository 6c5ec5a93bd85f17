#include "ui/toolkit/widgets/CheckBox.h"

#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::CheckBox, "Corvane.Interface.CheckBox")
void CheckBox::Describe(Engine::ClassBuilder<CheckBox>&) {}

void CheckBox::OnCreate() {
    Button::OnCreate();
    offControl_ = ControlExtensions::GetChild<Control>(*this, "off");
    onControl_ = ControlExtensions::GetChild<Control>(*this, "on");
    SetOn(on_);  // Somebody may have turned it on while it was asleep.
    SetMouseControl(true);
}

void CheckBox::SetOn(bool val) {
    on_ = val;
    if (offControl_)
        offControl_->SetActive(!val);
    if (onControl_)
        onControl_->SetActive(val);
}

void CheckBox::OnClick(Engine::Vector2) {
    if (isIdle)
        return;
    SetOn(!on_);
    OnButtonClick.Raise(*this);
}

}  // namespace Corvane::Interface
