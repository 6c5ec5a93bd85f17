/*
 * Turns a list of points into a strip mesh with repeating colours. `OnCreate` must run first, as
 * it provides the renderer, the filter and the mesh that `GenerateMesh` fills. The strip and the
 * colours are kept between calls and used again.
 */
#include "app/core/trajectories/StaticLine.h"

#include "engine/scene/Node.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Kelvara2::StaticLine, "Corvane.Kelvara2.StaticLine")

namespace Corvane::Kelvara2 {

void StaticLine::Describe(Engine::ClassBuilder<StaticLine>& c) {
    c.Field("material", &StaticLine::material)
        .Field("lineWidth", &StaticLine::lineWidth)
        .Field("lineColors", &StaticLine::lineColors)
        .Field("cyclic", &StaticLine::cyclic);
}

void StaticLine::OnCreate() {
    meshRenderer = Sky::Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    meshRenderer->SetSharedMaterial(material);
    meshFilter = Sky::Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    meshFilter->SetOwnMesh(Engine::Make<Engine::Mesh>());
}

void StaticLine::GenerateMesh(const std::vector<Engine::Vector3>& pos) {
    const int count = static_cast<int>(pos.size());
    // An empty list leaves the former line in the mesh.
    if (count == 0)
        return;
    strip_.MakeRoom(count);
    for (int i = 0; i < count; ++i)
        strip_.SetPoint(i, pos[static_cast<size_t>(i)]);
    // A single point has nothing to be joined with. Only an open line gets marks, 1 at its start
    // and -1 at its end.
    if (count > 1) {
        strip_.Connect(count, cyclic);
        if (!cyclic) {
            strip_.SetMark(0, 1);
            strip_.SetMark(count - 1, -1);
        }
    }
    Engine::Mesh& mesh = *meshFilter->OwnMesh();
    strip_.GiveTo(mesh, count);
    SetColors(mesh, count);
}

void StaticLine::SetColors(Engine::Mesh& mesh, int points) {
    const auto count = static_cast<size_t>(4 * points);
    // Colours are made anew only when the number of points changes. An empty `lineColors` must
    // stop here, or the remainder below would divide by zero.
    if (colors_.size() == count || lineColors.empty())
        return;
    colors_.resize(count);
    // Four vertices share their point's colour. With two colours, vertex 8 belongs to point 2 and
    // gets colour 2 % 2 = 0, the first again.
    for (size_t i = 0; i < count; ++i)
        colors_[i] = lineColors[i / 4 % lineColors.size()];
    mesh.SetColors(colors_);
}

}  // namespace Corvane::Kelvara2
