/*
 * Parses the headers of DDS and PVR files and reads the pixels of a single level. `Parse` checks
 * the header, hands format and size to `SetPicture` and leaves the stream just behind the header.
 * `ReadDataLevel` counts from that position, so it has to follow on the same stream, which must be
 * able to seek. Faults in the data end in a FormatError.
 */
#include "resources/textures/RawReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <istream>
#include <map>
#include <string_view>

#include "engine/core/Errors.h"
#include "engine/render/ImageCodec.h"

namespace EngineRawLoader {

using Engine::FormatError;
using Engine::TextureFormat;

namespace {

// Puts little-endian words together byte by byte, whatever the order of the machine: 7C 00 00 00
// becomes 124.
template <size_t N>
std::array<uint32_t, N> ReadWords(std::istream& file) {
    std::array<unsigned char, N * 4> bytes;
    if (!file.read(reinterpret_cast<char*>(bytes.data()), bytes.size()))
        throw FormatError("the file ends in its header");
    std::array<uint32_t, N> words;
    for (size_t i = 0; i < N; ++i)
        words[i] = bytes[4 * i] | bytes[4 * i + 1] << 8 | bytes[4 * i + 2] << 16 |
                   uint32_t{bytes[4 * i + 3]} << 24;
    return words;
}

// Packs four ASCII characters in the byte order of `ReadWords`, so the result compares directly
// with a header word. The text needs at least four characters.
constexpr uint32_t Code(std::string_view text) {
    return text[0] | text[1] << 8 | text[2] << 16 | text[3] << 24;
}

int64_t LevelBytes(TextureFormat format, int width, int height) {
    // No card here shows PVRTC, so the list of formats has no sizes of it.
    switch (format) {
        case TextureFormat::PVRTC_RGB2:
        case TextureFormat::PVRTC_RGBA2:
            // Two bits a pixel: 64 x 64 pixels take 1024 bytes, and with four bits 2048. The
            // multiplication is done in 64 bits so that large sides can't overflow.
            return int64_t{width} * height / 4;
        case TextureFormat::PVRTC_RGB4:
        case TextureFormat::PVRTC_RGBA4:
            return int64_t{width} * height / 2;
        default:
            return static_cast<int64_t>(Engine::InfoOf(format).LevelBytes(width, height));
    }
}

}  // namespace

void RawReader::SetPicture(TextureFormat format, uint32_t width, uint32_t height) {
    constexpr uint32_t Largest = Engine::ImageCodec::LargestSide;
    // Tested while the numbers are still unsigned, before the casts to int. A width of at least 1
    // is also what the clamp in `ReadDataLevel` relies on.
    if (width == 0 || height == 0 || width > Largest || height > Largest)
        throw FormatError(fmt::format("a picture of {} x {} pixels", width, height));
    format_ = format;
    width_ = static_cast<int>(width);
    height_ = static_cast<int>(height);
}

void RawReader::ReadDataLevel(std::istream& file, int size) {
    size = std::clamp(size, 1, width_);
    levelWidth_ = width_;
    levelHeight_ = height_;
    int64_t skipped = 0;
    // For PVRTC with four bits, 1024 x 512 pixels and a wanted size of 300, the levels of 262144
    // and 65536 bytes are skipped, and the one of 256 x 128 with 16384 bytes is read. Only the
    // width decides; sides stop at 1.
    while (levelWidth_ > size) {
        skipped += LevelBytes(format_, levelWidth_, levelHeight_);
        levelWidth_ = std::max(1, levelWidth_ / 2);
        levelHeight_ = std::max(1, levelHeight_ / 2);
    }
    // Compared before memory is taken: a header may promise anything.
    const int64_t start = file.tellg();
    const int64_t length = LevelBytes(format_, levelWidth_, levelHeight_);
    // What is left behind the skipped levels. It is negative when the file ends within them, which
    // the message shows as 0.
    const int64_t rest = file.seekg(0, std::ios::end).tellg() - std::streampos(start) - skipped;
    if (rest < length)
        throw FormatError(fmt::format("expected {} bytes for the level of {} pixels, got {}",
                                      length, levelWidth_, std::max<int64_t>(rest, 0)));
    imageData_.resize(length);
    // Measuring the length moved the stream to its end, so it has to be set back.
    file.seekg(start + skipped);
    if (!file.read(imageData_.data(), length))
        throw FormatError("the level can't be read");
}

void DDSImage::Parse(std::istream& file) {
    // Words of the header: its marks, height, width, and the kind of pixels.
    enum { Magic = 0, Size = 1, Height = 3, Width = 4, Flags = 20, FourCC = 21, Words = 32 };
    // 32 words are 128 bytes: the mark of four and the header of 124, whose size is checked next.
    const auto header = ReadWords<Words>(file);
    if (header[Magic] != Code("DDS ") || header[Size] != 124)
        throw FormatError("no DDS file");
    constexpr uint32_t HasFourCC = 4;
    // Without the flag the code is 0, which isn't in the table, so uncompressed files end as
    // unknown.
    const uint32_t code = header[Flags] & HasFourCC ? header[FourCC] : 0;
    const std::map<uint32_t, TextureFormat> formats = {{Code("DXT1"), TextureFormat::DXT1},
                                                       {Code("DXT3"), TextureFormat::DXT3},
                                                       {Code("DXT5"), TextureFormat::DXT5}};
    const auto format = formats.find(code);
    if (format == formats.end())
        throw FormatError("PixelFormat: UNKNOWN");
    SetPicture(format->second, header[Width], header[Height]);
}

void PVRImage::Parse(std::istream& file) {
    enum { Height = 1, Width = 2, Flags = 4, AlphaMask = 10, Words = 13 };
    const auto header = ReadWords<Words>(file);
    // The type doesn't tell whether PVRTC pixels have alpha; a mask other than 0 does.
    const bool hasAlpha = header[AlphaMask] != 0;
    const TextureFormat two = hasAlpha ? TextureFormat::PVRTC_RGBA2 : TextureFormat::PVRTC_RGB2;
    const TextureFormat four = hasAlpha ? TextureFormat::PVRTC_RGBA4 : TextureFormat::PVRTC_RGB4;
    const std::map<uint32_t, TextureFormat> formats = {{12, two},
                                                       {24, two},
                                                       {13, four},
                                                       {25, four},
                                                       {18, TextureFormat::RGBA32},
                                                       {21, TextureFormat::RGB24},
                                                       {22, TextureFormat::Alpha8},
                                                       {27, TextureFormat::Alpha8},
                                                       {32, TextureFormat::DXT1},
                                                       {36, TextureFormat::DXT5},
                                                       {54, TextureFormat::ETC_RGB4}};
    // The type is the lowest byte and the other flags are cut off: 0x8019 gives 25, PVRTC with
    // four bits.
    const uint32_t type = header[Flags] & 0xff;
    const auto format = formats.find(type);
    if (format == formats.end())
        throw FormatError(fmt::format("pixels of the unknown type {}", type));
    SetPicture(format->second, header[Width], header[Height]);
}

}  // namespace EngineRawLoader
