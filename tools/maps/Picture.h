#pragma once

#include <filesystem>
#include <functional>
#include <vector>

#include "engine/math/Vector3.h"

namespace Corvane::Maps {

/// A picture whose parts run from 0 to 1, row 0 at the top.
class Picture {
public:
    Picture(int width, int height);
    static Picture Load(const std::filesystem::path& file);
    /// PNG or, by its ending, JPEG with the given quality.
    void Save(const std::filesystem::path& file, int quality = 92) const;

    /// PNG or WebP whose opacity is the red part of `alpha`, a picture of the same size.
    void SaveWithAlpha(const std::filesystem::path& file, const Picture& alpha,
                       int quality = 92) const;

    int Width() const { return width_; }
    int Height() const { return height_; }
    Engine::Vector3& At(int x, int y) { return pixels_[size_t(y) * width_ + x]; }
    const Engine::Vector3& At(int x, int y) const { return pixels_[size_t(y) * width_ + x]; }

    /// Each new pixel is the mean of those that it covers, or a blend where it grows.
    Picture Scaled(int width, int height) const;

private:
    int width_, height_;
    std::vector<Engine::Vector3> pixels_;
};

/// Heights over a whole globe, as an equirectangular map, row 0 at the north pole.
struct HeightMap {
    int width, height;
    std::vector<float> values;  // In units of the globe's radius
};

/// Normals for the surface frame (red east, green north), each slope `strength` times as steep.
Picture NormalsOf(const HeightMap& heights, float strength);

/// Runs `row(y)` for all rows on several threads.
void ForEachRow(int rows, const std::function<void(int)>& row);

}  // namespace Corvane::Maps
