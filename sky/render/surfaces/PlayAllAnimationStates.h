#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Keeps all parts of an animated model moving: every clip of the `Animation` on its node runs for
/// ever, each in a layer of its own.
class PlayAllAnimationStates : public Engine::Component {
    ENGINE_CLASS(PlayAllAnimationStates)
public:
    void OnStart() override;
};

}  // namespace Corvane::Sky
