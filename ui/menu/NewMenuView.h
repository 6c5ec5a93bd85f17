#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "ui/menu/JsonMenuDescription.h"
#include "ui/menu/NewMenuTab.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Interface::Menu {

class IMenuBuilder;
class IMenuController;

/// The menu: a stack of pages that its file describes. A page slides in from the right over the one
/// before it, and back again; going back from the first page closes the menu. Pages are built when
/// they are first opened, and kept.
class NewMenuView : public Panel {
    ENGINE_CLASS(NewMenuView)

public:
    // Scene data; both may be missing.
    Engine::Ref<Control> safeZoneControl;  // Parent of the pages
    Engine::Ref<ClippingPanel> listClippingPanel;

    /// `path` is the menu's file. The page "MENU" opens with the panel.
    void Init(IMenuController& controller, IMenuBuilder& builder, const std::string& path);

    /// Without a title the page is called as the text of its name. Nothing happens during a slide.
    /// Throws when there is no such page or it can't be built; all stays as it is then.
    virtual void OpenItem(const std::string& itemName, const std::optional<std::string>& title,
                          bool immediately, bool createDefaultBar,
                          NavigationBar* titleBar = nullptr, bool isTitleUpper = false);
    /// Of the first section of the present page.
    void ScrollToRow(int row);
    void ResetContent();

    /// Null while the menu is empty.
    NewMenuTab* CurrentTab() const { return stack_.empty() ? nullptr : stack_.back().Get(); }
    bool IsListAnimating() const { return shiftAnimation_.Processing(); }

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnBackButtonPressed() override { OnBackButton(); }

protected:
    void WillOpen() override;
    void DidClose() override;

private:
    float Width() const { return Size(true).x; }
    void PlaceShadow();
    const Json& SectionsOf(const std::string& itemName) const;
    void BuildPage(const std::string& itemName, NavigationBar* titleBar, bool createDefaultBar);
    void AddChild(const std::string& name, Control& content, NavigationBar* titleBar,
                  bool createDefaultBar);
    void StartSlide(float from, float to);
    void SetShift(float value);
    void EndOpening();
    void EndReturn();
    void OnBackButton();

    std::optional<JsonMenuDescription> description_;
    IMenuController* controller_ = nullptr;
    IMenuBuilder* builder_ = nullptr;
    std::vector<Engine::Ref<NewMenuTab>> stack_;           // The last one is shown.
    std::map<std::string, Engine::Ref<NewMenuTab>> tabs_;  // All that were built
    MathLib::AnimatedFloat shiftAnimation_;                // 0: the left tab is in its place
    Engine::Ref<NewMenuTab> leftTab_, rightTab_;           // While they slide
};

}  // namespace Corvane::Interface::Menu
