#include "app/core/startup/StartFailure.h"

#include "engine/assets/Scenes.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "foundation/threads/Dispatcher.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2::LoadingScreen {

constexpr const char* SceneName = "StartFailure";

void ShowStartFailure(const std::string& reason) {
    Engine::Log::Error("The program can't start: " + reason);
    Dispatcher::Instance()->Ensure();
    // Later: the scene that failed may just be coming to life.
    Dispatcher::Add([reason] {
        if (Engine::Scene::Find(SceneName) || !Engine::Scenes::Load(SceneName))
            return;
        if (const Engine::Node* node = Engine::Node::FindGlobal("StartFailure/Reason"))
            node->Get<Interface::SpriteText>()->SetText(reason);
    });
}

void GiveUp(Engine::Scene& scene, const std::string& reason) {
    for (Engine::Node* root : scene.Roots())
        root->SetActive(false);
    ShowStartFailure(reason);
}

}  // namespace Corvane::Kelvara2::LoadingScreen
