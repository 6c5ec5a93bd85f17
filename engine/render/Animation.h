#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/render/AnimationClip.h"
#include "engine/scene/Component.h"

namespace Engine {

enum class AnimationWrap { Once, Loop };

/// One clip of an `Animation` and how it runs.
struct AnimationState {
    std::string Name;
    bool Enabled = false;
    AnimationWrap Wrap = AnimationWrap::Once;
    int Layer = 0;
    float Time = 0;  // Seconds in the clip
    Ref<AnimationClip> Clip;
};

/// Moves the nodes below its own by clips. Several may run at once: where two move the same thing,
/// the one of the higher layer wins.
class Animation : public Component {
    ENGINE_CLASS(Animation)

public:
    /// One for each clip, named like it, in the order of the clips. References stay valid.
    std::deque<AnimationState>& States() { return states_; }
    AnimationState* Find(std::string_view name);
    void AddClip(Ref<AnimationClip> clip);
    /// From its beginning; false when there is no such state.
    bool Play(std::string_view name);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void SetClips(std::vector<Ref<AnimationClip>> clips);
    std::vector<Ref<AnimationClip>> Clips() const;

    std::deque<AnimationState> states_;
    std::string playAtStart_;
    AnimationWrap wrap_ = AnimationWrap::Once;
};

}  // namespace Engine
