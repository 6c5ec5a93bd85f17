#pragma once

#include <string>

#include "tools/maps/Picture.h"

namespace Corvane::Maps {

/// What a JPEG file holds: this decides what of it may get lost.
enum class JpegKind {
    Colours,  // Kept half as sharp as the brightness
    Even,     // All three parts are as sharp as each other.
    Relief    // Red and green are slopes; how they differ is kept half as sharp.
};

/// The bytes of a JPEG file.
std::string EncodeJpeg(const Picture& picture, int quality, JpegKind kind);

}  // namespace Corvane::Maps
