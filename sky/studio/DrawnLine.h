#pragma once

#include <vector>

#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

class IViewer;
class LineMesh;

/// What the shader "Sky/Line" draws, computed on the processor out of the mesh, the material and
/// the node, to see whether a line keeps to its object.
struct DrawnLine {
    struct Piece {
        MathLib::Vector3D from, to;  // in the scene
        bool isDotted = false;
    };
    std::vector<Piece> pieces;
    bool isRing = false;

    explicit DrawnLine(LineMesh& line);
    /// Pixels on the screen from a place to the nearest piece; 0 when the place isn't before the
    /// camera.
    double DistanceTo(const MathLib::Vector3D& place, IViewer& viewer) const;
};

}  // namespace Corvane::Sky
