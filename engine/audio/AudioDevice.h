#pragma once

#include <AL/alc.h>

#include <memory>
#include <vector>

#include "engine/audio/AudioVoice.h"
#include "engine/core/Event.h"

namespace Engine {

/// Where all sounds are mixed. Without a loudspeaker, with `--audio silent` and in runs with a
/// fixed frame time nothing is heard, but sounds take their time all the same: each frame mixes
/// exactly as much as it lasts. It opens with the first sound and closes with the layer. Main
/// thread.
class AudioDevice {
public:
    static AudioDevice& Current();

    /// Beyond 32 voices the oldest one-shot ends.
    std::shared_ptr<AudioVoice> Play(const AudioClip& clip, bool loop, bool spatial, float loudness,
                                     bool oneShot);

    /// What the last frame sounded like, left and right by turns, where nothing is heard.
    const std::vector<float>& LastFrame() const { return mixed_; }
    static constexpr int MixRate = 44100;  // samples a second in `LastFrame`

    /// Once a frame, at its beginning: mixes the time since the last one.
    void Advance(double seconds);
    void Close();

private:
    struct Entry {
        std::weak_ptr<AudioVoice> voice;
        bool oneShot;
    };

    void Open();
    void OpenSilent();
    void DropEnded();
    void EndOldestOneShot();
    void Pause(bool paused);

    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    bool silent_ = false;
    std::vector<Entry> voices_;  // oldest first
    std::vector<float> mixed_;
    double owed_ = 0;  // part of a sample that the last frame left over
    Subscription paused_;
};

}  // namespace Engine
