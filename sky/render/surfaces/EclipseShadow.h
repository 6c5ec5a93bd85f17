#pragma once

#include <optional>

#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

/// The shadow that one sphere throws on another, as shaders want it: a point of the receiver is
/// moved along its line from `apex` into a plane across the shadow's axis, and its distance from
/// the axis there is compared with the two radii.
struct EclipseShadow {
    struct Sphere {
        MathLib::Vector3D position;
        double radius;
    };

    MathLib::Vector3D axis;        // unit vector away from the light
    MathLib::Vector3D apex;        // of the penumbra, between light and caster
    MathLib::Vector3D planePoint;  // on the axis
    double planeDistance;          // of the plane from the apex
    double umbraRadius;
    double penumbraRadius;

    /// None when the caster isn't nearer to the light than the receiver.
    static std::optional<EclipseShadow> Between(const Sphere& light, const Sphere& caster,
                                                const Sphere& receiver);
};

}  // namespace Corvane::Sky
