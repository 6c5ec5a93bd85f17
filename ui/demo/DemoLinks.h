#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/CheckBox.h"

namespace Corvane::Interface {

/// Draws where fingers find the links of the text on its node, while the check box is on.
class DemoLinks : public Engine::Component {
    ENGINE_CLASS(DemoLinks)

public:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Show(bool on);
    void AddFrame(SpriteText& text, const Engine::Rect& frame);

    Engine::Ref<CheckBox> switch_;
    Engine::Subscription clicked_;
    std::vector<Engine::Ref<Engine::Node>> frames_;
    std::string framedText_;  // With its line breaks
};

}  // namespace Corvane::Interface
