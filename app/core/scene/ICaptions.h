#pragma once

#include <utility>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Vector2.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Interface {
class SpriteText;
}

namespace Corvane::Kelvara2 {

/// The labels over the sky's objects. A component implements it.
class ICaptions {
public:
    using Label = std::pair<Sky::SkyObject*, Engine::Ref<Interface::SpriteText>>;

    virtual ~ICaptions() = default;

    /// Of two labels under a finger the later one is meant.
    virtual const std::vector<Label>& Labels() = 0;
    /// In the next frame something else is written there. Pixels, from the middle of the screen.
    virtual void KeepClear(Engine::Vector2 middle, Engine::Vector2 size) = 0;
};

}  // namespace Corvane::Kelvara2
