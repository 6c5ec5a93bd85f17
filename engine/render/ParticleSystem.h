#pragma once

#include <vector>

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/math/Random.h"
#include "engine/math/Vector3.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Small pictures that fly off in a cone about the node's z, always face the camera and fade out.
/// All values may change at any time; new particles take them over. A node that is switched off has
/// none. Draws through a `MeshRenderer` that it adds to its node.
class ParticleSystem : public Component {
    ENGINE_CLASS(ParticleSystem)

public:
    float StartSpeed = 1;  // Units a second
    float StartSize = 0.1f;
    Engine::Color StartColor = Engine::Color::White;
    float EmissionRate = 10;  // Particles a second
    int MaxParticles = 1000;

    float LifeTime = 1;      // Seconds
    float ConeAngle = 25;    // Degrees from the axis
    bool WorldSpace = true;  // Particles stay behind when the node moves.
    Ref<Engine::Material> Material;

    int Count() const { return static_cast<int>(particles_.size()); }

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnWillRender(Camera& camera) override;

private:
    struct Particle {
        Vector3 position;
        Vector3 velocity;
        float size;
        Engine::Color color;
        float age;
    };

    void Emit();

    std::vector<Particle> particles_;
    float due_ = 0;  // Particles, with the part of the next one
    SeededRandom random_{1};
    Ref<Mesh> mesh_;
};

}  // namespace Engine
