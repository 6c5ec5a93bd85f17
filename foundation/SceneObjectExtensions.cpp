#include "foundation/SceneObjectExtensions.h"

#include "foundation/Utils.h"

namespace SceneObjectExtensions {

void SetLayerRecursively(Engine::Node* node, int layer) {
    Utils::SetLayerRecursively(node, layer);
}

std::string FullName(const Engine::Node& node) {
    return node.Path().substr(1);
}

}  // namespace SceneObjectExtensions
