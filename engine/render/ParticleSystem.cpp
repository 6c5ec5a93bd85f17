/*
 * Simulates particles on the processor and shows them as one mesh of camera-facing quads. OnEnable
 * starts empty and sets up the mesh, filter and renderer; OnFrame ages, removes and emits
 * particles; OnWillRender rebuilds the mesh for the camera that is about to draw. Particles are
 * kept in world coordinates or the node's own, as WorldSpace says, but the mesh is always in the
 * node's own.
 */
#include "engine/render/ParticleSystem.h"

#include <cmath>

#include "engine/render/Camera.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(ParticleSystem, "ParticleSystem")

void ParticleSystem::Describe(ClassBuilder<ParticleSystem>& c) {
    c.Field("startSpeed", &ParticleSystem::StartSpeed)
        .Field("startSize", &ParticleSystem::StartSize)
        .Field("startColor", &ParticleSystem::StartColor)
        .Field("emissionRate", &ParticleSystem::EmissionRate)
        .Field("maxParticles", &ParticleSystem::MaxParticles)
        .Field("lifeTime", &ParticleSystem::LifeTime)
        .Field("coneAngle", &ParticleSystem::ConeAngle)
        .Field("worldSpace", &ParticleSystem::WorldSpace)
        .Field("material", &ParticleSystem::Material);
}

void ParticleSystem::OnEnable() {
    particles_.clear();
    due_ = 0;
    // Enabling again starts without particles but keeps the mesh that was made the first time.
    if (mesh_)
        return;
    mesh_ = Make<Mesh>();
    mesh_->MarkDynamic();
    // Where the particles are is only known once a camera looks at them.
    mesh_->SetBounds(Bounds::Infinite());
    // A copy of a live node brings them along.
    Node& node = *GetNode();
    // The mesh is set on a filter that was already there as well, so that it shows this system's
    // particles.
    auto* filter = node.Get<MeshFilter>();
    (filter ? filter : node.Add<MeshFilter>())->SetSharedMesh(mesh_);
    if (!node.Get<MeshRenderer>())
        node.Add<MeshRenderer>();
}

void ParticleSystem::OnFrame() {
    const float time = Time::Delta();
    // Old particles move and expire before new ones come, so a new one is first shown at its
    // origin with age 0.
    for (Particle& particle : particles_) {
        particle.age += time;
        particle.position += particle.velocity * time;
    }
    std::erase_if(particles_, [this](const Particle& p) { return p.age >= LifeTime; });
    // The fraction is carried over: 10 a second at 0.016 s adds 0.16 a frame, so the seventh frame
    // reaches 1.12, emits one and keeps 0.12. The limit stops a long frame from owing more than
    // MaxParticles.
    due_ = std::min(due_ + EmissionRate * time, static_cast<float>(std::max(0, MaxParticles)));
    for (; due_ >= 1; --due_) {
        // When the system is full the due particle is dropped, not saved up, so no burst follows
        // once places become free.
        if (Count() < MaxParticles)
            Emit();
    }
}

void ParticleSystem::Emit() {
    // Evenly over the cone's cap.
    const float edge = std::cos(ConeAngle * Math::DegToRad);
    const auto random = [this] { return static_cast<float>(random_.NextDouble()); };
    // Equal steps in z cover equal areas of a sphere, so an even z gives an even spread. At 25
    // degrees edge is about 0.906; a random 0.5 gives z = 0.953 and side = 0.30.
    const float z = Math::LerpUnclamped(edge, 1, random());
    // Rounding could bring z just above 1; the limit keeps the root from becoming NaN.
    const float side = std::sqrt(std::max(0.0f, 1 - z * z));
    const float turn = 2 * Math::Pi * random();
    const Vector3 direction{side * std::cos(turn), side * std::sin(turn), z};
    const Node& node = *GetNode();
    const Vector3 origin = WorldSpace ? node.Position() : Vector3{};
    const Vector3 way = WorldSpace ? node.TransformDirection(direction) : direction;
    particles_.push_back({origin, way * StartSpeed, StartSize, StartColor, 0});
}

// Two triangles for each particle, turned towards this camera.
void ParticleSystem::OnWillRender(Camera& camera) {
    const Node& node = *GetNode();
    const Node& viewer = *camera.GetNode();
    // The camera's axes are brought into the node's coordinates, because the node's own transform
    // is applied to the mesh when it is drawn.
    const Vector3 right = node.InverseTransformDirection(viewer.TransformDirection(Vector3::Right));
    const Vector3 up = node.InverseTransformDirection(viewer.TransformDirection(Vector3::Up));
    // In the world sizes are the world's, too, however small the node is.
    const float scale = WorldSpace ? std::max(node.LossyScale().x, 1e-12f) : 1;
    std::vector<Vector3> vertices;
    std::vector<Color> colors;
    std::vector<Vector2> uv;
    std::vector<int> triangles;
    for (const Particle& p : particles_) {
        const Vector3 middle = WorldSpace ? node.InverseTransformPoint(p.position) : p.position;
        // Fades in a straight line: after a quarter of LifeTime, 0.75 of the alpha is left.
        const Color color = p.color.WithAlpha(p.color.a * (1 - p.age / LifeTime));
        const int first = static_cast<int>(vertices.size());
        for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 0}, Vector2{1, 1}}) {
            vertices.push_back(middle + (right * (corner.x - 0.5f) + up * (corner.y - 0.5f)) *
                                            (p.size / scale));
            colors.push_back(color);
            uv.push_back(corner);
        }
        // The second particle starts at vertex 4 and gets the triangles 4, 5, 6 and 6, 5, 7; both
        // share the edge between corners 1 and 2.
        for (const int corner : {0, 1, 2, 2, 1, 3})
            triangles.push_back(first + corner);
    }
    mesh_->SetVertices(std::move(vertices));
    mesh_->SetColors(std::move(colors));
    mesh_->SetUv(std::move(uv));
    mesh_->SetTriangles(std::move(triangles));
    // Set at each rendering, so a changed Material shows without further steps.
    GetNode()->Get<MeshRenderer>()->SetSharedMaterial(Material);
}

}  // namespace Engine
