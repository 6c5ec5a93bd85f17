#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"

namespace Corvane::Sky {
class BaseSolarObject;
}

namespace Corvane::Kelvara2 {

/// The asteroids between Mars and Jupiter: one mesh, whose shaders move each of them along its
/// orbit. In the orrery the belt keeps its place between both planets. Lengths are astronomical
/// units here and Earth radii in the shaders.
class Belt : public Engine::Component {
    ENGINE_CLASS(Belt)
public:
    int N = 2000;
    double MinRadius = 2.5, MaxRadius = 3.6;
    double yVariance = 0.3;
    // The planets on both sides, with the radii of their orbits
    std::string smallName = "Mars", bigName = "Jupiter";
    double smallRadius = 1.523679, bigRadius = 5.204267;

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    struct Edges {
        double inner, outer;
    };

    Engine::Ref<Engine::Mesh> MakeMesh() const;
    Edges ScaledEdges() const;
    /// So large that the belt is never left out.
    void SetMeshBounds(double maxRadius);

    double MeanRadius = 0;
    // Places of both edges between the planets' orbits, which are 0 and 1
    double minRelative = 0, maxRelative = 0;
    Sky::BaseSolarObject *smallBase = nullptr, *bigBase = nullptr;
    Engine::Ref<Engine::Material> pointMaterial, stoneMaterial;
    Engine::Ref<Engine::Mesh> mesh_;  // null on a node that brought its own
};

}  // namespace Corvane::Kelvara2
