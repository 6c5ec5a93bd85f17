/*
 * Reads the size of JPEG, PNG and WebP files from their first bytes, decodes them to pixels and
 * encodes pixels to PNG or JPEG, all in memory. Decoding goes from cheap to costly: the size in
 * the head, then a walk over chunks or markers, and SDL_image only for what passes both. Its
 * surface is converted to one of two formats and copied with the rows turned. Both encoders share
 * one path, where SDL writes through callbacks into a growing string. Nothing is kept between
 * calls.
 */
#include "engine/render/ImageCodec.h"

#include <SDL2/SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <memory>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace Engine::ImageCodec {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Callers check the length first: nothing here stops a read behind the end. The bytes 01 02 give
// 258, or 513 with `littleEndian`. Four bytes with the top bit set give a negative number, which
// `Decode` refuses as a side below 1.
int Number(std::string_view bytes, size_t at, int count, bool littleEndian = false) {
    int value = 0;
    // The cast keeps a byte such as 0xff from being widened as -1 where char is signed, which
    // would set all the higher bits.
    for (int i = 0; i < count; ++i)
        value = value << 8 | static_cast<uint8_t>(bytes[at + (littleEndian ? count - 1 - i : i)]);
    return value;
}

struct PngChunks {
    bool isWhole = false;
    int packedTexts = 0;
};

// Chunks of a length, four letters, data and a check sum, up to the one named IEND.
PngChunks ReadPngChunks(std::string_view file) {
    // A frame is the 4 bytes of length, 4 of name and 4 of check sum around the data.
    constexpr size_t Signature = 8, Frame = 12;
    PngChunks chunks;
    // A length that points behind the end just ends the loop, and `isWhole` stays false.
    for (size_t at = Signature; at + Frame <= file.size();) {
        const std::string_view name = file.substr(at + 4, 4);
        if (name == "IEND") {
            chunks.isWhole = true;
            break;
        }
        // The comparison adds 0 or 1. Plain tEXt chunks don't count, as there is nothing to unpack
        // in them.
        chunks.packedTexts += name == "zTXt" || name == "iTXt";
        // The cast makes a length with the top bit set a large step forward instead of one back.
        // An IHDR of 13 bytes at 8 leads to 8 + 12 + 13 = 33.
        at += Frame + static_cast<uint32_t>(Number(file, at, 4));
    }
    return chunks;
}

// IHDR has to be the first chunk, so its name is at 8 + 4 = 12 and the two sides follow at 16 and
// 20, which takes 24 bytes.
std::optional<Size> ReadPngSize(std::string_view file) {
    if (file.size() < 24 || file.substr(12, 4) != "IHDR")
        return {};
    return Size{Number(file, 16, 4), Number(file, 20, 4)};
}

// The start-of-frame markers, whose segments hold the size. The three left out lie in the same
// range but have other uses: Huffman tables, a reserved one and arithmetic coding.
bool BeginsPicture(int marker) {
    return marker >= 0xffc0 && marker <= 0xffcf && marker != 0xffc4 && marker != 0xffc8 &&
           marker != 0xffcc;
}

// Most markers begin a segment with a length; these are all that there is.
bool StandsAlone(int marker) {
    return marker <= 0xff01 || (marker >= 0xffd0 && marker <= 0xffd7);
}

// The place of the first marker that `wanted` accepts; npos when there is none.
template <class Wanted>
size_t FindJpgMarker(std::string_view file, Wanted&& wanted) {
    // Starts behind the two bytes that open the file. Nine bytes from the marker on must be there,
    // because `ReadJpgSize` reads up to the ninth of the place it gets.
    for (size_t at = 2; at + 9 <= file.size();) {
        const int marker = Number(file, at, 2);
        if (marker < 0xff00)
            break;
        if (wanted(marker))
            return at;
        // A segment's length counts its own two bytes but not the marker's: 16 moves on by 18.
        // Even a length of 0 moves by 2, so the loop comes to an end.
        if (marker == 0xffff)  // A filling byte.
            ++at;
        else
            at += StandsAlone(marker) ? 2 : 2 + Number(file, at + 2, 2);
    }
    return std::string_view::npos;
}

