#include "tools/tiles/Cutter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>

#include "sky/render/hires/CubeFace.h"

namespace Corvane::Maps {

using Engine::Vector2;
using Engine::Vector3;
using Sky::HiRes::CubeFace;

namespace {

constexpr int Side = 256;          // pixels of a tile
constexpr float Steps = Side - 1;  // its first and last pixel lie on the border

/// Weights of four neighbours for a place between the middle two (Catmull and Rom, 1974).
std::array<float, 4> WeightsAt(float t) {
    return {0.5f * t * (t * (2 - t) - 1), 0.5f * (t * t * (3 * t - 5) + 2),
            0.5f * t * (t * (4 - 3 * t) + 1), 0.5f * t * t * (t - 1)};
}

/// The colour in a direction of the globe.
Vector3 ColourAt(const Picture& map, const Vector3& direction) {
    constexpr float Pi = std::numbers::pi_v<float>;
    const int width = map.Width(), height = map.Height();
    const float x = (std::atan2(direction.z, direction.x) / (2 * Pi) + 0.5f) * width - 0.5f;
    const float y = (0.5f - std::asin(std::clamp(direction.y, -1.f, 1.f)) / Pi) * height - 0.5f;
    const float left = std::floor(x), top = std::floor(y);
    const auto across = WeightsAt(x - left), down = WeightsAt(y - top);
    Vector3 colour;
    for (int j = 0; j < 4; ++j) {
        int row = int(top) - 1 + j, turned = 0;
        if (row < 0 || row >= height) {  // Beyond a pole
            row = row < 0 ? -1 - row : 2 * height - 1 - row;
            turned = width / 2;
        }
        for (int i = 0; i < 4; ++i)
            colour += map.At((int(left) - 1 + i + turned + 2 * width) % width, row) *
                      (across[i] * down[j]);
    }
    return colour;
}

Picture PaintTile(const Picture& map, const CubeFace& face, int level, int x, int y) {
    Picture tile(Side, Side);
    const float tiles = float(1 << level);
    for (int row = 0; row < Side; ++row) {
        for (int column = 0; column < Side; ++column) {
            const Vector2 place{(x + column / Steps) / tiles, (y + 1 - row / Steps) / tiles};
            tile.At(column, row) = ColourAt(map, face.DirectionAt(place));
        }
    }
    return tile;
}

void CutLevel(const TileKind& kind, int level, TileEntries& entries) {
    const int tiles = 1 << level, around = 4 * Side * tiles;
    const bool isFiner = kind.map.Width() > around;
    const Picture scaled = isFiner ? kind.map.Scaled(around, around / 2) : Picture(1, 1);
    const Picture& map = isFiner ? scaled : kind.map;

    std::vector<std::string*> files;
    for (const CubeFace& face : CubeFace::All())
        for (int y = 0; y < tiles; ++y)
            for (int x = 0; x < tiles; ++x)
                files.push_back(&entries[fmt::format("{}/{}/{}_{}_{}.jpeg", face.name, kind.name,
                                                     level, x, y)]);
    ForEachRow(int(files.size()), [&](int i) {
        const CubeFace& face = CubeFace::All()[i / (tiles * tiles)];
        const int x = i % tiles, y = i / tiles % tiles;
        *files[i] = EncodeJpeg(PaintTile(map, face, level, x, y), kind.quality, kind.jpeg);
    });
    size_t bytes = 0;
    for (const std::string* file : files)
        bytes += file->size();
    fmt::print("{} level {}: {:5} tiles, {:6} kB\n", kind.name, level, files.size(), bytes / 1000);
    std::fflush(stdout);
}

}  // namespace

TileEntries CutTiles(const std::vector<TileKind>& kinds) {
    TileEntries entries;
    for (const TileKind& kind : kinds)
        for (int level = 0; level <= kind.finestLevel; ++level)
            CutLevel(kind, level, entries);
    return entries;
}

}  // namespace Corvane::Maps
