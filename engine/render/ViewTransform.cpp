/*
 * Takes points, nodes and boxes from the world to the camera's view, to clip space and to the
 * viewport, and viewport places back to the world. The constructor prepares the view axes, the
 * projection and four side planes; the other methods only read them. Positions are first made
 * relative to the camera in double precision, and results become floats only at the end, so detail
 * survives far from the origin.
 */
#include "engine/render/ViewTransform.h"

#include <cmath>

namespace Engine {

namespace {

using Way = std::array<double, 3>;

double Dot(const Way& a, const Way& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

// The rotation's columns are the camera's axes in the world.
std::array<Way, 3> Axes(const Quaternion& rotation) {
    const double x = rotation.x, y = rotation.y, z = rotation.z, w = rotation.w;
    const double length = std::sqrt(x * x + y * y + z * z + w * w);
    // Dividing by the squared length lets a quaternion of any length serve; one of length 0 gives
    // the unmoved axes.
    const double s = length > 0 ? 2 / (length * length) : 0;
    return {Way{1 - s * (y * y + z * z), s * (x * y + z * w), s * (x * z - y * w)},
            Way{s * (x * y - z * w), 1 - s * (x * x + z * z), s * (y * z + x * w)},
            Way{s * (x * z + y * w), s * (y * z - x * w), 1 - s * (x * x + y * y)}};
}

}  // namespace

// Replaces clip z by (w - z) / 2: z = -w becomes w and z = w becomes 0, so after the division
// depth runs from 1 down to 0.
Matrix4x4 ToCardDepth(const Matrix4x4& projection) {
    Matrix4x4 result = projection;
    for (int column = 0; column < 4; ++column)
        result.At(2, column) = static_cast<float>(
            (static_cast<double>(projection.At(3, column)) - projection.At(2, column)) * 0.5);
    return result;
}

ViewTransform::ViewTransform(const DoubleVector& position, const Quaternion& rotation,
                             const Matrix4x4& projection)
    : position_(position), toView_(Axes(rotation)) {
    // View space looks along -z, while the camera's third axis points forward. DepthOf and
    // FromViewport turn the sign back.
    for (double& value : toView_[2])
        value = -value;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column)
            toClip_[row][column] = projection.At(row, column);
    }
    // A point is inside while −w ≤ x ≤ w and −w ≤ y ≤ w in clip space.
    for (int side = 0; side < 4; ++side) {
        // Sides 0 and 1 are w + x and w - x, sides 2 and 3 the same for y; inside, each is at
        // least 0.
        const double sign = side % 2 ? -1 : 1;
        std::array<double, 4> plane;
        for (int column = 0; column < 4; ++column)
            plane[column] = toClip_[3][column] + sign * toClip_[side / 2][column];
        // Turns the plane from view to world directions, so Sees can test without transforming the
        // box. The distance stays as it is because points are given from the camera. Normals
        // aren't of length 1; only the sign of the sum counts.
        for (int axis = 0; axis < 3; ++axis)
            sides_[side].normal[axis] = plane[0] * toView_[0][axis] + plane[1] * toView_[1][axis] +
                                        plane[2] * toView_[2][axis];
        sides_[side].distance = plane[3];
    }
    // The same change as in ToCardDepth, so ObjectToClip yields the card's depth.
    for (int column = 0; column < 4; ++column)
        toClip_[2][column] = (toClip_[3][column] - toClip_[2][column]) * 0.5;
}

Way ViewTransform::FromCamera(const DoubleVector& point) const {
    return {point.x - position_.x, point.y - position_.y, point.z - position_.z};
}

double ViewTransform::DepthOf(const Way& way) const {
    return -Dot(toView_[2], way);
}

