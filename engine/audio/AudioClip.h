#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace Engine {

/// A sound that an `AudioSource` can play: a file .ogg, .flac or .wav among the resources or in a
/// bundle. Short ones are decoded once; those over 20 seconds while they play.
class AudioClip : public Asset {
public:
    enum class LoadState {
        Loading,  // Only before a load has ended: who holds a clip sees one of the others.
        Ready,
        Failed
    };

    /// Any thread. A damaged file gives an error line with the name, and a clip that is silent.
    AudioClip(std::string name, std::string bytes);

    LoadState State() const { return state_; }
    /// In seconds.
    double Length() const;
    int Channels() const { return channels_; }
    /// Samples a second.
    int Rate() const { return rate_; }

    /// All samples, interleaved; none when the clip is to be decoded while it plays.
    const std::vector<std::int16_t>& Samples() const { return samples_; }
    /// The file, if it is needed to play.
    const std::shared_ptr<const std::string>& File() const { return file_; }

private:
    void Decode(const std::string& bytes);

    LoadState state_ = LoadState::Loading;
    int channels_ = 1;
    int rate_ = 1;
    std::int64_t length_ = 0;
    std::vector<std::int16_t> samples_;
    std::shared_ptr<const std::string> file_;
};

}  // namespace Engine
