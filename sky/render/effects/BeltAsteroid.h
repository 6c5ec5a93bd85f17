#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/render/Sprite.h"

namespace Corvane::Sky::Vexa {

/// One look of an asteroid: its colours and how far its ground rises towards the viewer.
struct BeltAsteroidVariant {
    ENGINE_CLASS(BeltAsteroidVariant)

    Engine::Ref<Engine::Sprite> MainTex, HeightTex;
};

/// Angles in radians, speeds in radians a second, lengths in the belt's own units.
struct BeltAsteroid {
    Engine::Ref<Engine::Sprite> MainTex, HeightTex;
    Engine::Color Color = Engine::Color::White;
    float Radius = 0, Height = 0;
    float Angle = 0, Spin = 0;  // of its picture
    float OrbitAngle = 0, OrbitSpeed = 0, OrbitDistance = 0;

    void CopyFrom(const BeltAsteroid& other) { *this = other; }
};

}  // namespace Corvane::Sky::Vexa
