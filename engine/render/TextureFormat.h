#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "engine/math/Color.h"

namespace Engine {

/// How the pixels of a texture lie in memory: channels in the order of their names.
/// The numbered ones are read from files; the others may have any number.
enum class TextureFormat {
    None = 0,
    Alpha8 = 1,
    RGB24 = 3,
    RGBA32 = 4,
    DXT1 = 10,
    DXT5 = 12,
    PVRTC_RGB2 = 30,
    PVRTC_RGBA2 = 31,
    PVRTC_RGB4 = 32,
    PVRTC_RGBA4 = 33,
    ETC_RGB4 = 34,

    DXT3 = 100,
    ARGB32,
    BGRA32,
    ARGB4444,
    RGBA4444,
    RGB565,
    R16,
    RHalf,
    RGHalf,
    RGBAHalf,
    RFloat,
    RGFloat,
    RGBAFloat,
    YUY2,
    ATC_RGB4,
    ATC_RGBA8,
    EAC_R,
    EAC_R_SIGNED,
    EAC_RG,
    EAC_RG_SIGNED,
    ETC2_RGB,
    ETC2_RGBA1,
    ETC2_RGBA8,
    ASTC_RGB_4x4,
    ASTC_RGB_5x5,
    ASTC_RGB_6x6,
    ASTC_RGB_8x8,
    ASTC_RGB_10x10,
    ASTC_RGB_12x12,
    ASTC_RGBA_4x4,
    ASTC_RGBA_5x5,
    ASTC_RGBA_6x6,
    ASTC_RGBA_8x8,
    ASTC_RGBA_10x10,
    ASTC_RGBA_12x12,
};

/// "DXT5"; empty for a number that is none of the formats.
std::string_view FormatName(TextureFormat format);

/// What the drawing layer must know about a format.
struct TextureFormatInfo {
    TextureFormat format;
    std::string_view name;
    int blockSize;      // Pixels a side of one block; 1 for plain formats, 0: can't be used here.
    int blockBytes;     // Bytes of one block
    uint32_t internal;  // OpenGL's names for the format on the card and of the data
    uint32_t layout;
    uint32_t type;
    int channels;

    bool Usable() const { return blockSize > 0; }
    bool Compressed() const { return blockSize > 1; }
    size_t RowBytes(int width) const;
    size_t LevelBytes(int width, int height) const;
};

const TextureFormatInfo& InfoOf(TextureFormat format);

/// One pixel of a plain format. Channels that the format lacks read 0, alpha 1; a one-channel
/// format has its value in all four.
Color ReadPixel(const TextureFormatInfo& format, const std::byte* pixel);
void WritePixel(const TextureFormatInfo& format, std::byte* pixel, const Color& color);

/// Half-precision floats, as textures and render targets hold them.
uint16_t ToHalf(float value);
float FromHalf(uint16_t half);

}  // namespace Engine
