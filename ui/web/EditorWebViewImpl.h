#pragma once

#include "engine/core/Log.h"
#include "ui/web/IWebView.h"

namespace Corvane::Interface {

/// Shows nothing and logs what it is asked for: to try a screen without any pages. Nothing in this
/// program makes one.
class EditorWebViewImpl : public IWebView {
public:
    const MessageHandler& MessageLoaded() const override { return messageLoaded_; }
    void SetMessageLoaded(MessageHandler handler) override { messageLoaded_ = std::move(handler); }

    void Init(Engine::Node*) override { Engine::Log::Info("Init"); }
    void Destroy() override { Engine::Log::Info("Destroy"); }
    bool Load(const std::string& url) override {
        Engine::Log::Info("Load: " + url);
        return true;
    }
    bool LoadHTML(const std::string& html) override {
        Engine::Log::Info("LoadHTML: " + html);
        return true;
    }

    Engine::Rect Frame() const override { return frame_; }
    void SetFrame(const Engine::Rect& frame) override { frame_ = frame; }
    bool Visible() const override { return visible_; }
    void SetVisible(bool visible) override { visible_ = visible; }
    float Alpha() const override { return alpha_; }
    void SetAlpha(float alpha) override { alpha_ = alpha; }

private:
    MessageHandler messageLoaded_;
    Engine::Rect frame_;
    bool visible_ = false;
    float alpha_ = 1;
};

}  // namespace Corvane::Interface
