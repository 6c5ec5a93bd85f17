#pragma once

#include "app/screens/docks/SelectionControl.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"

namespace Corvane::Kelvara2 {

/// Drives a selection control alone, with spheres as its items: `./run --scene DockDemo`. Drag the
/// strips; C folds the items, O unfolds them.
class TestInterface : public Interface::Control {
    ENGINE_CLASS(TestInterface)

public:
    Engine::Ref<Engine::Camera> interfaceCamera;
    Engine::Ref<SelectionControl> selectionControl;
    Engine::Ref<Engine::Material> material;
    Engine::Ref<Engine::AudioClip> clip;
    Engine::Ref<Engine::AudioSource> audioSource;

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    Engine::Subscription arrows_;
};

}  // namespace Corvane::Kelvara2