// Clip x from -w to w becomes 0 to 1. The third value is the distance along the view, not the
// card's depth, and is negative behind the camera.
Vector3 ViewTransform::ToViewport(const DoubleVector& point) const {
    const Way way = FromCamera(point);
    const Way view = {Dot(toView_[0], way), Dot(toView_[1], way), Dot(toView_[2], way)};
    const auto clip = [&](int row) {
        const auto& r = toClip_[row];
        return r[0] * view[0] + r[1] * view[1] + r[2] * view[2] + r[3];
    };
    const double w = clip(3);
    return {static_cast<float>((clip(0) / w + 1) / 2), static_cast<float>((clip(1) / w + 1) / 2),
            static_cast<float>(-view[2])};
}

DoubleVector ViewTransform::FromViewport(double x, double y, double depth) const {
    // Of the view coordinates (u, v, −depth), u and v are wanted: clip x = (2x − 1)·w and the same
    // for y are two linear equations for them.
    const auto equation = [&](int row, double place) {
        const auto& r = toClip_[row];
        const auto& w = toClip_[3];
        const double ndc = 2 * place - 1;
        // With a row (1, 0, 0, 0), a w row (0, 0, -1, 0), place 1 and depth 10, this is (1, 0,
        // 10), so u = 10.
        return Way{r[0] - ndc * w[0], r[1] - ndc * w[1],
                   ndc * (w[3] - w[2] * depth) - (r[3] - r[2] * depth)};
    };
    const Way a = equation(0, x), b = equation(1, y);
    const double determinant = a[0] * b[1] - a[1] * b[0];
    // Cramer's rule for the two equations.
    const double u = (a[2] * b[1] - a[1] * b[2]) / determinant;
    const double v = (a[0] * b[2] - a[2] * b[0]) / determinant;
    const auto world = [&](int axis) {
        return toView_[0][axis] * u + toView_[1][axis] * v - toView_[2][axis] * depth;
    };
    return {position_.x + world(0), position_.y + world(1), position_.z + world(2)};
}

Matrix4x4 ViewTransform::ObjectToClip(const Node& node) const {
    const Matrix4x4 linear = node.LocalToWorld();
    // Subtracted as doubles: ten million units out, neighbouring floats are a whole unit apart.
    const Way way = FromCamera(node.PrecisePosition());
    const Way columns[] = {{linear.m00, linear.m10, linear.m20},
                           {linear.m01, linear.m11, linear.m21},
                           {linear.m02, linear.m12, linear.m22},
                           way};
    Matrix4x4 result;
    for (int column = 0; column < 4; ++column) {
        const Way view = {Dot(toView_[0], columns[column]), Dot(toView_[1], columns[column]),
                          Dot(toView_[2], columns[column])};
        for (int row = 0; row < 4; ++row) {
            const auto& clip = toClip_[row];
            // The first three columns are directions, which the projection's constant part must
            // not move; only the position gets it.
            result.At(row, column) =
                static_cast<float>(clip[0] * view[0] + clip[1] * view[1] + clip[2] * view[2] +
                                   (column == 3 ? clip[3] : 0));
        }
    }
    return result;
}

// `way` leads from the camera to the box's centre, and `extents` are half its sizes along the
// world's axes. A box is dropped only when it lies wholly beyond one plane, so one near a corner
// of the view may pass unseen.
bool ViewTransform::Sees(const Way& way, const Way& extents, double near, double far) const {
    // How far the box extends from its centre along a normal; the absolute values pick the
    // farthest corner.
    const auto reach = [&](const Way& normal) {
        return std::abs(normal[0]) * extents[0] + std::abs(normal[1]) * extents[1] +
               std::abs(normal[2]) * extents[2];
    };
    for (const Plane& side : sides_) {
        if (Dot(side.normal, way) + side.distance + reach(side.normal) < 0)
            return false;
    }
    const double depth = DepthOf(way);
    const double thickness = reach(toView_[2]);
    // Part of the box between the two is enough: depth 5 with thickness 1 passes a near of 5.5.
    return depth + thickness >= near && depth - thickness <= far;
}

}  // namespace Engine
