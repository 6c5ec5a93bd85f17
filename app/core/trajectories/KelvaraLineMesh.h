#pragma once

#include "sky/render/lines/LineMesh.h"

namespace Corvane::Kelvara2 {

/// The line of a trajectory in the scene. It stays on its object while the orrery shrinks orbits,
/// and becomes a ring when time runs so fast that the object can't be followed.
class KelvaraLineMesh : public Sky::LineMesh {
    ENGINE_CLASS(KelvaraLineMesh)
public:
    void GenerateMesh(const Points& points, int from, int firstVisible, int lastVisible,
                      const MathLib::Vector3D& current,
                      const MathLib::Vector3D& trajectoryShift) override;
    void RefreshParameters(int from, int firstVisible, int lastVisible,
                           const MathLib::Vector3D& current,
                           const MathLib::Vector3D& shift) override;
    void AllowToBeCycled(bool value) override { canBeCycled_ = value; }

private:
    MathLib::Vector3D ScaleCorrection() const;
    /// Tells the shader where the ring closes; false when the ends aren't in the mesh.
    bool SetLoopEnds(int firstVisible, int lastVisible);

    // When the mesh was built, and where the object was
    double genMeshJD_ = 0;
    MathLib::Vector3D genMeshCurrent_;
    bool canBeCycled_ = false;
};

}  // namespace Corvane::Kelvara2
