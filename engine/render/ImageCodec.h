#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/TextureFormat.h"

/// Picture files in memory. Any thread.
namespace Engine::ImageCodec {

constexpr int LargestSide = 16384;
/// Of a file: half a megabyte can hold a picture of a gigabyte.
constexpr int MostPixels = 8192 * 4096;

struct Image {
    int width = 0;
    int height = 0;
    TextureFormat format = TextureFormat::RGBA32;  // or RGB24 for a picture without alpha
    std::vector<std::byte> pixels;                 // Rows from the bottom, without gaps
    std::vector<std::vector<std::byte>> smaller;   // Levels 1, 2 …; see Mipmaps.h
};

struct Size {
    int width = 0;
    int height = 0;
};
/// What the head of a JPEG, PNG or WebP file says; none when it is no such file.
std::optional<Size> ReadSize(std::string_view file);

/// Reads JPEG, PNG and WebP. Throws a FormatError with the reason.
Image Decode(std::string_view file);

/// An empty text when writing failed.
std::string EncodePng(const Image& image);
std::string EncodeJpg(const Image& image, int quality);

}  // namespace Engine::ImageCodec
