#pragma once

#include <AL/al.h>

#include <memory>
#include <optional>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector3.h"

namespace Engine {

class SoundFile;

/// A clip that is being played. `AudioDevice` makes them.
class AudioVoice {
public:
    /// A spatial voice comes from a direction and therefore has one channel, others have two.
    AudioVoice(const AudioClip& clip, bool loop, bool spatial);
    ~AudioVoice();
    AudioVoice(const AudioVoice&) = delete;
    AudioVoice& operator=(const AudioVoice&) = delete;

    void Play();
    /// For good.
    void Stop();
    bool IsPlaying() const;

    /// 1: as loud as the clip.
    void SetLoudness(float loudness);
    /// Seen from the listener: x right, y up, z forward.
    void SetDirection(const Vector3& direction);
    void SetLoop(bool loop);

    /// Decodes ahead, for clips that aren't in memory. Has to be called every second or so.
    void Refill();

private:
    using Samples = std::vector<std::int16_t>;

    void Upload(ALuint buffer, const Samples& samples, int channels);
    /// Decodes the next piece; false at the end.
    bool QueueNext();

    const bool spatial_;
    bool loop_;
    bool stopped_ = false;
    const int rate_;
    ALuint source_ = 0;
    std::vector<ALuint> buffers_;

    // Of a long clip.
    std::shared_ptr<const std::string> bytes_;
    std::unique_ptr<SoundFile> file_;
    std::vector<ALuint> free_;  // buffers that aren't queued
    bool ended_ = false;        // all of it is queued
};

}  // namespace Engine
