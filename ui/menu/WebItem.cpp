/*
 * Shows one web page as a row and has its links checked. Init finds the page in the template and
 * hooks OnUrlLoading into it; Open then shows and loads it. With needRequest_ the host supplies
 * the address and is asked about what the page wants to load; when it answers no, that load is
 * stopped and the host's present address is opened instead.
 */
#include "ui/menu/WebItem.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/threads/Dispatcher.h"
#include "ui/menu/IMenuBuilder.h"

namespace Corvane::Interface::Menu {

namespace {

// Depth first, the node itself before its children, so the first match in tree order wins; null
// when there is none.
IWebPage* FindPage(const Engine::Node& node) {
    if (auto* page = dynamic_cast<IWebPage*>(Control::GetComponent(&node)))
        return page;
    for (int i = 0; i < node.ChildCount(); ++i)
        if (IWebPage* page = FindPage(*node.Child(i)))
            return page;
    return nullptr;
}

}  // namespace

void WebItem::Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) {
    constexpr const char* Path = "Templates/Interface/WebView";
    controller_ = &controller;
    control_ = builder.CreateWithFullPath<Interface::Control>(Path, parent, true);
    control_->GetNode()->SetActive(false);
    page_ = FindPage(*control_->GetNode());
    if (!page_)
        throw Engine::ArgumentError(fmt::format("{} has no web page", Path));
    page_->Init();
    page_->SetVisibility(false);
    page_->SetUrlLoading([this](const std::string& url) { return OnUrlLoading(url); });
}

void WebItem::Open() {
    page_->SetVisibility(isVisible_);
    if (isVisible_)
        OpenUrl();
}

// Hiding takes effect at once, while showing waits for the next Open.
void WebItem::SetIsVisible(bool visible) {
    isVisible_ = visible;
    if (!visible)
        page_->SetVisibility(false);
}

void WebItem::OpenUrl() {
    try {
        const std::string address = needRequest_ ? controller_->GetString(name_) : url_;
        if (isLocal_)
            page_->LoadLocalURL(address);
        else
            page_->LoadURL(address);
    } catch (...) {
        Engine::Log::Error("WebMenuItem: Can't parse url: " + CurrentExceptionText("\n"));
    }
}

bool WebItem::OnUrlLoading(const std::string& url) {
    if (!needRequest_)
        return true;
    try {
        if (controller_->PerformResultAction(name_, url))
            return true;
    } catch (...) {
        Engine::Log::Error("MenuItem.OnUrlLoading: can't PerformResultAction: " + url);
        return true;
    }
    // Posted rather than called here, because this may be any thread and the page is still waiting
    // for the answer about the refused load.
    Dispatcher::Add([this, control = control_] {
        if (control)  // It lives as long as this row.
            OpenUrl();
    });
    return false;
}

// Points, not pixels: a height of 1200 at a scale of 2, less borders of 50 and 10, gives 540.
float WebItem::Space() const {
    const auto* list = control_->parent();
    if (!isVisible_ || !list)
        return 0;
    // All that the title bar leaves.
    return static_cast<float>(Engine::Screen::Height()) / control_->PixelScale() -
           list->BorderMin.y - list->BorderMax.y;
}

}  // namespace Corvane::Interface::Menu
