#pragma once

#include <cstddef>
#include <vector>

#include "engine/render/TextureFormat.h"

namespace Engine {

/// The next smaller level of a plain picture: each pixel is the mean of four. Any thread.
std::vector<std::byte> HalfSize(const TextureFormatInfo& format, const std::vector<std::byte>& from,
                                int width, int height);

}  // namespace Engine
