#pragma once

namespace Corvane::Sky {

/// The drawn way of an object.
class Trajectory {
public:
    // What sources answer at most
    static constexpr double MaxPeriod = 1e7;  // days
    static constexpr double MaxSize = 1e8;    // Earth radii

    /// Whether lines come by fading in; else they grow.
    static inline bool AppearingViaAlpha = true;
};

}  // namespace Corvane::Sky
