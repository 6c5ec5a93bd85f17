#pragma once

#include <functional>
#include <string>

#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/PanelManager.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// The buttons of the page of panels: each opens a panel or asks with an alert, whose answer it
/// shows.
class DemoPanels : public Engine::Component {
    ENGINE_CLASS(DemoPanels)

public:
    void OnCreate() override;

private:
    void OnClick(const std::string& button, std::function<void()> action);
    void AddPanels();
    void AddAlerts();
    void Answer(const std::string& answer);

    Engine::Ref<SpriteText> answer_;
    Engine::Ref<PanelManager> panels_;
    Engine::Ref<AlertManager> alerts_;
};

}  // namespace Corvane::Interface
