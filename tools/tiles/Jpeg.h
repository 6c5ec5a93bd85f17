#pragma once

#include <string>

#include "tools/maps/Picture.h"

namespace Corvane::Maps {

/// The bytes of a JPEG file. With `allColours`, colours are kept as sharp as the brightness.
std::string EncodeJpeg(const Picture& picture, int quality, bool allColours);

}  // namespace Corvane::Maps
