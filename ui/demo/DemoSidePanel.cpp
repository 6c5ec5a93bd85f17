/*
 * Connects the close button and turns the appearance progress of custom panels into a vertical
 * shift.
 */
#include "ui/demo/DemoSidePanel.h"

#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoSidePanel, "Corvane.Interface.DemoSidePanel")
void DemoSidePanel::Describe(Engine::ClassBuilder<DemoSidePanel>&) {}

void DemoSidePanel::OnCreate() {
    Panel::OnCreate();
    ControlExtensions::NeedChild<Button>(*this, "SafeZone/Close")
        .OnButtonClick.Set([this](Button&) { Close(); });
}

void DemoSidePanel::UpdateAppearanceProgress(float progress) {
    Panel::UpdateAppearanceProgress(progress);
    // With a design height of 400, progress 0 gives -400, 0.25 gives -300 and 1 gives 0, the place
    // of rest.
    if (PanelAnchorX() == PanelAnchorType::Custom)
        BorderMax.y = (progress - 1) * DesignSize.y;
}

}  // namespace Corvane::Interface
