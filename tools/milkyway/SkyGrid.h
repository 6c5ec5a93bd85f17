#pragma once

#include <vector>

#include "foundation/numbers/Vector3D.h"

namespace Corvane::MilkyWay {

/// Values over the whole sky, as the Milky Way's picture has them: its plane is the middle row, row
/// 0 lies at the galactic north pole, the galaxy's centre near the middle column.
class SkyGrid {
public:
    static constexpr int Width = 4096, Height = 2048;

    SkyGrid() : values_(size_t(Width) * Height) {}

    float& At(int x, int y) { return values_[size_t(y) * Width + x]; }
    float At(int x, int y) const { return values_[size_t(y) * Width + x]; }

    /// Spread over a part of the sky that is equally large everywhere. What the cells hold must
    /// count per solid angle.
    SkyGrid Blurred(float degrees) const;
    /// Below which this share of the sky lies.
    float Percentile(float share) const;

    /// Of a row's middle, from the galaxy's plane; in radians.
    static float Latitude(int y);
    struct Cell {
        int x, y;
    };
    /// `direction` is one in the frame of the node that shows the picture.
    static Cell CellOf(const MathLib::Vector3D& direction);
    static MathLib::Vector3D DirectionOf(const Cell& cell);

private:
    std::vector<float> values_;
};

}  // namespace Corvane::MilkyWay
