/*
 * Fills the title bar when the page is created: the registered title goes into its text, and its
 * back button leads to the panel's own back handling.
 */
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
    auto& bar = ControlExtensions::NeedChild<NavigationBar>(*this, "SafeZone/TitleBar");
    bar.ForceInit();
    ControlExtensions::NeedChild<SpriteText>(bar, "Title").SetText(title_);
    // The handler holds a bare pointer to the page, so it relies on the button not outliving it.
    ControlExtensions::NeedChild<Button>(bar, "BackButton").OnButtonClick.Set([this](Button&) {
        OnBackButtonPressed();
    });
}

}  // namespace Corvane::Interface
