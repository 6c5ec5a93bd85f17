#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// Prints what the controls below its node report, such as "Switcher: on", and shows the last line.
class DemoReports : public Engine::Component {
    ENGINE_CLASS(DemoReports)

public:
    void Say(const std::string& text);

    void OnCreate() override;

private:
    void FollowButtons();
    void FollowSliders();
    void FollowSpinners();
    void FollowTexts();

    Engine::Ref<SpriteText> line_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface
