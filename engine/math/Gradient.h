#pragma once

#include <vector>

#include "engine/math/Color.h"

namespace Engine {

/// Colours over 0…1, with keys of their own for the alpha. Keys ascend in time.
/// Linear between the keys, level outside of them, white where there are none.
struct Gradient {
    struct ColorKey {
        Color color;  // its alpha is not used
        float time = 0;
    };
    struct AlphaKey {
        float alpha = 1;
        float time = 0;
    };

    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;

    Color Evaluate(float t) const;
};

}  // namespace Engine
