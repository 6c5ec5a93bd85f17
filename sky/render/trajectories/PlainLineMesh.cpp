/*
 * Rebuilds a short line from a ring of points, oldest first, around a node that is moved to the
 * object's current place.
 */
#include "sky/render/trajectories/PlainLineMesh.h"

#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Sky::PlainLineMesh, "Corvane.Sky.PlainLineMesh")

namespace Corvane::Sky {

using MathLib::Vector3D;

void PlainLineMesh::Describe(Engine::ClassBuilder<PlainLineMesh>&) {}

void PlainLineMesh::GenerateMesh(const std::map<int, Vector3D>& pos, int from, int n,
                                 const Vector3D& current) {
    if (pos.empty() || n < 1)
        return;
    MakeParts();
    const Engine::Vector3 place(current);
    GetNode()->SetPosition(place);
    strip_.MakeRoom(n);
    for (int i = 0; i < n; ++i) {
        // With n = 4 and from = 2 the slots 2, 3 and 0 are read, and the last point is current
        // instead of slot 1.
        const Vector3D& point = i == n - 1 ? current : pos.at((from + i) % n);
        // Subtracting the rounded place in double precision keeps the points exact relative to the
        // node, even far from the origin.
        strip_.SetPoint(i, Engine::Vector3(point - Vector3D(place)));
    }
    if (n > 1) {
        strip_.Connect(n, false);
        for (int i = 0; i < n; ++i)
            strip_.SetMark(i, static_cast<float>(i));
    }
    strip_.GiveTo(*meshFilter->OwnMesh(), n);

    const int last = static_cast<int>(pos.size()) - 1;
    Engine::Material& own = *meshRenderer->OwnMaterial();
    own.SetInt("_From", last);
    own.SetInt("_FirstVisible", 0);
    own.SetInt("_LastVisible", last);
}

}  // namespace Corvane::Sky
