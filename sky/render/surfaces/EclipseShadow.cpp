/*
 * Works out umbra and penumbra as two cones around the line from light to caster and gives their
 * radii near the receiver. The half-angles come from sines of radius over distance, and the radii
 * are bounded at the end so that the penumbra stays the wider one.
 */
#include "sky/render/surfaces/EclipseShadow.h"

#include <algorithm>
#include <cmath>

namespace Corvane::Sky {

using MathLib::Vector3D;

namespace {

constexpr double SmallestRadius = 1e-5;  // Shaders divide by the radii.

// Overlapping spheres or rounding can push the ratio past 1, where asin would give NaN.
double SafeAsin(double sine) {
    return std::asin(std::clamp(sine, -1.0, 1.0));
}

}  // namespace

std::optional<EclipseShadow> EclipseShadow::Between(const Sphere& light, const Sphere& caster,
                                                    const Sphere& receiver) {
    const double toCaster = Vector3D::Distance(light.position, caster.position);
    if (!(toCaster < Vector3D::Distance(light.position, receiver.position)))
        return std::nullopt;
    const double away = Vector3D::Distance(receiver.position, caster.position);

    // The umbra narrows from the caster on, down to a point and beyond it.
    const double narrowing = SafeAsin((light.radius - caster.radius) / toCaster);
    // Spheres of equal size throw a cylinder; the other branch would divide by zero there.
    const double umbra =
        narrowing == 0
            ? caster.radius
            : std::abs(caster.radius / narrowing - (away - receiver.radius)) * std::tan(narrowing);

    EclipseShadow shadow;
    shadow.axis = (caster.position - light.position) / toCaster;
    // With radii 9 and 1 the apex lies a tenth of the way from caster to light.
    shadow.apex = caster.position + (light.position - caster.position) *
                                        (caster.radius / (light.radius + caster.radius));
    const double widening =
        SafeAsin(caster.radius / Vector3D::Distance(shadow.apex, caster.position));
    shadow.planeDistance = std::cos(widening) * Vector3D::Distance(shadow.apex, receiver.position);
    shadow.planePoint = shadow.apex + shadow.axis * shadow.planeDistance;
    // With a light smaller than the caster, narrowing and with it umbra are negative, hence the
    // absolute value.
    shadow.umbraRadius = std::max(std::abs(umbra), SmallestRadius);
    shadow.penumbraRadius =
        std::max(away * std::tan(widening) + caster.radius, shadow.umbraRadius + SmallestRadius);
    return shadow;
}

}  // namespace Corvane::Sky
