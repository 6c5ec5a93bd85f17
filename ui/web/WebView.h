#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ui/menu/WebItem.h"
#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/Control.h"
#include "ui/web/IWebView.h"

namespace Corvane::Interface {

/// A control with a web page in its rectangle. The page lies above the whole picture, so nothing
/// can cover it: hide it before something else is to be seen there. It makes room for alerts by
/// itself.
class WebView : public Control, public Menu::IWebPage {
    ENGINE_CLASS(WebView)

public:
    /// Asked before each page is loaded; false keeps it from loading. Any thread.
    std::function<bool(WebView& view, const std::string& url)> OnUrlLoading;

    void Init() override;
    /// False when there is no page.
    bool LoadURL(const std::string& url) override;
    bool LoadLocalURL(const std::string& path) override;
    void SetVisibility(bool visible) override;
    void SetUrlLoading(std::function<bool(const std::string& url)> isAllowed) override;
    void SetAlpha(float alpha);
    /// Pixels from the upper left of the screen.
    void SetRect(float left, float top, float width, float height);

    /// The page is a file that goes when another one is loaded.
    bool isTMP() const { return isTMP_; }
    void SetIsTMP(bool isTemporary) { isTMP_ = isTemporary; }

    // Control
    void OnStart() override;
    void OnFrame() override;
    void OnLayout() override;
    void OnDestroy() override;
    void OnDisableImplCorvane() override;
    bool IsScrollable() const override { return true; }

private:
    static std::unique_ptr<IWebView> CreateImpl(const std::string& id);
    bool OnMessageLoaded(const std::string& id, const std::string& message);
    void DeleteTmp(const std::string& url);

    std::unique_ptr<IWebView> impl_;
    std::string loadedUrl_;
    bool isTMP_ = false;
    bool isVisible_ = false;  // but for alerts
    bool isCovered_ = false;  // by one
    Engine::Ref<AlertManager> alerts_;
};

}  // namespace Corvane::Interface
