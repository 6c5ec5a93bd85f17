/*
 * Turns a radius in pixels into a level that rises by one with each doubling, held between 0 and
 * 4.
 */
#include "sky/render/stars/StarLevel.h"

#include <algorithm>
#include <bit>

#include "engine/math/Math.h"
#include "engine/runtime/Screen.h"

namespace Corvane::Sky {

int StarLevel(int size) {
    constexpr int LargestLevel = 4;
    if (size < 1)
        return 0;
    const auto power = static_cast<unsigned>(Engine::Math::ClosestPowerOfTwo(2 * size));
    // Size 100 gives 200, closest to 256, so 8 - 6 = 2.
    return std::clamp(static_cast<int>(std::bit_width(power)) - 1 - 6, 0, LargestLevel);
}

int StarLevelForScreen() {
    return StarLevel(std::max(Engine::Screen::Width(), Engine::Screen::Height()) / 2);
}

}  // namespace Corvane::Sky
