#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/screens/main_screen/InterfaceScript.h"
#include "ui/menu/IMenuController.h"
#include "ui/menu/NewMenuView.h"

namespace Corvane::Kelvara2 {

/// What the rows of the menu do in this program: its settings, each stored as soon as it changes,
/// and its actions, all by the names that the menu's file uses. It stands on the menu's node.
///
/// A new setting is a line in `MakeSettings`, a new action one in `MakeActions`.
class MenuController : public Engine::Component, public Interface::Menu::IMenuController {
    ENGINE_CLASS(MenuController)

public:
    using Parameter = std::optional<std::string>;

    /// Loads the menu and joins the two. Called before the menu opens for the first time.
    static void CreateMenu(InterfaceScript& screen);
    /// "menu.json" in the packaged data.
    static std::string MenuPath();

    // IMenuController
    Engine::Event<>& OrientationChanged() override { return screen_->OrientationChanged; }
    bool IsItemEnabled(const std::string& name) override;
    /// A row is there once it does its whole job: most areas of the program come with a template.
    bool IsItemVisible(const std::string& name) override;
    std::optional<bool> ItemHasSeparator(const std::string& /*name*/) override { return {}; }
    void PlayClick() override;
    void PerformAction(const std::string& name, const Parameter& parameter) override;
    bool PerformResultAction(const std::string&, const std::string&) override { return true; }
    bool GetBoolean(const std::string& name) override;
    void SetBoolean(const std::string& name, bool value) override;
    std::string GetString(const std::string& name) override;
    void SetString(const std::string& name, const std::string& value) override;
    float GetFloat(const std::string& /*name*/) override { return 0; }
    void SetFloat(const std::string& /*name*/, float /*value*/) override {}
    FloatRange GetFloatRange(const std::string& /*name*/) override { return {}; }
    void SetFloatRange(const std::string& /*name*/, const FloatRange& /*value*/) override {}
    float DefaultItemHeight() const override { return 48; }
    float DefaultSectionHeaderHeight() const override { return 28; }
    bool UseDefaultRootTitleBar() const override { return true; }
    std::string GetMenuSectionHeaderPath() const override { return "Header"; }

private:
    template <class T>
    struct MenuParameter {
        std::function<T()> Getter;
        std::function<void(const T&)> Setter;
    };

    void MakeSettings();
    void AddSwitch(const std::string& name, bool& state, const std::string& event,
                   std::function<void()> whenChanged = {});
    void AddUnits(const std::string& name, bool& state, const std::string& other);
    void MakeActions();
    void WriteToUs();

    Engine::Ref<InterfaceScript> screen_;
    Engine::Ref<Interface::Menu::NewMenuView> menu_;
    std::map<std::string, MenuParameter<bool>> booleans_;
    std::map<std::string, MenuParameter<std::string>> strings_;
    std::map<std::string, std::function<void(const Parameter&)>> actions_;
    Engine::Subscription mailFinished_;
};

}  // namespace Corvane::Kelvara2
