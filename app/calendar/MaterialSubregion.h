#pragma once

#include <utility>

#include "engine/math/Rect.h"
#include "engine/render/Material.h"

namespace Corvane::Kelvara2 {

/// A rectangle of a material's texture, such as one icon of a sheet.
struct MaterialSubregion {
    Engine::Ref<Engine::Material> Material;
    Engine::Rect Rect;

    MaterialSubregion(Engine::Ref<Engine::Material> material, Engine::Rect rect)
        : Material(std::move(material)), Rect(rect) {}
    MaterialSubregion(Engine::Ref<Engine::Material> material, float x, float y, float width,
                      float height)
        : MaterialSubregion(std::move(material), Engine::Rect{x, y, width, height}) {}
};

}  // namespace Corvane::Kelvara2
