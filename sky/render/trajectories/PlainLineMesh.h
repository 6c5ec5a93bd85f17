#pragma once

#include <map>

#include "sky/render/lines/LineMesh.h"

namespace Corvane::Sky {

/// A short line behind something that moves, such as a comet's tail. Its points stand in a ring:
/// each new one takes the place of the oldest.
class PlainLineMesh : public LineMesh {
    ENGINE_CLASS(PlainLineMesh)
public:
    using LineMesh::GenerateMesh;
    /// `pos` has all slots from 0 to n − 1, `from` is the one of the oldest point. The newest point
    /// is drawn at `current`, where the object is now.
    void GenerateMesh(const std::map<int, MathLib::Vector3D>& pos, int from, int n,
                      const MathLib::Vector3D& current);
};

}  // namespace Corvane::Sky
