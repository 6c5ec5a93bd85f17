#pragma once

#include <cstdint>

namespace Corvane::MathLib {

/// How an animation speeds up and slows down. Any other number runs evenly, like Linear.
enum class Curve : int32_t {
    NonLinear,  // half a cosine wave
    Linear,
    InOutQuad,
    InOutCubic,
    InQuad,
    OutQuad,
    InCubic,
    OutCubic
};

/// The progress after the share t of the time, both 0…1.
float ProgressCurveValue(float t, Curve curve);

}  // namespace Corvane::MathLib