// Behind marker, length and one byte of precision the height comes first, at 5, then the width at
// 7.
std::optional<Size> ReadJpgSize(std::string_view file) {
    const size_t at = FindJpgMarker(file, BeginsPicture);
    if (at == std::string_view::npos)
        return {};
    return Size{Number(file, at + 7, 2), Number(file, at + 5, 2)};
}

// The decoder fills up what is missing with grey.
bool IsCutJpg(std::string_view file) {
    // `Decode` asks for every kind of file, so others must pass here.
    if (!file.starts_with("\xff\xd8"))
        return false;
    // The end marker is searched only behind the start of the picture data. One in an earlier
    // segment, as an embedded preview has, proves nothing about the picture itself.
    const size_t data = FindJpgMarker(file, [](int marker) { return marker == 0xffda; });
    return data == std::string_view::npos || file.find("\xff\xd9", data) == std::string_view::npos;
}

// Each scan goes over the whole picture, though it may be a few bytes.
bool HasTooManyScans(std::string_view file) {
    constexpr int MostScans = 100;  // Programs write about ten.
    constexpr std::string_view Scan = "\xff\xda";
    int scans = 0;
    // Counting stops at 101, which is enough to decide. Within picture data a 0xff is followed by
    // 0 or a restart marker, so the pair isn't found there by chance.
    if (file.starts_with("\xff\xd8"))
        for (size_t at = file.find(Scan); at != file.npos && scans <= MostScans;
             at = file.find(Scan, at + Scan.size()))
            ++scans;
    return scans > MostScans;
}

// The first chunk's name is at 12 and its data at 20. The 25 bytes are what VP8L needs, 4 from 21
// on; the other two kinds read up to byte 30.
std::optional<Size> ReadWebpSize(std::string_view file) {
    if (file.size() < 25)
        return {};
    const std::string_view kind = file.substr(12, 4);
    if (kind == "VP8X" && file.size() >= 30)
        return Size{Number(file, 24, 3, true) + 1, Number(file, 27, 3, true) + 1};
    if (kind == "VP8L") {
        // Behind one signature byte come 14 bits for each side, less one. 100x50 is stored as 99 +
        // (49 << 14) = 802915.
        const int bits = Number(file, 21, 4, true);
        return Size{(bits & 0x3fff) + 1, (bits >> 14 & 0x3fff) + 1};
    }
    // Here the sides are stored as they are, and the upper two bits of each 16 are a scale that
    // the mask removes.
    if (kind == "VP8 " && file.size() >= 30)
        return Size{Number(file, 26, 2, true) & 0x3fff, Number(file, 28, 2, true) & 0x3fff};
    return {};
}

// By the first bytes, as `ReadSize` does. SDL_image's own choice finds drawings of any size in
// files that begin like a picture.
Surface Load(std::string_view file) {
    const auto load = file.starts_with("\x89PNG") ? IMG_LoadPNG_RW
                      : file.starts_with("RIFF")  ? IMG_LoadWEBP_RW
                                                  : IMG_LoadJPG_RW;
    // The memory isn't copied: `file` has to last until the source is closed. The surface has
    // pixels of its own and may outlive both.
    SDL_RWops* source = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    Surface surface{load(source), SDL_FreeSurface};
    SDL_RWclose(source);
    return surface;
}

// Transparency comes in three forms: a channel, one colour that counts as clear, or palette
// entries. The pixels aren't looked at, so an opaque picture with an alpha channel still counts as
// having alpha.
bool HasAlpha(const SDL_Surface& surface) {
    if (surface.format->Amask || SDL_HasColorKey(const_cast<SDL_Surface*>(&surface)))
        return true;
    const SDL_Palette* palette = surface.format->palette;
    return palette && std::any_of(palette->colors, palette->colors + palette->ncolors,
                                  [](const SDL_Color& color) { return color.a != 255; });
}

