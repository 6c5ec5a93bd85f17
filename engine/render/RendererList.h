#pragma once

#include <vector>

/// All enabled renderers on active nodes.
namespace Engine {

class MeshRenderer;

namespace RendererList {

void Add(MeshRenderer& renderer);
void Remove(MeshRenderer& renderer);

/// Depth first through the trees of all scenes.
const std::vector<MeshRenderer*>& InTreeOrder();

}  // namespace RendererList

}  // namespace Engine
