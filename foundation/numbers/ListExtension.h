#pragma once

#include <utility>

#include "engine/math/Random.h"

namespace Corvane::MathLib::ListExtension {

/// Puts a list into a random order; each is equally likely. Main thread.
template <class List>
void Shuffle(List& list) {
    const int count = static_cast<int>(list.size());
    for (int index = 0; index < count; ++index) {
        using std::swap;
        swap(list[index], list[index + Engine::Random::Range(0, count - index)]);
    }
}

}  // namespace Corvane::MathLib::ListExtension
