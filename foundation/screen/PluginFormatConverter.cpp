/*
 * Translates pixel format numbers into the engine's texture formats with a table that is read by
 * position. Numbers start at 1, so entry n - 1 belongs to number n. The table must keep the order
 * and length of PluginTextureFormat: an entry added, removed or moved on one side alone would give
 * wrong formats from there on. Some entries differ in name from their number: ATC_RGB4 gives
 * ETC_RGB4 and ATC_RGBA8 gives ETC2_RGBA8.
 */
#include "foundation/screen/PluginFormatConverter.h"

#include <iterator>

namespace PluginFormatConverter {

namespace {

using enum Engine::TextureFormat;

/// In the order of PluginTextureFormat. Most have the same name; some stand for formats that the
/// engine doesn't know under theirs.
constexpr Engine::TextureFormat Formats[] = {Alpha8,
                                             ARGB4444,
                                             RGB24,
                                             RGBA32,
                                             ARGB32,
                                             RGB565,
                                             R16,
                                             DXT1,
                                             DXT5,
                                             RGBA4444,
                                             BGRA32,
                                             RHalf,
                                             RGHalf,
                                             RGBAHalf,
                                             RFloat,
                                             RGFloat,
                                             RGBAFloat,
                                             YUY2,
                                             PVRTC_RGB2,
                                             PVRTC_RGBA2,
                                             PVRTC_RGB4,
                                             PVRTC_RGBA4,
                                             ETC_RGB4,
                                             ETC_RGB4,
                                             ETC2_RGBA8,
                                             EAC_R,
                                             Alpha8,
                                             Alpha8,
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
                                             ASTC_RGBA_12x12};

}  // namespace

Engine::TextureFormat engineFormat(int pluginFormat) {
    // The number is a plain int and may hold anything, so both ends are checked before it becomes
    // an index. The upper limit follows the size of the table, and needs no change when formats
    // are appended.
    const bool isKnown = pluginFormat >= 1 && pluginFormat <= static_cast<int>(std::size(Formats));
    // Number 1 reads entry 0, Alpha8; 24 reads entry 23, ETC_RGB4; 44 reads the last one,
    // ASTC_RGBA_12x12. 0 and 45 fall back to RGBA32.
    return isKnown ? Formats[pluginFormat - 1] : RGBA32;
}

}  // namespace PluginFormatConverter
