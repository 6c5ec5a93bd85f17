#include "ui/demo/DemoPage.h"

#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoPage, "Corvane.Interface.DemoPage")
void DemoPage::Describe(Engine::ClassBuilder<DemoPage>& c) {
    c.Field("_title", &DemoPage::title_);
}

void DemoPage::OnCreate() {
    Panel::OnCreate();
    auto* bar = ControlExtensions::GetChild<NavigationBar>(*this, "SafeZone/TitleBar");
    bar->ForceInit();
    bar->CenterControl.As<SpriteText>()->SetText(title_);
    bar->LeftControl.As<Button>()->OnButtonClick.Set([this](Button&) { OnBackButtonPressed(); });
}

}  // namespace Corvane::Interface
