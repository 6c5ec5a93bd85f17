/*
 * Ties each texture format to its block size and its OpenGL names, and converts single pixels
 * between their bytes in memory and a Color. Everything hangs on the Formats table: InfoOf finds
 * the entry, and the size and pixel functions work from that entry alone. ReadPixel and WritePixel
 * mirror each other case by case, so a changed channel order must be changed in both and fit the
 * order and type that the table gives OpenGL. Half floats pass through ToHalf and FromHalf, which
 * need no OpenGL and no table.
 */
#include "engine/render/TextureFormat.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace Engine {

namespace {

using enum TextureFormat;

// Format, name, pixels a side and bytes of a block, format on the card, order, type, channels.
constexpr TextureFormatInfo Formats[] = {
    {None, "", 0, 0, 0, 0, 0, 0},
    {Alpha8, "Alpha8", 1, 1, GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1},
    {RGB24, "RGB24", 1, 3, GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE, 3},
    {RGBA32, "RGBA32", 1, 4, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4},
    {DXT1, "DXT1", 4, 8, GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, 0, 0, 4},
    {DXT3, "DXT3", 4, 16, GL_COMPRESSED_RGBA_S3TC_DXT3_EXT, 0, 0, 4},
    {DXT5, "DXT5", 4, 16, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, 0, 0, 4},
    {PVRTC_RGB2, "PVRTC_RGB2", 0, 0, 0, 0, 0, 0},
    {PVRTC_RGBA2, "PVRTC_RGBA2", 0, 0, 0, 0, 0, 0},
    {PVRTC_RGB4, "PVRTC_RGB4", 0, 0, 0, 0, 0, 0},
    {PVRTC_RGBA4, "PVRTC_RGBA4", 0, 0, 0, 0, 0, 0},
    // Every ETC1 picture is an ETC2 picture too.
    {ETC_RGB4, "ETC_RGB4", 4, 8, GL_COMPRESSED_RGB8_ETC2, 0, 0, 3},
    {ARGB32, "ARGB32", 1, 4, GL_RGBA8, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8, 4},
    {BGRA32, "BGRA32", 1, 4, GL_RGBA8, GL_BGRA, GL_UNSIGNED_BYTE, 4},
    {ARGB4444, "ARGB4444", 1, 2, GL_RGBA4, GL_BGRA, GL_UNSIGNED_SHORT_4_4_4_4_REV, 4},
    {RGBA4444, "RGBA4444", 1, 2, GL_RGBA4, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4, 4},
    {RGB565, "RGB565", 1, 2, GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, 3},
    {R16, "R16", 1, 2, GL_R16, GL_RED, GL_UNSIGNED_SHORT, 1},
    {RHalf, "RHalf", 1, 2, GL_R16F, GL_RED, GL_HALF_FLOAT, 1},
    {RGHalf, "RGHalf", 1, 4, GL_RG16F, GL_RG, GL_HALF_FLOAT, 2},
    {RGBAHalf, "RGBAHalf", 1, 8, GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 4},
    {RFloat, "RFloat", 1, 4, GL_R32F, GL_RED, GL_FLOAT, 1},
    {RGFloat, "RGFloat", 1, 8, GL_RG32F, GL_RG, GL_FLOAT, 2},
    {RGBAFloat, "RGBAFloat", 1, 16, GL_RGBA32F, GL_RGBA, GL_FLOAT, 4},
    {YUY2, "YUY2", 0, 0, 0, 0, 0, 0},
    {ATC_RGB4, "ATC_RGB4", 0, 0, 0, 0, 0, 0},
    {ATC_RGBA8, "ATC_RGBA8", 0, 0, 0, 0, 0, 0},
    {EAC_R, "EAC_R", 4, 8, GL_COMPRESSED_R11_EAC, 0, 0, 1},
    {EAC_R_SIGNED, "EAC_R_SIGNED", 4, 8, GL_COMPRESSED_SIGNED_R11_EAC, 0, 0, 1},
    {EAC_RG, "EAC_RG", 4, 16, GL_COMPRESSED_RG11_EAC, 0, 0, 2},
    {EAC_RG_SIGNED, "EAC_RG_SIGNED", 4, 16, GL_COMPRESSED_SIGNED_RG11_EAC, 0, 0, 2},
    {ETC2_RGB, "ETC2_RGB", 4, 8, GL_COMPRESSED_RGB8_ETC2, 0, 0, 3},
    {ETC2_RGBA1, "ETC2_RGBA1", 4, 8, GL_COMPRESSED_RGB8_PUNCHTHROUGH_ALPHA1_ETC2, 0, 0, 4},
    {ETC2_RGBA8, "ETC2_RGBA8", 4, 16, GL_COMPRESSED_RGBA8_ETC2_EAC, 0, 0, 4},
    {ASTC_RGB_4x4, "ASTC_RGB_4x4", 0, 0, 0, 0, 0, 0},
    {ASTC_RGB_5x5, "ASTC_RGB_5x5", 0, 0, 0, 0, 0, 0},
    {ASTC_RGB_6x6, "ASTC_RGB_6x6", 0, 0, 0, 0, 0, 0},
    {ASTC_RGB_8x8, "ASTC_RGB_8x8", 0, 0, 0, 0, 0, 0},
    {ASTC_RGB_10x10, "ASTC_RGB_10x10", 0, 0, 0, 0, 0, 0},
    {ASTC_RGB_12x12, "ASTC_RGB_12x12", 0, 0, 0, 0, 0, 0},
    {ASTC_RGBA_4x4, "ASTC_RGBA_4x4", 0, 0, 0, 0, 0, 0},
    {ASTC_RGBA_5x5, "ASTC_RGBA_5x5", 0, 0, 0, 0, 0, 0},
    {ASTC_RGBA_6x6, "ASTC_RGBA_6x6", 0, 0, 0, 0, 0, 0},
    {ASTC_RGBA_8x8, "ASTC_RGBA_8x8", 0, 0, 0, 0, 0, 0},
    {ASTC_RGBA_10x10, "ASTC_RGBA_10x10", 0, 0, 0, 0, 0, 0},
    {ASTC_RGBA_12x12, "ASTC_RGBA_12x12", 0, 0, 0, 0, 0, 0},
};

// 255 gives exactly 1, so full brightness survives a round trip through ToByte.
float Byte(const std::byte* pixel, int index) {
    return std::to_integer<int>(pixel[index]) / 255.0f;
}

// Clamped before it is scaled, as a value outside 0 to 1 wouldn't fit a byte. Rounds to the
// nearest: 0.5 becomes 127.5 and then 128.
std::byte ToByte(float value) {
    return std::byte(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
}

// Bits of a packed 16-bit pixel.
float Bits(uint16_t pixel, int shift, int count) {
    const int most = (1 << count) - 1;
    // The shift binds tighter than the mask. Dividing by the largest value of the field makes a
    // full field 1: 0xF800 with shift 11 and 5 bits is 31 / 31.
    return static_cast<float>(pixel >> shift & most) / most;
}

// The inverse of Bits, already in its place so that the fields can be joined with |. 0.5 in 5 bits
// at shift 11 is 15.5, rounded to 16, thus 0x8000.
int ToBits(float value, int shift, int count) {
    return static_cast<int>(std::lround(std::clamp(value, 0.0f, 1.0f) * ((1 << count) - 1)))
           << shift;
}

// Copied instead of cast, since a pixel's bytes need not be aligned for T. The index counts values
// of T, not bytes, and the bytes are taken in the machine's own order.
template <class T>
T Read(const std::byte* pixel, int index = 0) {
    T value;
    std::memcpy(&value, pixel + index * sizeof(T), sizeof(T));
    return value;
}

template <class T>
void Write(std::byte* pixel, T value, int index = 0) {
    std::memcpy(pixel + index * sizeof(T), &value, sizeof(T));
}

// For float and half formats only: whatever isn't GL_FLOAT is read as a half.
float Channel(const TextureFormatInfo& format, const std::byte* pixel, int index) {
    return format.type == GL_FLOAT ? Read<float>(pixel, index)
                                   : FromHalf(Read<uint16_t>(pixel, index));
}

}  // namespace

// The reference points into the constant table and stays valid. A number without an entry gets the
// first one, None, whose block size of 0 makes it unusable; that entry must therefore stay first.
const TextureFormatInfo& InfoOf(TextureFormat format) {
    for (const auto& info : Formats) {
        if (info.format == format)
            return info;
    }
    return Formats[0];
}

std::string_view FormatName(TextureFormat format) {
    return InfoOf(format).name;
}

// Rounds up to whole blocks, without padding at the end: 5 pixels of DXT1 are (5 + 3) / 4 = 2
// blocks, 16 bytes. The check also keeps a block size of 0 out of the division.
size_t TextureFormatInfo::RowBytes(int width) const {
    return Usable() ? static_cast<size_t>((width + blockSize - 1) / blockSize) * blockBytes : 0;
}

// Rows of blocks, rounded up as well: 5 x 5 in DXT1 is 2 rows of 16 bytes, 32 in all, and a 1 x 1
// level still takes a whole block.
size_t TextureFormatInfo::LevelBytes(int width, int height) const {
    return Usable() ? RowBytes(width) * ((height + blockSize - 1) / blockSize) : 0;
}

// The pointer must have one pixel's bytes behind it. Formats without single pixels end in the
// default case, and nothing is read.
Color ReadPixel(const TextureFormatInfo& format, const std::byte* p) {
    const auto packed = [&] { return Read<uint16_t>(p); };
    const auto grey = [](float value) { return Color{value, value, value, value}; };
    switch (format.format) {
        case Alpha8:
            return grey(Byte(p, 0));
        case RGB24:
            return {Byte(p, 0), Byte(p, 1), Byte(p, 2), 1};
        case RGBA32:
            return {Byte(p, 0), Byte(p, 1), Byte(p, 2), Byte(p, 3)};
        case ARGB32:
            // Alpha is the first byte in memory. The table's GL_BGRA with GL_UNSIGNED_INT_8_8_8_8
            // says the same on a little-endian machine, where the lowest byte of the number comes
            // first.
            return {Byte(p, 1), Byte(p, 2), Byte(p, 3), Byte(p, 0)};
        case BGRA32:
            return {Byte(p, 2), Byte(p, 1), Byte(p, 0), Byte(p, 3)};
        case ARGB4444:
            // Here the name goes from the highest bits down: 0x8F00 has alpha 8 / 15, red 1, and
            // no green or blue.
            return {Bits(packed(), 8, 4), Bits(packed(), 4, 4), Bits(packed(), 0, 4),
                    Bits(packed(), 12, 4)};
        case RGBA4444:
            return {Bits(packed(), 12, 4), Bits(packed(), 8, 4), Bits(packed(), 4, 4),
                    Bits(packed(), 0, 4)};
        case RGB565:
            return {Bits(packed(), 11, 5), Bits(packed(), 5, 6), Bits(packed(), 0, 5), 1};
        case R16:
            return grey(Bits(packed(), 0, 16));
        case RHalf:
        case RFloat:
            return grey(Channel(format, p, 0));
        case RGHalf:
        case RGFloat:
            return {Channel(format, p, 0), Channel(format, p, 1), 0, 1};
        case RGBAHalf:
        case RGBAFloat:
            return {Channel(format, p, 0), Channel(format, p, 1), Channel(format, p, 2),
                    Channel(format, p, 3)};
        default:
            return {};
    }
}

void WritePixel(const TextureFormatInfo& format, std::byte* p, const Color& c) {
    // Writes in the order of the list and moves p on, so each case lists its channels as they lie
    // in memory.
    const auto bytes = [&](std::initializer_list<float> values) {
        for (const float value : values)
            *p++ = ToByte(value);
    };
    switch (format.format) {
        case Alpha8:
            // The single channel is taken from alpha here, but from red in R16, RHalf and RFloat.
            return bytes({c.a});
        case RGB24:
            return bytes({c.r, c.g, c.b});
        case RGBA32:
            return bytes({c.r, c.g, c.b, c.a});
        case ARGB32:
            return bytes({c.a, c.r, c.g, c.b});
        case BGRA32:
            return bytes({c.b, c.g, c.r, c.a});
        case ARGB4444:
            return Write<uint16_t>(
                p, ToBits(c.a, 12, 4) | ToBits(c.r, 8, 4) | ToBits(c.g, 4, 4) | ToBits(c.b, 0, 4));
        case RGBA4444:
            return Write<uint16_t>(
                p, ToBits(c.r, 12, 4) | ToBits(c.g, 8, 4) | ToBits(c.b, 4, 4) | ToBits(c.a, 0, 4));
        case RGB565:
            return Write<uint16_t>(p, ToBits(c.r, 11, 5) | ToBits(c.g, 5, 6) | ToBits(c.b, 0, 5));
        case R16:
            return Write<uint16_t>(p, ToBits(c.r, 0, 16));
        default:
            break;
    }
    // Float and half formats arrive here and are stored unclamped, so values below 0 or above 1
    // are kept. Compressed formats arrive too, but their type is 0, so neither branch writes.
    const float channels[] = {c.r, c.g, c.b, c.a};
    for (int i = 0; i < format.channels; ++i) {
        if (format.type == GL_FLOAT)
            Write(p, channels[i], i);
        else if (format.type == GL_HALF_FLOAT)
            Write(p, ToHalf(channels[i]), i);
    }
}

uint16_t ToHalf(float value) {
    const uint32_t bits = std::bit_cast<uint32_t>(value);
    // Moves the sign from bit 31 to bit 15, where a half has it.
    const uint32_t sign = bits >> 16 & 0x8000;
    const float size = std::abs(value);
    // Must be tested by itself: comparisons with NaN are false, so it would fall through to the
    // shifting below.
    if (std::isnan(value))
        return static_cast<uint16_t>(sign | 0x7e00);
    // The largest half is 65504 and the next step would be 65536; 65520 lies midway, and the tie
    // goes up. Infinity takes this way too.
    if (size >= 65520)  // Rounds up beyond the largest half
        return static_cast<uint16_t>(sign | 0x7c00);
    // That step is 2^-24, so the scaled size is the fraction itself. If it rounds up to 1024, the
    // result is 0x400, which is just the smallest normal half.
    if (size < 0x1p-14f)  // Below the smallest normal half the step is fixed.
        return static_cast<uint16_t>(sign | std::lrint(size * 0x1p24f));
    // Changes the exponent's bias from 127 to 15. 1.0 is 0x3f800000, becomes 0x07800000 and, 13
    // bits lower, 0x3c00. For the rounding, 0xfff alone leaves a tie of 0x1000 just short of a
    // carry; the lowest bit that is kept adds the missing 1 when it is odd.
    const uint32_t shifted = (bits & 0x7fffffff) - (112u << 23);
    // To the nearest, ties to even; a carry moves into the exponent, as it should.
    return static_cast<uint16_t>(sign | ((shifted + 0xfff + (shifted >> 13 & 1)) >> 13));
}

// Exact, as a float can hold every half. Normal numbers get their implied leading bit back as
// 1024: 0x3c00 has exponent 15 and fraction 0, so 1024 * 2^-10 = 1. Exponent 0 has no such bit.
float FromHalf(uint16_t half) {
    const int exponent = half >> 10 & 31;
    const int fraction = half & 1023;
    float size;
    if (exponent == 31)
        size = fraction ? NAN : INFINITY;
    else if (exponent == 0)
        size = std::ldexp(static_cast<float>(fraction), -24);
    else
        size = std::ldexp(static_cast<float>(fraction + 1024), exponent - 25);
    return half & 0x8000 ? -size : size;
}

}  // namespace Engine
