/*
 * Opens and closes scenes in the list that `Life` owns, and looks them up. A scene enters the list
 * before its nodes are attached, so their hooks can already find it. Closing ends the nodes first
 * and frees the scene last, after which references to it are invalid.
 */
#include "engine/scene/Scene.h"

#include "engine/runtime/TimeState.h"
#include "engine/scene/Life.h"
#include "engine/scene/Node.h"

namespace Engine {

Scene& Scene::Open(std::string name, const std::vector<Node*>& roots) {
    Life& life = Life::Current();
    life.scenes_.push_back(std::unique_ptr<Scene>(new Scene(std::move(name))));
    Scene& scene = *life.scenes_.back();
    TimeState::Current().SceneLoaded();
    Node::Attach(roots, scene);
    return scene;
}

void Scene::Close(Scene& scene) {
    Life& life = Life::Current();
    // Compares addresses only, because a hook may have freed the scene by the second call.
    const auto isOpen = [&] {
        return std::ranges::any_of(life.scenes_,
                                   [&](const auto& open) { return open.get() == &scene; });
    };
    if (isOpen())
        life.EndNodes(std::vector<Node*>(scene.roots_));
    if (!isOpen())
        return;  // A hook has closed it.
    // Nodes that its own hooks have made in it belong to the next one.
    for (Node* root : std::exchange(scene.roots_, {}))
        root->LinkTo(nullptr, &life.surviving_);
    std::erase_if(life.scenes_, [&](const auto& open) { return open.get() == &scene; });
}

std::vector<Scene*> Scene::All() {
    Life& life = Life::Current();
    std::vector<Scene*> all;
    for (const auto& scene : life.scenes_)
        all.push_back(scene.get());
    all.push_back(&life.surviving_);
    return all;
}

Scene* Scene::Find(std::string_view name) {
    for (const auto& scene : Life::Current().scenes_) {
        if (scene->name_ == name)
            return scene.get();
    }
    return nullptr;
}

Scene& Scene::Active() {
    Life& life = Life::Current();
    // The scene that has been open longest; with none open, new roots go to the surviving one.
    return life.scenes_.empty() ? life.surviving_ : *life.scenes_.front();
}

}  // namespace Engine
