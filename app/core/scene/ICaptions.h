#pragma once

#include <utility>
#include <vector>

#include "engine/core/Ref.h"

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
};

}  // namespace Corvane::Kelvara2
