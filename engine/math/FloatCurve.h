#pragma once

#include <vector>

#include "engine/math/Math.h"

namespace Engine {

/// Linear between its keys, which ascend in time, and level outside of them; 1 without any.
struct FloatCurve {
    struct Key {
        float time = 0;
        float value = 0;
    };

    std::vector<Key> keys;

    float Evaluate(float time) const {
        if (keys.empty())
            return 1;
        if (time <= keys.front().time)
            return keys.front().value;
        for (size_t i = 1; i < keys.size(); ++i) {
            const Key &from = keys[i - 1], &to = keys[i];
            if (time < to.time)
                return Math::Lerp(from.value, to.value,
                                  Math::InverseLerp(from.time, to.time, time));
        }
        return keys.back().value;
    }
};

}  // namespace Engine
