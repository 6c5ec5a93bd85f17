/*
 * Declares a control that also serves as the main screen, so that the scene can reach it through
 * IMainScreen while the engine runs it as a component. Orrery mode is handed on to the member that
 * restores and updates it.
 */
#pragma once

#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/OrreryView.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/TextButton.h"

namespace Corvane::Kelvara2 {

/// A simple main screen: two lines of text, and buttons that fly to the planets.
class MainScreenStandIn : public Interface::Control, public IMainScreen {
    ENGINE_CLASS(MainScreenStandIn)
public:
    Engine::Node* RootNode() override { return GetNode(); }
    // There are no panels here, so there is nothing to close.
    bool CloseAll() override { return false; }
    void OnClick(Engine::Vector2 position) override;
    void SetOrreryMode(bool on, bool immediately) override { orrery_.Set(on, immediately); }

    void OnStart() override;
    void OnFrame() override;
    void OnLayout() override;

private:
    void AddButton(const std::string& text, std::function<void()> action);
    void UpdateTexts();

    Engine::Ref<Interface::SpriteText> view_, time_;
    // In the order they were added, which is the order OnLayout places them in.
    std::vector<Engine::Ref<Interface::TextButton>> buttons_;
    std::vector<Engine::Subscription> subscriptions_;
    OrreryView orrery_;
};

}  // namespace Corvane::Kelvara2
