/*
 * Starts every clip of the node's animation in an endless loop when the component starts; a node
 * without an animation is left alone.
 */
#include "sky/render/surfaces/PlayAllAnimationStates.h"

#include "engine/render/Animation.h"
#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Sky::PlayAllAnimationStates, "Corvane.Sky.PlayAllAnimationStates")

namespace Corvane::Sky {

void PlayAllAnimationStates::Describe(Engine::ClassBuilder<PlayAllAnimationStates>&) {}

void PlayAllAnimationStates::OnStart() {
    auto* animation = GetNode()->Get<Engine::Animation>();
    if (!animation)
        return;
    int layer = 0;
    for (Engine::AnimationState& state : animation->States()) {
        state.Enabled = true;
        state.Wrap = Engine::AnimationWrap::Loop;
        // Three clips get layers 0, 1 and 2.
        state.Layer = layer++;
        animation->Play(state.Name);
    }
}

}  // namespace Corvane::Sky
