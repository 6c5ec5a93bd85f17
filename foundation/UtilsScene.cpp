#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"

namespace Utils {

using Engine::Node;

void SetLayerRecursively(Node* obj, int newLayer) {
    UpdateTransformRecursively(obj, [newLayer](Node& node) { node.SetLayer(newLayer); });
}

Node* FindChildRecursively(const Node* tr, std::string_view name) {
    return tr ? tr->FindDescendant(name) : nullptr;
}

void UpdateTransformRecursively(Node* currentTransform,
                                const std::function<void(Node&)>& transformAction) {
    if (!currentTransform || !transformAction)
        return;
    transformAction(*currentTransform);
    for (int i = 0; i < currentTransform->ChildCount(); ++i)
        UpdateTransformRecursively(currentTransform->Child(i), transformAction);
}

std::string GetSceneObjectPath(const Node& node) {
    return node.Path();
}

Engine::Ref<Engine::Template> LoadTemplate(const std::string& templateName) {
    const auto found = Engine::Resources::Load<Engine::Template>(templateName);
    if (!found)
        Engine::Log::Error("Utils.CreateComponent: there is no template " + templateName);
    return found;
}

void PostNativeNotification(std::string_view) {}

}  // namespace Utils
