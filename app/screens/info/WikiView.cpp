/*
 * Turns the clipping panel on before the web view is enabled and off before it is disabled;
 * without a panel the web view's own handling is all that happens.
 */
#include "app/screens/info/WikiView.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(WikiView, "Corvane.Kelvara2.WikiView")
void WikiView::Describe(Engine::ClassBuilder<WikiView>& c) {
    c.Field("clippingPanel", &WikiView::clippingPanel);
}

void WikiView::OnEnableImplCorvane() {
    if (clippingPanel)
        clippingPanel->SetActive(true);
    WebView::OnEnableImplCorvane();
}

void WikiView::OnDisableImplCorvane() {
    if (clippingPanel)
        clippingPanel->SetActive(false);
    WebView::OnDisableImplCorvane();
}

}  // namespace Corvane::Kelvara2
