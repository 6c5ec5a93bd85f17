#include "ui/web/OldAndroidWebViewImpl.h"

#include "engine/bridge/Bridge.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Screen.h"
#include "ui/texts/Localization.h"

namespace Corvane::Interface {

namespace {

struct Live {
    std::mutex mutex;  // Devices report pages from threads of their own.
    std::vector<OldAndroidWebViewImpl*> views;
};

Live& Instances() {
    static Live& live = *new Live;
    return live;
}

}  // namespace

OldAndroidWebViewImpl::OldAndroidWebViewImpl(const std::string& id) : id_(id) {
    {
        const std::scoped_lock lock(Instances().mutex);
        Instances().views.push_back(this);
    }
    auto& views = Engine::Bridge::Current().WebViews();
    views.SetPageFilter(&OnPageLoad);
    view_ = views.Make(id);
    if (!view_)
        return;
    view_->SetVisibility(false);
    view_->SetFailureText(Localization::Localize("WEB_PAGE_UNAVAILABLE"));
}

OldAndroidWebViewImpl::~OldAndroidWebViewImpl() {
    Destroy();
}

void OldAndroidWebViewImpl::Destroy() {
    view_ = nullptr;
    const std::scoped_lock lock(Instances().mutex);
    std::erase(Instances().views, this);
}

void OldAndroidWebViewImpl::SetMessageLoaded(MessageHandler handler) {
    const std::scoped_lock lock(Instances().mutex);
    messageLoaded_ = std::move(handler);
}

bool OldAndroidWebViewImpl::OnPageLoad(const std::string& id, const std::string& url) {
    MessageHandler handler;
    {
        const std::scoped_lock lock(Instances().mutex);
        const auto& views = Instances().views;
        const auto view = std::ranges::find(views, id, &OldAndroidWebViewImpl::id_);
        if (view == views.end())
            return false;
        handler = (*view)->messageLoaded_;
    }
    return !handler || handler(id, url);
}

bool OldAndroidWebViewImpl::Load(const std::string& url) {
    if (!view_)
        return false;
    view_->LoadUrl(url);
    return true;
}

bool OldAndroidWebViewImpl::LoadHTML(const std::string& html) {
    const auto file = Engine::Application::PersistentDataPath() / "tmp.html";
    Engine::Files::WriteAtomically(file, html);
    return Load("file://" + file.string());
}

void OldAndroidWebViewImpl::SetFrame(const Engine::Rect& frame) {
    if (frame == frame_ || !view_)
        return;
    frame_ = frame;
    const auto cut = [](float pixels) { return static_cast<int>(pixels); };
    view_->SetMargins(cut(frame.x), cut(frame.y),
                      cut(static_cast<float>(Engine::Screen::Width()) - frame.xMax()),
                      cut(static_cast<float>(Engine::Screen::Height()) - frame.yMax()));
}

void OldAndroidWebViewImpl::SetVisible(bool visible) {
    if (!view_)
        return;
    visible_ = visible;
    view_->SetVisibility(visible);
}

void OldAndroidWebViewImpl::SetAlpha(float alpha) {
    if (!view_)
        return;
    alpha_ = alpha;
    view_->SetAlpha(alpha);
}

}  // namespace Corvane::Interface
