#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Gradient.h"
#include "engine/render/Texture2D.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Holds a scene's lighting colours and bakes them into a ramp for shaders. No scene of this
/// program has one.
class ColorSettings : public Engine::Component {
    ENGINE_CLASS(ColorSettings)
public:
    Engine::Gradient lightingColor;
    static Engine::Ref<Engine::Texture2D>& lightingLut();

    void RegenerateLightingLut();
};

}  // namespace Corvane::Sky
