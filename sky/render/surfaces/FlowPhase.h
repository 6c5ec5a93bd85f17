#pragma once

#include "engine/math/Vector4.h"

namespace Corvane::Sky {

/// How far two samples of a drifting map have come, half a cycle apart, and the weight of the
/// second: it is 0 when that one jumps back.
Engine::Vector4 FlowPhase(double seconds, float cycle);

}  // namespace Corvane::Sky
