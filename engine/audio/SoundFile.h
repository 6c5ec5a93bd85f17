#pragma once

#include <sndfile.h>

#include <cstdint>
#include <span>
#include <string>

namespace Engine {

/// Reads the samples of an .ogg, .flac or .wav file that lies in memory.
class SoundFile {
public:
    /// Throws a FormatError for what is no sound, or has more than two channels. `bytes` must
    /// outlive this object.
    explicit SoundFile(const std::string& bytes);
    ~SoundFile();
    SoundFile(const SoundFile&) = delete;
    SoundFile& operator=(const SoundFile&) = delete;

    int Channels() const { return info_.channels; }
    int Rate() const { return info_.samplerate; }
    /// In samples of each channel, as the file says.
    std::int64_t Length() const { return info_.frames; }

    /// Fills the buffer with interleaved samples; fewer at the end. Returns how many came.
    size_t Read(std::span<std::int16_t> samples);
    void Rewind();

private:
    const std::string& bytes_;
    std::int64_t at_ = 0;
    SF_INFO info_{};
    SNDFILE* file_;
};

}  // namespace Engine
