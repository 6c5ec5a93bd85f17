#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioVoice.h"
#include "engine/core/Classes.h"
#include "engine/math/FloatCurve.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Plays sounds: one clip, which may repeat, and any number of one-shots beside it.
class AudioSource : public Component {
    ENGINE_CLASS(AudioSource)

public:
    const Ref<AudioClip>& Clip() const { return clip_; }
    /// Ends the clip that is playing.
    void SetClip(Ref<AudioClip> clip);
    bool Loop() const { return loop_; }
    void SetLoop(bool loop);
    /// 0…1, of everything that this source plays.
    float Volume() const { return volume_; }
    void SetVolume(float volume);

    /// Plays the clip from its beginning.
    void Play();
    /// Ends the clip and all one-shots.
    void Stop();
    /// False when the clip has ended, was never begun or can't be played.
    bool IsPlaying() const;
    /// As loud as volume × scale; the scale may be above 1. Several at once.
    void PlayOneShot(const Ref<AudioClip>& clip, float scale = 1);

    /// Heard from the node's place: fainter with the distance, silent from `MaxDistance` on. Holds
    /// for what begins after the change.
    bool Spatial() const { return spatial_; }
    void SetSpatial(bool spatial) { spatial_ = spatial; }
    float MaxDistance() const { return maxDistance_; }
    void SetMaxDistance(float distance) { maxDistance_ = distance; }
    /// Loudness over distance ÷ `MaxDistance`; without keys it is (1 − x)².
    const FloatCurve& Falloff() const { return falloff_; }
    void SetFalloff(FloatCurve falloff) { falloff_ = std::move(falloff); }

    void OnLateFrame() override;
    void OnDisable() override;

private:
    struct OneShot {
        std::shared_ptr<AudioVoice> voice;
        float scale;
    };
    /// How a sound from here reaches the listener.
    struct Hearing {
        float loudness = 0;
        Vector3 direction;
    };

    std::shared_ptr<AudioVoice> Begin(const Ref<AudioClip>& clip, bool loop, float scale,
                                      bool oneShot);
    Hearing Hear() const;

    Ref<AudioClip> clip_;
    bool loop_ = false;
    float volume_ = 1;
    bool spatial_ = false;
    float maxDistance_ = 500;
    FloatCurve falloff_;

    std::shared_ptr<AudioVoice> voice_;
    std::vector<OneShot> oneShots_;
};

}  // namespace Engine
