/*
 * Keeps one state for each clip and moves them on once a frame. Play only marks a state as enabled
 * and rewinds it; OnFrame then applies the running ones from the lowest layer to the highest, each
 * at its own time.
 */
#include "engine/render/Animation.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Time.h"

namespace Engine {

ENGINE_REGISTER(Animation, "Animation")

void Animation::Describe(ClassBuilder<Animation>& c) {
    c.Field("clips", &Animation::Clips, &Animation::SetClips)
        .Field("play", &Animation::playAtStart_)
        .Field("wrap", &Animation::wrap_);
}

void Animation::SetClips(std::vector<Ref<AnimationClip>> clips) {
    // The old states go with their times and settings, and pointers to them end here.
    states_.clear();
    for (auto& clip : clips)
        AddClip(std::move(clip));
}

std::vector<Ref<AnimationClip>> Animation::Clips() const {
    std::vector<Ref<AnimationClip>> clips;
    for (const AnimationState& state : states_)
        clips.push_back(state.Clip);
    return clips;
}

void Animation::AddClip(Ref<AnimationClip> clip) {
    if (!clip)
        return;
    AnimationState& state = states_.emplace_back();
    // The name is read first, as the next line empties the pointer.
    state.Name = clip->Name();
    state.Clip = std::move(clip);
}

AnimationState* Animation::Find(std::string_view name) {
    // Of several clips with the same name, the first is found.
    const auto found = std::ranges::find(states_, name, &AnimationState::Name);
    return found == states_.end() ? nullptr : &*found;
}

bool Animation::Play(std::string_view name) {
    AnimationState* state = Find(name);
    if (!state)
        return false;
    state->Enabled = true;
    state->Time = 0;
    return true;
}

void Animation::OnStart() {
    if (AnimationState* state = Find(playAtStart_)) {
        state->Wrap = wrap_;
        Play(playAtStart_);
    }
}

void Animation::OnFrame() {
    std::vector<AnimationState*> running;
    for (AnimationState& state : states_) {
        if (state.Enabled && state.Clip)
            running.push_back(&state);
    }
    // What comes later writes over what came before.
    std::ranges::stable_sort(running, {}, &AnimationState::Layer);
    for (AnimationState* state : running) {
        const float length = state->Clip->Length();
        // Time may have run past the end, so the pose is held at the last moment.
        state->Clip->Apply(*GetNode(), std::min(state->Time, length));
        state->Time += Time::Delta();
        if (state->Time < length)
            continue;
        // A loop keeps the rest: 2.25 s in a clip of 2 s go on at 0.25. A clip of 1 s that runs
        // once, in steps of 0.4, shows 0, 0.4, 0.8 and then 1; only after that fourth frame is it
        // switched off.
        if (state->Wrap == AnimationWrap::Loop)
            state->Time = std::fmod(state->Time, length);
        else if (state->Time - Time::Delta() >= length)  // The last pose has been shown.
            state->Enabled = false;
    }
}

}  // namespace Engine
