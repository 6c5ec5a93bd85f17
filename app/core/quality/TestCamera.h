#pragma once

#include <vector>

#include "engine/assets/Template.h"
#include "engine/render/Camera.h"
#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

/// A screen to see how long copies of templates take: one button copies the template ten times, the
/// other copies a copy.
class TestCamera : public Interface::Control {
    ENGINE_CLASS(TestCamera)
public:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void CopyTemplate();
    void CopyNode();
    void Keep(Engine::Node* copy);

    Engine::Ref<Interface::Button> btnInstantiateResource_, btnInstantiateSceneObject_;
    Engine::Ref<Engine::Template> resLoaded_;
    std::vector<Engine::Ref<Engine::Node>> go_;
    Engine::Ref<Engine::Camera> testCamera_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
