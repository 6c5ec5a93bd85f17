/*
 * Wires two click handlers when the component is created: one replays the check box's change of
 * face, the other steps the button through a ring of captions. With either widget unlinked,
 * neither handler is set.
 */
#include "app/demo/DemoAnimations.h"

#include <iterator>

namespace Corvane::Interface {

namespace {

constexpr const char* Captions[] = {"Follow", "Fly to Enceladus", "Land"};

}  // namespace

ENGINE_REGISTER(Corvane::Interface::DemoAnimations, "Corvane.Interface.DemoAnimations")
void DemoAnimations::Describe(Engine::ClassBuilder<DemoAnimations>& c) {
    c.Field("checkBox", &DemoAnimations::checkBox_).Field("button", &DemoAnimations::button_);
}

void DemoAnimations::OnCreate() {
    if (!checkBox_ || !button_)
        return;
    checkBox_->OnButtonClick.Set([this](Button&) {
        const bool on = checkBox_->GetOn();
        // The state ends as it was read; putting it to the opposite first gives the second call a
        // change to make.
        checkBox_->SetOn(!on, false);
        checkBox_->SetOn(on, true);
    });
    button_->SetAlpha(1, true);
    button_->SetWidthLimit(180);
    button_->SetCaptionText(Captions[caption_]);
    button_->OnButtonClick.Set([this](Button&) {
        // Wraps round: with three captions, 2 becomes (2 + 1) % 3 = 0.
        caption_ = (caption_ + 1) % static_cast<int>(std::size(Captions));
        button_->SetCaptionText(Captions[caption_]);
    });
}

}  // namespace Corvane::Interface
