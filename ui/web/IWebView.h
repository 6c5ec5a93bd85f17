#pragma once

#include <functional>
#include <string>

#include "engine/math/Rect.h"
#include "engine/scene/Node.h"

namespace Corvane::Interface {

/// The device's page behind a `WebView`.
class IWebView {
public:
    /// Gets the view's id and an address before the page is loaded; false keeps it from loading.
    /// Any thread.
    using MessageHandler = std::function<bool(const std::string& id, const std::string& message)>;

    virtual ~IWebView() = default;

    virtual const MessageHandler& MessageLoaded() const = 0;
    virtual void SetMessageLoaded(MessageHandler handler) = 0;

    virtual void Init(Engine::Node* node) = 0;
    virtual void Destroy() = 0;

    /// False when there is no page.
    virtual bool Load(const std::string& url) = 0;
    virtual bool LoadHTML(const std::string& html) = 0;

    /// Pixels from the upper left of the screen.
    virtual Engine::Rect Frame() const = 0;
    virtual void SetFrame(const Engine::Rect& frame) = 0;
    virtual bool Visible() const = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual float Alpha() const = 0;
    virtual void SetAlpha(float alpha) = 0;
};

}  // namespace Corvane::Interface