// Takes the old surface over and frees it. The result is null when SDL can't convert.
Surface Convert(Surface surface, uint32_t format) {
    return {SDL_ConvertSurfaceFormat(surface.get(), format, 0), SDL_FreeSurface};
}

// Both directions turn the picture: files begin with the top row, textures with the bottom one.
void CopyRows(std::byte* to, size_t toPitch, const std::byte* from, size_t fromPitch, size_t bytes,
              int rows) {
    // Of three rows, row 0 lands in row 2. Only `bytes` of each row are copied, so padding within
    // either pitch is left out. The two memories must not overlap.
    for (int row = 0; row < rows; ++row)
        std::memcpy(to + (rows - 1 - row) * toPitch, from + row * fromPitch, bytes);
}

// A file that grows in memory.
struct Output {
    std::string bytes;
    // May lie behind the end after a `Seek`; the next `Write` then fills the gap with zeros.
    size_t position = 0;
};

// The pointer leads to a local of `Encode`, so the file is of no use once that returns.
Output& OutputOf(SDL_RWops* file) {
    return *static_cast<Output*>(file->hidden.unknown.data1);
}

// Returns the new place as SDL expects, or -1 with the place unchanged if it would be negative.
// With 100 bytes, -4 from the end gives 96.
Sint64 Seek(SDL_RWops* file, Sint64 offset, int from) {
    Output& output = OutputOf(file);
    const Sint64 base = from == RW_SEEK_SET   ? 0
                        : from == RW_SEEK_CUR ? static_cast<Sint64>(output.position)
                                              : static_cast<Sint64>(output.bytes.size());
    if (base + offset < 0)
        return -1;
    return static_cast<Sint64>(output.position = base + offset);
}

// Overwrites what is there and grows only for the rest, so a writer can go back and fill in a
// length. 8 bytes at 96 of 100 make 104.
size_t Write(SDL_RWops* file, const void* data, size_t size, size_t count) {
    Output& output = OutputOf(file);
    const size_t end = output.position + size * count;
    if (output.bytes.size() < end)
        output.bytes.resize(end);
    std::memcpy(output.bytes.data() + output.position, data, size * count);
    output.position = end;
    return count;
}

// Expects `pixels` to hold `height` full rows, without a check. Every format but RGB24 is taken
// for RGBA32. `save` returns 0 for success, like SDL_image's own functions.
template <class Save>
std::string Encode(const Image& image, Save&& save) {
    const auto& format = InfoOf(image.format);
    const size_t pitch = format.RowBytes(image.width);
    std::vector<std::byte> rows(image.pixels.size());
    CopyRows(rows.data(), pitch, image.pixels.data(), pitch, pitch, image.height);
    // The surface only points into `rows`, which is declared earlier and therefore outlives it.
    const Surface surface{
        SDL_CreateRGBSurfaceWithFormatFrom(
            rows.data(), image.width, image.height, format.blockBytes * 8, static_cast<int>(pitch),
            image.format == TextureFormat::RGB24 ? SDL_PIXELFORMAT_RGB24 : SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface};
    Output output;
    SDL_RWops* file = SDL_AllocRW();
    if (!surface || !file) {
        Log::Error(fmt::format("Can't write a picture: {}", SDL_GetError()));
        return {};
    }
    *file = {};
    file->type = SDL_RWOPS_UNKNOWN;
    file->hidden.unknown.data1 = &output;
    file->size = [](SDL_RWops* f) { return static_cast<Sint64>(OutputOf(f).bytes.size()); };
    file->seek = Seek;
    file->read = [](SDL_RWops*, void*, size_t, size_t) -> size_t { return 0; };
    file->write = Write;
    file->close = [](SDL_RWops* f) { return SDL_FreeRW(f), 0; };
    const int result = save(surface.get(), file);
    // The savers are told not to close the file, so it is freed here, whether they succeeded or
    // not.
    SDL_FreeRW(file);
    if (result != 0) {
        Log::Error(fmt::format("Can't write a picture: {}", SDL_GetError()));
        return {};
    }
    // A member of a local isn't moved by itself on return; without the move the whole file would
    // be copied.
    return std::move(output.bytes);
}

}  // namespace

