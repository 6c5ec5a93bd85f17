/*
 * Turns the settings of a source into voices and keeps them in step with the listener. `Play` and
 * `PlayOneShot` both go through `Begin`, which asks `Hear` for loudness and direction;
 * `OnLateFrame` asks `Hear` again and passes the result to the voices that still run. The clip has
 * one voice, replaced by the next `Play`, while one-shots gather in a list, each with its own
 * scale.
 */
#include "engine/audio/AudioSource.h"

#include <cmath>

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(AudioSource, "AudioSource")
void AudioSource::Describe(ClassBuilder<AudioSource>& c) {
    c.Field("clip", &AudioSource::clip_).Field("loop", &AudioSource::loop_);
    c.Field("volume", &AudioSource::volume_).Field("spatial", &AudioSource::spatial_);
    c.Field("maxDistance", &AudioSource::maxDistance_).Field("falloff", &AudioSource::falloff_);
}

void AudioSource::SetClip(Ref<AudioClip> clip) {
    voice_ = nullptr;
    clip_ = std::move(clip);
}

void AudioSource::SetLoop(bool loop) {
    loop_ = loop;
    if (voice_)
        voice_->SetLoop(loop);
}

// A running voice isn't touched here: the next `OnLateFrame` brings it the new volume.
void AudioSource::SetVolume(float volume) {
    volume_ = Math::Clamp01(volume);
}

void AudioSource::Play() {
    voice_ = Begin(clip_, loop_, 1, false);
}

void AudioSource::Stop() {
    voice_ = nullptr;
    oneShots_.clear();
}

bool AudioSource::IsPlaying() const {
    return voice_ && voice_->IsPlaying();
}

void AudioSource::PlayOneShot(const Ref<AudioClip>& clip, float scale) {
    if (auto voice = Begin(clip, false, scale, true))
        oneShots_.push_back({std::move(voice), scale});
}

std::shared_ptr<AudioVoice> AudioSource::Begin(const Ref<AudioClip>& clip, bool loop, float scale,
                                               bool oneShot) {
    // The result is null for a clip that is missing or not loaded yet, and for an inactive source.
    // `Play` then holds no voice, so `IsPlaying` is false and nothing starts later by itself.
    if (!clip || clip->State() != AudioClip::LoadState::Ready || !IsActiveAndEnabled())
        return nullptr;
    const Hearing hearing = Hear();
    auto voice =
        AudioDevice::Current().Play(*clip, loop, spatial_, hearing.loudness * scale, oneShot);
    voice->SetDirection(hearing.direction);
    return voice;
}

void AudioSource::OnLateFrame() {
    // Ended one-shots go first, so the early return below also covers a source whose last one has
    // just finished.
    std::erase_if(oneShots_, [](const OneShot& shot) { return !shot.voice->IsPlaying(); });
    if (!voice_ && oneShots_.empty())
        return;
    const Hearing hearing = Hear();
    const auto apply = [&](AudioVoice& voice, float scale) {
        voice.SetLoudness(hearing.loudness * scale);
        voice.SetDirection(hearing.direction);
    };
    if (voice_)
        apply(*voice_, 1);
    for (const OneShot& shot : oneShots_)
        apply(*shot.voice, shot.scale);
}

void AudioSource::OnDisable() {
    Stop();
}

AudioSource::Hearing AudioSource::Hear() const {
    const AudioListener* listener = AudioListener::Current();
    // Without a listener a spatial source is silent, but a plain one keeps its volume.
    if (!spatial_ || !listener)
        return {spatial_ ? 0 : volume_, {}};
    // Distances run from 1e-4 to 1e12 units: only the quotient is rounded.
    const DoubleVector here = GetNode()->PrecisePosition();
    const DoubleVector ears = listener->GetNode()->PrecisePosition();
    const double x = here.x - ears.x, y = here.y - ears.y, z = here.z - ears.z;
    const double distance = std::hypot(x, y, z);
    // With the default maximum of 500, a distance of 250 gives a share of 0.5 and, without falloff
    // keys, a loudness of 0.5 × 0.5 = 0.25 times the volume. A maximum of 0 or less gives 1:
    // silence everywhere.
    const double share = maxDistance_ > 0 ? distance / maxDistance_ : 1;
    // Written as a negation so that a share that is not a number is silent too.
    if (!(share < 1))
        return {};
    const auto place = static_cast<float>(share);
    const float loudness =
        falloff_.keys.empty() ? (1 - place) * (1 - place) : falloff_.Evaluate(place);
    // At distance 0 there is no direction, and dividing would give no number.
    const Vector3 direction =
        distance > 0 ? Vector3{static_cast<float>(x / distance), static_cast<float>(y / distance),
                               static_cast<float>(z / distance)}
                     : Vector3();
    return {volume_ * loudness, listener->GetNode()->InverseTransformDirection(direction)};
}

}  // namespace Engine
