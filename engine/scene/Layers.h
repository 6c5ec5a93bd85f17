#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The 32 layers of nodes. Their names stand in content/layers.json.
namespace Engine::Layers {

/// -1 when there is no layer of this name.
int Number(std::string_view name);
/// Empty when the layer has no name.
std::string Name(int layer);
/// One bit for the layer; 0 when there is none of this name.
std::uint32_t Mask(std::string_view name);

}  // namespace Engine::Layers
