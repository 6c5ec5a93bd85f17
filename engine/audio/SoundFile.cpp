/*
 * Decodes a sound from a string in memory by giving libsndfile callbacks that treat the string as
 * a file. `at_` is the position in the encoded bytes and is moved only by those callbacks; `Read`
 * and `Rewind` work on decoded samples and reach the bytes through libsndfile.
 */
#include "engine/audio/SoundFile.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <cstring>

#include "engine/core/Errors.h"

namespace Engine {

SoundFile::SoundFile(const std::string& bytes) : bytes_(bytes) {
    // libsndfile gives these functions the object; all of them run inside its own calls.
    SF_VIRTUAL_IO access{};
    access.get_filelen = [](void* file) -> sf_count_t {
        return static_cast<SoundFile*>(file)->bytes_.size();
    };
    access.seek = [](sf_count_t offset, int from, void* file) -> sf_count_t {
        auto& self = *static_cast<SoundFile*>(file);
        const auto size = static_cast<std::int64_t>(self.bytes_.size());
        const std::int64_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? self.at_ : size;
        // Positions stay within the bytes: with 1000 of them, an offset of -10 from the end gives
        // 990, and -2000 gives 0.
        return self.at_ = std::clamp<std::int64_t>(base + offset, 0, size);
    };
    access.read = [](void* target, sf_count_t count, void* file) -> sf_count_t {
        auto& self = *static_cast<SoundFile*>(file);
        const auto size = static_cast<std::int64_t>(self.bytes_.size());
        // At 990 of 1000 bytes, a request for 64 copies 10; at the end it copies 0.
        count = std::clamp<std::int64_t>(count, 0, size - self.at_);
        std::memcpy(target, self.bytes_.data() + self.at_, count);
        self.at_ += count;
        return count;
    };
    access.tell = [](void* file) -> sf_count_t { return static_cast<SoundFile*>(file)->at_; };
    file_ = sf_open_virtual(&access, SFM_READ, &info_, this);
    if (!file_)
        throw FormatError(sf_strerror(nullptr));
    // The destructor doesn't run for an object whose constructor throws, so the file is closed
    // here.
    if (info_.channels > 2) {
        sf_close(file_);
        throw FormatError(fmt::format("expected 1 or 2 channels, got {}", info_.channels));
    }
}

SoundFile::~SoundFile() {
    sf_close(file_);
}

// The size must be a multiple of the channels, as libsndfile requires. A negative result becomes
// 0.
size_t SoundFile::Read(std::span<std::int16_t> samples) {
    return std::max<sf_count_t>(sf_read_short(file_, samples.data(), samples.size()), 0);
}

void SoundFile::Rewind() {
    sf_seek(file_, 0, SEEK_SET);
}

}  // namespace Engine
