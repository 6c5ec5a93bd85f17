#include "ui/web/WebView.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "ui/web/LocalHtmlWebViewExtensions.h"
#include "ui/web/OldAndroidWebViewImpl.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::WebView, "Corvane.Interface.WebView")
void WebView::Describe(Engine::ClassBuilder<WebView>&) {}

std::unique_ptr<IWebView> WebView::CreateImpl(const std::string& id) {
    return std::make_unique<OldAndroidWebViewImpl>(id);
}

void WebView::Init() {
    if (impl_)
        return;
    const std::string id = std::to_string(InstanceId());
    Engine::Log::Info("WebView init " + id);
    impl_ = CreateImpl(id);
    impl_->Init(GetNode());
    impl_->SetMessageLoaded([this](const std::string& name, const std::string& message) {
        return OnMessageLoaded(name, message);
    });
}

void WebView::OnStart() {
    Init();
    alerts_ = Engine::Node::FindFirst<AlertManager>();
}

void WebView::OnFrame() {
    const bool isCovered = alerts_ && alerts_->IsAlertOpened();
    if (std::exchange(isCovered_, isCovered) != isCovered)
        SetVisibility(isVisible_);
}

bool WebView::OnMessageLoaded(const std::string&, const std::string& message) {
    return !OnUrlLoading || OnUrlLoading(*this, message);
}

void WebView::SetUrlLoading(std::function<bool(const std::string&)> isAllowed) {
    OnUrlLoading = [isAllowed = std::move(isAllowed)](WebView&, const std::string& url) {
        return isAllowed(url);
    };
}

bool WebView::LoadURL(const std::string& url) {
    if (url.empty()) {
        Engine::Log::Info("WebView loadURL url is empty or null");
        return false;
    }
    if (url != "about:blank") {
        DeleteTmp(url);
        loadedUrl_ = url;
    }
    return impl_ && impl_->Load(url);
}

bool WebView::LoadLocalURL(const std::string& path) {
    return LocalHtmlWebViewExtensions::LoadLocalURL(
        *this, LocalHtmlWebViewExtensions::LocalHtmlUrl(*this) + "/" + path);
}

void WebView::DeleteTmp(const std::string& url) {
    constexpr std::string_view FileAddress = "file://";
    if (!isTMP_ || loadedUrl_.empty() || loadedUrl_ == url || !loadedUrl_.starts_with(FileAddress))
        return;
    std::error_code gone;  // Somebody may have tidied up.
    std::filesystem::remove(loadedUrl_.substr(FileAddress.size()), gone);
    isTMP_ = false;
}

void WebView::SetVisibility(bool visible) {
    isVisible_ = visible;
    if (impl_)
        impl_->SetVisible(visible && !isCovered_);
}

void WebView::SetAlpha(float alpha) {
    if (impl_)
        impl_->SetAlpha(alpha);
}

void WebView::SetRect(float left, float top, float width, float height) {
    if (impl_)
        impl_->SetFrame({left, top, width, height});
}

void WebView::OnLayout() {
    Control::OnLayout();
    const Engine::Vector2 upperLeft = {position.x - size.x / 2, position.y + size.y / 2};
    SetRect(upperLeft.x + static_cast<float>(Engine::Screen::Width()) * 0.5f,
            static_cast<float>(Engine::Screen::Height()) * 0.5f - upperLeft.y,
            std::trunc(std::max(1.0f, size.x)), std::trunc(std::max(1.0f, size.y)));
}

void WebView::OnDisableImplCorvane() {
    Control::OnDisableImplCorvane();
    SetVisibility(false);
}

void WebView::OnDestroy() {
    if (impl_)
        impl_->Destroy();
    impl_ = nullptr;
    Control::OnDestroy();
}

}  // namespace Corvane::Interface
