/*
 * Names the kinds of loadable resources and maps engine asset types to them at compile time, so a
 * template can get the kind from its type parameter.
 */
#pragma once

#include "engine/assets/Template.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"

namespace Corvane {

/// What can be loaded. A component template is a `SceneObject`.
enum class ResourceKind { None, Mesh, Texture, Material, SceneObject, MeshAndMaterial };

// The fallback for types without a specialization. Matching is exact, so a class derived from
// Texture gives None too.
template <class T>
inline constexpr ResourceKind KindOf = ResourceKind::None;
template <>
inline constexpr ResourceKind KindOf<Engine::Mesh> = ResourceKind::Mesh;
template <>
inline constexpr ResourceKind KindOf<Engine::Texture> = ResourceKind::Texture;
template <>
inline constexpr ResourceKind KindOf<Engine::Material> = ResourceKind::Material;
template <>
inline constexpr ResourceKind KindOf<Engine::Template> = ResourceKind::SceneObject;

}  // namespace Corvane
