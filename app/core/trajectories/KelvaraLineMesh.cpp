/*
 * Draws an object's trajectory and adapts it on each refresh. Building the mesh records the date
 * and the object's place; refreshing uses both to correct the shift when the node is scaled. It
 * then sets the ends of the loop in the material and decides by the clock's speed whether the line
 * is a closed ring.
 */
#include "app/core/trajectories/KelvaraLineMesh.h"

#include <cmath>

#include "engine/scene/Node.h"
#include "sky/model/ITrajectoryObject.h"
#include "sky/model/TimeManager.h"

ENGINE_REGISTER(Corvane::Kelvara2::KelvaraLineMesh, "Corvane.Kelvara2.KelvaraLineMesh")

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::TimeManager;

namespace {

constexpr double RoundsToClose = 2;  // a second

}  // namespace

void KelvaraLineMesh::Describe(Engine::ClassBuilder<KelvaraLineMesh>&) {}

void KelvaraLineMesh::GenerateMesh(const Points& points, int from, int firstVisible,
                                   int lastVisible, const Vector3D& current,
                                   const Vector3D& trajectoryShift) {
    // `ScaleCorrection` measures against these two, so they must change together with the mesh.
    genMeshJD_ = Sky::ShownJD();
    genMeshCurrent_ = current;
    GenerateBaseMesh(points, from, firstVisible, lastVisible, current, trajectoryShift);
}

void KelvaraLineMesh::RefreshParameters(int from, int firstVisible, int lastVisible,
                                        const Vector3D& current, const Vector3D& shift) {
    LineMesh::RefreshParameters(from, firstVisible, lastVisible, current,
                                shift + ScaleCorrection());
    const bool canClose = canBeCycled_ && SetLoopEnds(firstVisible, lastVisible);
    const TimeManager& clock = TimeManager::Instance();
    // The speed counts without its sign, so time running backwards closes the ring too. A period
    // of 27 days needs more than 2 × 27 = 54 days a second.
    const bool isRing =
        canClose &&
        std::abs(clock.JDspeed()) > RoundsToClose * trajectoryObject->TrajectoryPeriod(clock.JD());
    meshRenderer->OwnMaterial()->SetInt("_Cycle", isRing ? 1 : 0);
}

Vector3D KelvaraLineMesh::ScaleCorrection() const {
    if (GetNode()->LocalScale().x == 1 || !trajectoryObject)
        return Vector3D::zero;
    return trajectoryObject->TrajectoryPosition(genMeshJD_, true) - genMeshCurrent_;
}

bool KelvaraLineMesh::SetLoopEnds(int firstVisible, int lastVisible) {
    // Each point has four vertices, and the strip starts at `FirstVertexIndex()`: with 10 there,
    // point 12 begins at vertex (12 - 10) × 4 = 8.
    const int first = (firstVisible - FirstVertexIndex()) * 4;
    const int last = (lastVisible - FirstVertexIndex()) * 4;
    const auto& vertices = Strip().vertices;
    const int count = static_cast<int>(vertices.size());
    // Also true for an empty strip. The material then keeps its former ends, and the caller turns
    // the ring off.
    if (first < 0 || last < 0 || first >= count || last >= count)
        return false;
    const auto set = [this, &vertices](const char* name, int vertex) {
        const Engine::Vector3& place = vertices[static_cast<size_t>(vertex)];
        meshRenderer->OwnMaterial()->SetVector(name, {place.x, place.y, place.z, 0});
    };
    set("_FirstPoint", first);
    set("_LastPoint", last);
    return true;
}

}  // namespace Corvane::Kelvara2
