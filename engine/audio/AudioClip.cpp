/*
 * Loads sound files as clips that are either decoded at once or kept as file bytes for playing.
 * The constructor runs Decode, and an empty sample list after it means that the clip is to be
 * streamed. Faults end in the state Failed and a log line.
 */
#include "engine/audio/AudioClip.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundFile.h"
#include "engine/core/Log.h"

namespace Engine {

namespace {

constexpr int LongestDecoded = 20;  // seconds

Ref<Asset> Load(const AssetFile& file) {
    return Make<AudioClip>(file.library.Describe(file.file), file.bytes);
}

const bool Registered = Resources::RegisterKind(".ogg", Load) &&
                        Resources::RegisterKind(".flac", Load) &&
                        Resources::RegisterKind(".wav", Load);

}  // namespace

AudioClip::AudioClip(std::string name, std::string bytes) {
    try {
        Decode(bytes);
        state_ = LoadState::Ready;
        if (samples_.empty())
            file_ = std::make_shared<const std::string>(std::move(bytes));
    } catch (const std::exception& exception) {
        Log::Exception(name, exception);
        state_ = LoadState::Failed;
    }
    SetName(std::move(name));
}

double AudioClip::Length() const {
    // Length counts samples per channel: 441000 at a rate of 44100 are 10 seconds. The initial
    // rate of 1 keeps this defined when the file couldn't be opened.
    return static_cast<double>(length_) / rate_;
}

void AudioClip::Decode(const std::string& bytes) {
    SoundFile file(bytes);
    channels_ = file.Channels();
    rate_ = file.Rate();
    length_ = file.Length();
    // Exactly 20 seconds are still decoded.
    if (Length() > LongestDecoded)
        return;
    // The file's own length is only a claim.
    std::vector<std::int16_t> block(1 << 16);
    while (const size_t count = file.Read(block))
        samples_.insert(samples_.end(), block.begin(), block.begin() + count);
    // Two channels with 88200 values make a length of 44100.
    length_ = static_cast<std::int64_t>(samples_.size()) / channels_;
    if (samples_.empty())
        throw FormatError("no samples");
}

}  // namespace Engine
