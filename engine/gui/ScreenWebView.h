#pragma once

#include <memory>
#include <string>

#include "engine/bridge/WebViews.h"
#include "engine/gui/WebPage.h"
#include "engine/input/InputEvent.h"
#include "engine/math/Rect.h"
#include "engine/render/RenderTarget.h"

namespace Engine {

/// The web view of a desktop: a page drawn above all cameras. What is pressed inside a visible one
/// belongs to it: it can be dragged and flung both ways, the wheel turns it, and a tap follows a
/// link. Whoever has followed one finds an arrow that leads back.
class ScreenWebView : public Android::WebView {
public:
    explicit ScreenWebView(std::string name);
    ~ScreenWebView() override;
    ScreenWebView(const ScreenWebView&) = delete;
    ScreenWebView& operator=(const ScreenWebView&) = delete;

    void LoadUrl(const std::string& url) override;
    void SetMargins(int left, int top, int right, int bottom) override;
    void SetVisibility(bool visible) override { visible_ = visible; }
    void SetAlpha(float alpha) override { alpha_ = alpha; }
    void SetFailureText(const std::string& text) override { failureText_ = text; }

private:
    friend class ScreenWebViews;

    /// Pixels from the lower left.
    Rect Area() const;
    Vector2 PlaceInPage(Vector2 position) const;

    void Load(const std::string& address);
    void Take(const WebContent& content);
    std::unique_ptr<WebPage> MakeFailure(const std::string& address,
                                         const std::string& reason) const;
    void Follow(const std::string& address);
    void ScrollToPart();
    void GoBack();

    void Press(Vector2 position);
    void Drag(Vector2 position);
    void Release();
    void Turn(float steps);

    void Draw();
    /// The page that comes takes the other's place once it is laid out.
    void PreparePages();
    void TurnPage();
    void Glide();
    void HoldScroll();
    /// With room below, so that the arrow covers none of it.
    float PageHeight() const;
    void Paint();
    void DrawThumb(const Rect& area) const;
    void DrawWaiting(const Rect& area) const;
    Rect BackArrow() const;
    void DrawBackArrow() const;

    const std::string name_;
    struct {
        int left = 0, top = 0, right = 0, bottom = 0;
    } margins_;
    bool visible_ = true;
    float alpha_ = 1;
    std::string failureText_;

    std::unique_ptr<WebPage> page_;  // None: what lies below shows.
    std::unique_ptr<WebPage> next_;
    std::shared_ptr<void> load_;
    struct Visit {
        std::string address;
        Vector2 scroll;
    };
    std::vector<Visit> history_;  // Since the program's own address; the last page left is last.
    bool isReturning_ = false;    // What comes is the last of them.
    std::string part_;            // What "#part" names, until the page has been laid out.
    Ref<RenderTarget> picture_;
    bool mustPaint_ = true;

    Vector2 scroll_;  // In the page's own lengths, like the speed, which is per second.
    Vector2 speed_;
    Vector2 pressed_, last_;  // Pixels
    double lastTime_ = 0;
    bool isHeld_ = false;
    bool isTap_ = false;
};

}  // namespace Engine
