#pragma once

#include <functional>
#include <string>

#include "ui/menu/MenuRow.h"

namespace Corvane::Interface::Menu {

/// A web page inside the template "WebView", as the row for it sees it.
class IWebPage {
public:
    virtual ~IWebPage() = default;

    virtual void Init() = 0;
    virtual void SetVisibility(bool visible) = 0;
    virtual bool LoadURL(const std::string& url) = 0;
    /// A page that comes with the program.
    virtual bool LoadLocalURL(const std::string& path) = 0;
    /// Asked before each page is loaded; any thread.
    virtual void SetUrlLoading(std::function<bool(const std::string& url)> isAllowed) = 0;
};

/// A web page that takes the room below the title bar.
class WebItem : public IMenuItem {
public:
    /// With `needRequest` the host says where to go and which links may be followed.
    WebItem(std::string url, std::string name, bool isLocal, bool needRequest)
        : url_(std::move(url)),
          name_(std::move(name)),
          isLocal_(isLocal),
          needRequest_(needRequest) {}

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Open() override;
    void Close() override { page_->SetVisibility(false); }
    void Update(IMenuController& /*controller*/, Engine::Node* /*parent*/) override {}
    Interface::Control* Control() const override { return control_.Get(); }
    float Space() const override;
    std::string Name() const override { return "Web"; }
    void SetIsVisible(bool visible) override;

private:
    void OpenUrl();
    /// Any thread.
    bool OnUrlLoading(const std::string& url);

    std::string url_, name_;
    bool isLocal_, needRequest_;
    bool isVisible_ = true;
    IMenuController* controller_ = nullptr;
    Engine::Ref<Interface::Control> control_;
    IWebPage* page_ = nullptr;  // Below the control
};

}  // namespace Corvane::Interface::Menu
