#pragma once

#include <string>

#include "tools/maps/Picture.h"

/// Pictures of clusters and nebulae: squares with the celestial north above and east at the left.
namespace Corvane::DeepSky {

constexpr int PictureSide = 1024;
/// So many times wider than the object's dimension in the catalogue. `Sky/DsoImage` knows it, too.
constexpr double PictureWidth = 1.5;

/// `light` is what the object sends, on black, and must end before the edges; the red part of
/// `hiding` says how much of the sky behind it can't be seen, and may be smaller. Answers the bytes
/// written below content/data/DSO/.
size_t WritePicture(const std::string& name, const Maps::Picture& light,
                    const Maps::Picture& hiding);

}  // namespace Corvane::DeepSky
