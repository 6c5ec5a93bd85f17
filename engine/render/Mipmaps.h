#pragma once

#include <cstddef>
#include <vector>

#include "engine/render/ImageCodec.h"
#include "engine/render/TextureFormat.h"

namespace Engine {

/// The next smaller level of a plain picture: each pixel is the mean of four. Any thread.
std::vector<std::byte> HalfSize(const TextureFormatInfo& format, const std::vector<std::byte>& from,
                                int width, int height);

/// All levels of a decoded picture down to one pixel. Any thread.
void AddLevels(ImageCodec::Image& image);

}  // namespace Engine
