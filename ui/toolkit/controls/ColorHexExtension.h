#pragma once

#include <string>

#include "engine/math/Color.h"

namespace ColorHexExtension {

/// "ff8000ff": red, green, blue, alpha.
std::string Hex(const Engine::Color& color);

}  // namespace ColorHexExtension
