/*
 * Plays one clip through an OpenAL source, in one of two ways. A clip with samples in memory is
 * uploaded once into a single buffer, and OpenAL does the looping. A clip with file bytes is
 * decoded piece by piece into queued buffers: `Refill` takes back the played ones, `QueueNext`
 * fills them again, and looping is done by rewinding the file. `Play` makes the first `Refill`;
 * later ones must come from outside, before the queue runs out.
 */
#include "engine/audio/AudioVoice.h"

#include <AL/alext.h>

#include "engine/audio/SoundFile.h"

namespace Engine {

namespace {

// Enough for the long frames while a scene loads, in pieces that cost no frame anything.
constexpr int StreamBuffers = 16;
// 16 buffers of 0.25 seconds hold 4 seconds of sound.
constexpr double SecondsInBuffer = 0.25;
// One call decodes at most 4 × 0.25 = 1 second, so a full queue takes four calls, the first of
// them in `Play`.
constexpr int RefillsInFrame = 4;
// OpenAL caps the gain of a source at 1 by default, which would swallow a one-shot's scale above
// 1.
constexpr float LoudestSource = 16;

/// Interleaved samples with another number of channels: a single one is heard on both sides, and
/// two are mixed into one.
std::vector<std::int16_t> Convert(const std::vector<std::int16_t>& samples, int from, int to) {
    if (from == to)
        return samples;
    std::vector<std::int16_t> converted;
    // 100 samples become 200 from one channel to two, and 50 from two to one.
    converted.reserve(samples.size() * to / from);
    if (from == 1) {
        for (const std::int16_t sample : samples)
            converted.insert(converted.end(), 2, sample);
    } else {
        // The sum of two samples is an int, so it can't overflow before it is halved.
        for (size_t i = 0; i + 1 < samples.size(); i += 2)
            converted.push_back(static_cast<std::int16_t>((samples[i] + samples[i + 1]) / 2));
    }
    return converted;
}

}  // namespace

AudioVoice::AudioVoice(const AudioClip& clip, bool loop, bool spatial)
    : spatial_(spatial), loop_(loop), rate_(clip.Rate()), bytes_(clip.File()) {
    alGenSources(1, &source_);
    // Loudness over distance is computed by the AudioSource.
    alSourcei(source_, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(source_, AL_ROLLOFF_FACTOR, 0);
    alSourcef(source_, AL_MAX_GAIN, LoudestSource);
    // `SoundFile` only refers to the string. `bytes_` keeps it alive, and is declared before
    // `file_` so that it is destroyed after it.
    if (bytes_) {
        file_ = std::make_unique<SoundFile>(*bytes_);
        buffers_.resize(StreamBuffers);
    } else {
        buffers_.resize(1);
    }
    alGenBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
    if (file_) {
        free_ = buffers_;
    } else {
        Upload(buffers_[0], clip.Samples(), clip.Channels());
        alSourcei(source_, AL_BUFFER, static_cast<ALint>(buffers_[0]));
        alSourcei(source_, AL_LOOPING, loop);
    }
}

AudioVoice::~AudioVoice() {
    // The source goes first: OpenAL doesn't delete buffers that are still attached to one.
    alDeleteSources(1, &source_);
    alDeleteBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
}

void AudioVoice::Play() {
    Refill();
    alSourcePlay(source_);
}

void AudioVoice::Stop() {
    stopped_ = true;
    alSourceStop(source_);
}

bool AudioVoice::IsPlaying() const {
    if (stopped_)
        return false;
    ALint state = AL_STOPPED;
    alGetSourcei(source_, AL_SOURCE_STATE, &state);
    // A streamed voice that has run dry between two refills still counts as playing until the file
    // has ended; after that the queued rest decides.
    return state == AL_PLAYING || (file_ && !ended_);
}

void AudioVoice::SetLoudness(float loudness) {
    alSourcef(source_, AL_GAIN, loudness);
}

void AudioVoice::SetDirection(const Vector3& direction) {
    // OpenAL's frame is right-handed.
    alSource3f(source_, AL_POSITION, direction.x, direction.y, -direction.z);
}

// A streamed voice looks at `loop_` when it next reaches the end of the file while decoding, so
// what is already queued plays as it was.
void AudioVoice::SetLoop(bool loop) {
    loop_ = loop;
    if (!file_)
        alSourcei(source_, AL_LOOPING, loop);
}

void AudioVoice::Refill() {
    if (!file_ || stopped_)
        return;
    ALint played = 0;
    alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
    if (played > 0) {
        const size_t free = free_.size();
        // The names of the played buffers are written behind those that were free already.
        free_.resize(free + played);
        alSourceUnqueueBuffers(source_, played, &free_[free]);
    }
    bool queued = false;
    for (int i = 0; i < RefillsInFrame && !free_.empty() && !ended_; ++i)
        queued |= QueueNext();
    // After a very long frame the source has run dry.
    ALint state = 0;
    alGetSourcei(source_, AL_SOURCE_STATE, &state);
    // Before the first `alSourcePlay` the state is AL_INITIAL, so `Play` does that start itself.
    // Without a new piece there is nothing to restart for.
    if (state == AL_STOPPED && queued)
        alSourcePlay(source_);
}

void AudioVoice::Upload(ALuint buffer, const Samples& samples, int channels) {
    const Samples converted = Convert(samples, channels, spatial_ ? 1 : 2);
    alBufferData(buffer, spatial_ ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, converted.data(),
                 static_cast<ALsizei>(converted.size() * sizeof(std::int16_t)), rate_);
}

bool AudioVoice::QueueNext() {
    // At 44100 Hz with two channels: 11025 × 2 = 22050 samples.
    Samples samples(static_cast<size_t>(rate_ * SecondsInBuffer) * file_->Channels());
    size_t count = file_->Read(samples);
    if (loop_ && count < samples.size()) {
        file_->Rewind();  // The beginning follows in the same buffer, so there is no gap.
        count += file_->Read(std::span(samples).subspan(count));
    }
    // A short last piece is still queued; only the next call, which reads nothing, marks the end.
    // A looping file gets here with 0 only if its beginning yields nothing either.
    ended_ = count == 0;
    if (ended_)
        return false;
    samples.resize(count);
    Upload(free_.back(), samples, file_->Channels());
    alSourceQueueBuffers(source_, 1, &free_.back());
    free_.pop_back();
    return true;
}

}  // namespace Engine
