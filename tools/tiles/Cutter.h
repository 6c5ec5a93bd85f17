#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/maps/Jpeg.h"
#include "tools/maps/Picture.h"

namespace Corvane::Maps {

/// One kind of pictures of a world's tiles, and the map that they are cut from.
struct TileKind {
    std::string name;  // "_MainTex" or "_BumpTex": their folder
    Picture map;       // of the whole globe, longitude 0 in the middle
    int finestLevel;
    int quality;  // of the JPEG files
    JpegKind jpeg;
};

/// Files by their path within a pack: "xp/_MainTex/4_6_0.jpeg".
using TileEntries = std::map<std::string, std::string>;

/// Cuts all levels, with a line for each on the standard output. The same map gives the same bytes.
TileEntries CutTiles(const std::vector<TileKind>& kinds);

}  // namespace Corvane::Maps
