#pragma once

#include <string>

#include "engine/scene/Node.h"

/// What the engine's nodes lack.
namespace SceneObjectExtensions {

/// Of the node and everything below it.
void SetLayerRecursively(Engine::Node* node, int layer);

/// "Root/Child/Name"
std::string FullName(const Engine::Node& node);

}  // namespace SceneObjectExtensions
