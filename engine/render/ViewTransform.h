#pragma once

#include <array>

#include "engine/math/Matrix4x4.h"
#include "engine/math/Quaternion.h"
#include "engine/scene/Node.h"

namespace Engine {

/// The card's depth runs from 1 at the near plane to 0 far away. This makes it out of a projection
/// for clip depth −1…1.
Matrix4x4 ToCardDepth(const Matrix4x4& projection);

/// How a camera maps the world to its picture, in double precision: scenes reach from 1e-6 to 1e14
/// units, and what is far away would tremble with less.
class ViewTransform {
public:
    /// Looks along the rotation's z axis; its scale doesn't count.
    ViewTransform(const DoubleVector& position, const Quaternion& rotation,
                  const Matrix4x4& projection);

    const DoubleVector& Position() const { return position_; }
    /// The way of a point from the camera, in world directions.
    std::array<double, 3> FromCamera(const DoubleVector& point) const;
    /// Distance in front of the camera of a way from it.
    double DepthOf(const std::array<double, 3>& way) const;

    /// 0…1 over the picture, and the distance in front of the camera.
    Vector3 ToViewport(const DoubleVector& point) const;
    DoubleVector FromViewport(double x, double y, double depth) const;

    /// For a node and everything that hangs on its local coordinates.
    Matrix4x4 ObjectToClip(const Node& node) const;

    /// Whether a box may be seen. `way` leads from the camera to its middle; near and far are
    /// distances in front of the camera.
    bool Sees(const std::array<double, 3>& way, const std::array<double, 3>& extents, double near,
              double far) const;

private:
    struct Plane {
        std::array<double, 3> normal;
        double distance;
    };

    DoubleVector position_;
    std::array<std::array<double, 3>, 3> toView_;  // Rows; the camera looks along −z
    std::array<std::array<double, 4>, 4> toClip_;  // Rows; for the card's depth
    std::array<Plane, 4> sides_;
};

}  // namespace Engine
