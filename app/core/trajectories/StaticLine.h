#pragma once

#include <vector>

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"
#include "sky/render/lines/LineStrip.h"

namespace Corvane::Kelvara2 {

/// A line through fixed points of the node's space, with a colour for each.
class StaticLine : public Engine::Component {
    ENGINE_CLASS(StaticLine)
public:
    Engine::Ref<Engine::Material> material;
    float lineWidth = 10;  // for derived classes and their shaders
    /// Repeated along the points.
    std::vector<Engine::Color> lineColors{Engine::Color::White, {1, 0, 0, 1}};
    /// Whether the last point is joined with the first.
    bool cyclic = true;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;

    virtual void GenerateMesh(const std::vector<Engine::Vector3>& pos);
    const Sky::LineStrip& Strip() const { return strip_; }

    void OnCreate() override;

private:
    void SetColors(Engine::Mesh& mesh, int points);

    Sky::LineStrip strip_;
    std::vector<Engine::Color> colors_;
};

}  // namespace Corvane::Kelvara2