std::optional<Size> ReadSize(std::string_view file) {
    if (file.starts_with("\x89PNG\r\n\x1a\n"))
        return ReadPngSize(file);
    if (file.starts_with("\xff\xd8"))
        return ReadJpgSize(file);
    // `substr` throws when it starts behind the end, so the length is tested before it.
    if (file.starts_with("RIFF") && file.size() > 12 && file.substr(8, 4) == "WEBP")
        return ReadWebpSize(file);
    return {};
}

// Each refusal is a `FormatError`. The order matters: the limits must hold before `Load`, which
// takes memory for the whole picture.
Image Decode(std::string_view file) {
    const auto size = ReadSize(file);
    if (!size)
        throw FormatError("expected a JPEG, PNG or WebP picture");
    if (size->width < 1 || size->height < 1 || size->width > LargestSide ||
        size->height > LargestSide)
        throw FormatError(fmt::format("expected 1 to {} pixels a side, got {}x{}", LargestSide,
                                      size->width, size->height));
    // A side may be 16384, but not both: 16384x2048 is exactly the 33554432 pixels allowed.
    if (int64_t{size->width} * size->height > MostPixels)
        throw FormatError(fmt::format("expected at most {} pixels, got {}x{}", MostPixels,
                                      size->width, size->height));
    constexpr int MostPackedTexts = 10;  // The decoder unpacks them all, each to 8 MB at most.
    const bool isPng = file.starts_with("\x89PNG");
    const PngChunks chunks = isPng ? ReadPngChunks(file) : PngChunks();
    if (IsCutJpg(file) || (isPng && !chunks.isWhole))
        throw FormatError("the picture is cut short");
    if (chunks.packedTexts > MostPackedTexts)
        throw FormatError("the picture holds too many texts");
    if (HasTooManyScans(file))
        throw FormatError("the picture is drawn over and over");
    Surface surface = Load(file);
    if (!surface)
        throw FormatError(IMG_GetError());

    Image image;
    // Has to be decided before the conversion, since RGB24 would drop the alpha and the palette is
    // gone afterwards.
    image.format = HasAlpha(*surface) ? TextureFormat::RGBA32 : TextureFormat::RGB24;
    surface =
        Convert(std::move(surface), image.format == TextureFormat::RGB24 ? SDL_PIXELFORMAT_RGB24
                                                                         : SDL_PIXELFORMAT_RGBA32);
    if (!surface)
        throw FormatError(SDL_GetError());
    image.width = surface->w;
    image.height = surface->h;
    // SDL may pad its rows, so its pitch and this one can differ.
    const size_t pitch = InfoOf(image.format).RowBytes(image.width);
    image.pixels.resize(pitch * image.height);
    CopyRows(image.pixels.data(), pitch, static_cast<const std::byte*>(surface->pixels),
             surface->pitch, pitch, image.height);
    return image;
}

std::string EncodePng(const Image& image) {
    return Encode(image, [](SDL_Surface* surface, SDL_RWops* file) {
        return IMG_SavePNG_RW(surface, file, 0);
    });
}

// A quality of 0 counts as 1 and one of 250 as 100. JPEG has no alpha, so that of an RGBA32 image
// is lost.
std::string EncodeJpg(const Image& image, int quality) {
    return Encode(image, [quality](SDL_Surface* surface, SDL_RWops* file) {
        return IMG_SaveJPG_RW(surface, file, 0, std::clamp(quality, 1, 100));
    });
}

}  // namespace Engine::ImageCodec
