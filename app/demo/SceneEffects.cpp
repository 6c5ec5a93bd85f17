#include "app/demo/SceneEffects.h"

#include "app/core/camera/BloomEffect.h"
#include "app/core/camera/BlurEffect.h"
#include "app/core/camera/CamerasEffectsManager.h"
#include "app/core/camera/ToneMappingEffect.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

CamerasEffectsManager& AddSceneEffects(std::initializer_list<Engine::Camera*> cameras) {
    Engine::Node* node = Engine::Node::Create("CamerasEffects");
    node->SetActive(false);
    auto* output = node->Add<Engine::Camera>();
    output->SetDepth(1);
    output->SetClear(Engine::ClearMode::Nothing);
    output->SetCullingMask(0);
    node->Add<BloomEffect>();
    node->Add<ToneMappingEffect>();
    node->Add<BlurEffect>();
    auto* manager = node->Add<CamerasEffectsManager>();
    for (Engine::Camera* camera : cameras)
        if (camera)
            manager->AddMainCamera(*camera);
    node->SetActive(true);
    return *manager;
}

}  // namespace Corvane::Kelvara2
