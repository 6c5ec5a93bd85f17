#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Engine::Android {

/// A web page that floats over the picture. It goes when this object does.
class WebView {
public:
    virtual ~WebView() = default;

    virtual void LoadUrl(const std::string& url) = 0;
    /// Pixels from the sides of the screen.
    virtual void SetMargins(int left, int top, int right, int bottom) = 0;
    virtual void SetVisibility(bool visible) = 0;
    virtual void SetAlpha(float alpha) = 0;
    /// Stands in place of what can't be shown. Devices have their own words.
    virtual void SetFailureText(const std::string& text) { (void)text; }
};

/// A desktop shows the pages itself, see `ScreenWebView`.
class WebViews {
public:
    /// Asked before a page is loaded; false keeps it from loading. Any thread.
    using PageFilter = std::function<bool(const std::string& name, const std::string& url)>;

    virtual ~WebViews() = default;

    /// Null when there are none.
    virtual std::unique_ptr<WebView> Make(const std::string& name);
    /// One for all views.
    virtual void SetPageFilter(PageFilter filter);
};

}  // namespace Engine::Android
