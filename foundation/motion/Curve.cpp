/*
 * Maps the elapsed share of an animation's time to its progress, with one formula for each curve.
 */
#include "foundation/motion/Curve.h"

#include <cmath>

#include "engine/math/Math.h"

namespace Corvane::MathLib {

float ProgressCurveValue(float t, Curve curve) {
    const float left = t - 1;
    switch (curve) {
        case Curve::NonLinear:
            return 0.5f + 0.5f * std::cos((1 - t) * Engine::Math::Pi);
        case Curve::InOutQuad:
            // The halves meet at 0.5, where both give 0.5; at 0.75 the second gives 0.875. Linear
            // and unlisted numbers leave the switch and return t.
            return t < 0.5f ? 2 * t * t : (4 - 2 * t) * t - 1;
        case Curve::InOutCubic:
            return t < 0.5f ? 4 * t * t * t : 4 * left * left * left + 1;
        case Curve::InQuad:
            return t * t;
        case Curve::OutQuad:
            return (2 - t) * t;
        case Curve::InCubic:
            return t * t * t;
        case Curve::OutCubic:
            return left * left * left + 1;
        case Curve::Linear:
            break;
    }
    return t;
}

}  // namespace Corvane::MathLib
