#pragma once

#include "app/core/trajectories/StaticLine.h"

namespace Corvane::Kelvara2 {

/// Leads from a layer of an opened planet to its name. Points are those of its own node's space.
class InteriorLine : public StaticLine {
    ENGINE_CLASS(InteriorLine)

public:
    void DrawLine(const std::vector<Engine::Vector3>& points) { GenerateMesh(points); }
    void DrawLine(const Engine::Vector3& a, const Engine::Vector3& b) { DrawLine({a, b}); }
    /// Its own, so that it can fade alone.
    Engine::Material& LineMaterial() const { return *meshRenderer->OwnMaterial(); }

    void OnCreate() override;
};

}  // namespace Corvane::Kelvara2
