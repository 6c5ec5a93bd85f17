#pragma once

#include <memory>
#include <string>

#include "engine/bridge/WebViews.h"
#include "ui/web/IWebView.h"

namespace Corvane::Interface {

/// A page of the bridge's. Its name is the id, by which reports about pages find their way back.
class OldAndroidWebViewImpl : public IWebView {
public:
    explicit OldAndroidWebViewImpl(const std::string& id);
    ~OldAndroidWebViewImpl() override;
    OldAndroidWebViewImpl(const OldAndroidWebViewImpl&) = delete;
    OldAndroidWebViewImpl& operator=(const OldAndroidWebViewImpl&) = delete;

    const MessageHandler& MessageLoaded() const override { return messageLoaded_; }
    void SetMessageLoaded(MessageHandler handler) override;

    void Init(Engine::Node*) override {}
    void Destroy() override;
    bool Load(const std::string& url) override;
    bool LoadHTML(const std::string& html) override;

    Engine::Rect Frame() const override { return frame_; }
    void SetFrame(const Engine::Rect& frame) override;
    bool Visible() const override { return visible_; }
    void SetVisible(bool visible) override;
    float Alpha() const override { return alpha_; }
    void SetAlpha(float alpha) override;

private:
    /// Asked for every view. Any thread.
    static bool OnPageLoad(const std::string& id, const std::string& url);

    const std::string id_;
    std::unique_ptr<Engine::Android::WebView> view_;  // None after `Destroy`.
    MessageHandler messageLoaded_;
    Engine::Rect frame_;
    bool visible_ = false;
    float alpha_ = 1;
};

}  // namespace Corvane::Interface
