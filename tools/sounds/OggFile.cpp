/*
 * Encodes a sound as Ogg Vorbis and replaces the target only when the two differ by more than a
 * small tolerance. WriteOgg encodes to a ".new" file beside the target, decodes both, and then
 * removes the new one or renames it over the old. The target stays untouched until the new file is
 * complete, and failures of libsndfile are thrown with the path in front.
 */
#include "tools/sounds/OggFile.h"

#include <fmt/format.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

namespace Sounds {

namespace {

namespace fs = std::filesystem;

using File = std::unique_ptr<SNDFILE, decltype(&sf_close)>;

File Open(const fs::path& path, int mode, SF_INFO& info) {
    File file(sf_open(path.c_str(), mode, &info), &sf_close);
    if (!file)
        throw std::runtime_error(fmt::format("{}: {}", path.string(), sf_strerror(nullptr)));
    return file;
}

std::vector<float> Read(const fs::path& path) {
    SF_INFO info{};
    const File file = Open(path, SFM_READ, info);
    std::vector<float> samples(info.frames * info.channels);
    // Keeps only the frames that were really decoded, should the header promise more.
    samples.resize(sf_readf_float(file.get(), samples.data(), info.frames) * info.channels);
    return samples;
}

void Encode(const fs::path& path, const Sound& sound, double quality) {
    const int channels = static_cast<int>(sound.channels.size());
    SF_INFO info{};
    info.samplerate = SampleRate;
    info.channels = channels;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    const File file = Open(path, SFM_WRITE, info);
    // The quality has to be set before the first samples are written.
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // libsndfile 1.2.0 crashes when it gets a whole track at once.
    constexpr int Block = 4096;
    std::vector<float> block;
    for (int begin = 0; begin < sound.Length(); begin += Block) {
        const int end = std::min(begin + Block, sound.Length());
        block.clear();
        // libsndfile wants the channels interleaved: left 0, right 0, left 1, right 1.
        for (int n = begin; n < end; ++n) {
            for (const auto& channel : sound.channels)
                block.push_back(channel[n]);
        }
        if (sf_writef_float(file.get(), block.data(), end - begin) != end - begin)
            throw std::runtime_error(fmt::format("{}: {}", path.string(), sf_strerror(file.get())));
    }
}

bool SoundsLike(const fs::path& path, const std::vector<float>& wanted) {
    if (!fs::exists(path))
        return false;
    const std::vector<float> there = Read(path);
    // Different lengths never match, as both ends are given.
    return std::equal(there.begin(), there.end(), wanted.begin(), wanted.end(),
                      [](float a, float b) { return std::abs(a - b) < 0.001f; });
}

}  // namespace

void WriteOgg(const fs::path& path, const Sound& sound, double quality) {
    fs::create_directories(path.parent_path());
    const fs::path fresh = path.string() + ".new";
    Encode(fresh, sound, quality);
    // Decoded is compared with decoded: the encoding is lossy, so `sound` itself would not match.
    // Encode has closed the file by now.
    if (SoundsLike(path, Read(fresh)))
        fs::remove(fresh);
    else
        fs::rename(fresh, path);
}

}  // namespace Sounds
