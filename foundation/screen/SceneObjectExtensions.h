#pragma once

#include <string>

#include "engine/math/Rect.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"

/// What the engine's nodes lack.
namespace SceneObjectExtensions {

/// Of the node and everything below it.
void SetLayerRecursively(Engine::Node* node, int layer);

/// "Root/Child/Name"
std::string FullName(const Engine::Node& node);

/// Where the node's renderer appears on the camera's picture, in pixels, grown by a border and cut
/// off at the edges.
Engine::Rect GetObjectScreenRect(const Engine::Node& node, const Engine::Camera& cam, float border);

}  // namespace SceneObjectExtensions
