#pragma once

namespace Engine {

class Node;

/// Nodes with a simple mesh and a renderer, as roots of the active scene.
namespace Primitives {

/// Radius 1, white, lit.
Node* Sphere();

}  // namespace Primitives

}  // namespace Engine
