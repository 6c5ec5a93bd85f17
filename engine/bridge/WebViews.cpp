#include "engine/bridge/WebViews.h"

#include "engine/gui/ScreenWebView.h"
#include "engine/gui/ScreenWebViews.h"

namespace Engine::Android {

std::unique_ptr<WebView> WebViews::Make(const std::string& name) {
    return std::make_unique<ScreenWebView>(name);
}

void WebViews::SetPageFilter(PageFilter filter) {
    ScreenWebViews::Current().SetPageFilter(std::move(filter));
}

}  // namespace Engine::Android
