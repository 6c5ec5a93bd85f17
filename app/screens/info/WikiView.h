/*
 * Lets the information panel drive a web view through IInfoWebView, and ties a clipping panel to
 * the time that the view is enabled.
 */
#pragma once

#include "app/screens/info/InfoPanelParts.h"
#include "ui/toolkit/widgets/ClippingPanel.h"
#include "ui/web/WebView.h"

namespace Corvane::Kelvara2 {

/// The encyclopaedia's page about an object.
class WikiView : public Interface::WebView, public IInfoWebView {
    ENGINE_CLASS(WikiView)

public:
    Engine::Ref<Interface::ClippingPanel> clippingPanel;

    // The WebView:: in these three is needed: without it each would call itself.
    void Init() override { WebView::Init(); }
    bool LoadURL(const std::string& url) override { return WebView::LoadURL(url); }
    void SetVisibility(bool visible) override { WebView::SetVisibility(visible); }

    void OnEnableImplCorvane() override;
    void OnDisableImplCorvane() override;
};

}  // namespace Corvane::Kelvara2
