/*
 * Models a nebula as glowing gas and dust in a cube from -1 to 1 and makes pictures of it. The
 * constructor reads clouds and stars from a description. Light has to run before Paint or Slice,
 * as it fills the grids that At and IsFilled read. Paint follows a ray for each pixel, Slice cuts
 * the cube into tiles of a sheet, and both add the stars last. Developed turns the light of a
 * picture into values between 0 and 1.
 */
#include "tools/deepsky/Nebula.h"

#include <algorithm>
#include <cmath>

#include "tools/deepsky/Description.h"
#include "tools/maps/Noise.h"

namespace Corvane::DeepSky {

using Engine::Vector3;
using Maps::Picture;

namespace {

// Cells along each side of the coarse grid that lets Paint skip empty space.
constexpr int FilledCells = 96;
constexpr float NearStar = 0.15f;  // within it a star's light hardly grows
// Dust lets red through better than blue.
constexpr Vector3 Reddening{0.75f, 1, 1.3f};

/// Nothing reaches the picture's edge.
float Inside(const Vector3& place) {
    // 1 up to a distance of 0.72 from the middle, and 0 from 0.99 on.
    return 1 - Maps::Smooth(0.72f, 0.99f, place.Length());
}

// Light falls exponentially with the dust on its way. Dust of 1 lets 0.47 of red, 0.37 of green
// and 0.27 of blue through.
Vector3 Passing(float dust) {
    return {std::exp(-dust * Reddening.x), std::exp(-dust * Reddening.y),
            std::exp(-dust * Reddening.z)};
}

}  // namespace

Nebula::Nebula(const std::filesystem::path& file) {
    const Json json = Description::Read(file);
    const Description d(json);
    const auto seed = uint32_t(d.Number("seed", 1));
    exposure_ = d.Number("exposure", 1);
    // The parts added so far set the seed, so that equal parts differ: with seed 1 gas gets 1,
    // 1001 and so on, dust 78, 1078. A part inserted before others changes their seeds.
    for (const Json& part : d.Objects("gas"))
        gas_.emplace_back(part, seed + 1000 * uint32_t(gas_.size()));
    for (const Json& part : d.Objects("dust"))
        dust_.emplace_back(part, seed + 77 + 1000 * uint32_t(dust_.size()));
    for (const Json& part : d.Objects("stars")) {
        const Description star(part);
        // Both default to 0: without a size a star lights the gas unseen, without light it is only
        // drawn.
        stars_.push_back({star.Vector("at", Vector3::Zero), star.Vector("colour", Vector3::One),
                          star.Number("size", 0), star.Number("light", 0)});
    }
}

// The volume

float Nebula::Between(const std::vector<float>& volume, const Vector3& place) const {
    // Values belong to the middles of cells, hence the half. With 128 cells, 0 becomes 63.5: cell
    // 63 and halfway to the next. The upper limit stays below the last cell, so that the neighbour
    // read with it exists.
    const auto split = [this](float part, int& cell) {
        const float at = std::clamp((part + 1) / 2 * cells_ - 0.5f, 0.f, cells_ - 1.001f);
        cell = int(at);
        return at - cell;
    };
    int x, y, z;
    const float u = split(place.x, x), v = split(place.y, y), w = split(place.z, z);
    const auto row = [&](int dy, int dz) {
        const float* first = &volume[(size_t(z + dz) * cells_ + y + dy) * cells_ + x];
        return std::lerp(first[0], first[1], u);
    };
    return std::lerp(std::lerp(row(0, 0), row(1, 0), v), std::lerp(row(0, 1), row(1, 1), v), w);
}

void Nebula::Light(int cells) {
    cells_ = cells;
    const auto fill = [this](std::vector<float>& volume, const auto& valueAt) {
        volume.assign(size_t(cells_) * cells_ * cells_, 0);
        Maps::ForEachRow(cells_, [&](int z) {
            float* cell = &volume[size_t(z) * cells_ * cells_];
            for (int y = 0; y < cells_; ++y)
                for (int x = 0; x < cells_; ++x)
                    *cell++ = valueAt(Vector3{x + 0.5f, y + 0.5f, z + 0.5f} * (2.f / cells_) -
                                      Vector3::One);
        });
    };
    // The order matters: Received reads the dust grid, and FindFilled reads the grid of light
    // through At.
    fill(dustVolume_, [this](const Vector3& place) { return DustAt(place); });
    fill(lightVolume_, [this](const Vector3& place) { return Received(place); });
    FindFilled();
}

void Nebula::FindFilled() {
    constexpr float Least = 0.004f;
    constexpr int Side = FilledCells;
    const auto index = [](int x, int y, int z) { return (size_t(z) * Side + y) * Side + x; };
    std::vector<char> cells(size_t(Side) * Side * Side);
    Maps::ForEachRow(Side, [&](int z) {
        for (int y = 0; y < Side; ++y)
            for (int x = 0; x < Side; ++x) {
                const Sample sample =
                    At(Vector3{x + 0.5f, y + 0.5f, z + 0.5f} * (2.f / Side) - Vector3::One);
                cells[index(x, y, z)] = sample.dust + sample.shine.Length() > Least;
            }
    });
    // Marks go into a second list; in the same one, a marked neighbour would pass its mark on. The
    // loops leave out the outermost cells, so all 27 neighbours are inside the grid.
    filled_.assign(cells.size(), 0);
    // Neighbours, too: thin skins lie between the middles of cells.
    for (int z = 1; z < Side - 1; ++z)
        for (int y = 1; y < Side - 1; ++y)
            for (int x = 1; x < Side - 1; ++x)
                if (cells[index(x, y, z)])
                    for (int i = 0; i < 27; ++i)
                        filled_[index(x + i % 3 - 1, y + i / 3 % 3 - 1, z + i / 9 - 1)] = 1;
}

bool Nebula::IsFilled(const Vector3& place) const {
    const auto cell = [](float part) {
        return std::clamp(int((part + 1) / 2 * FilledCells), 0, FilledCells - 1);
    };
    return filled_[(size_t(cell(place.z)) * FilledCells + cell(place.y)) * FilledCells +
                   cell(place.x)];
}

float Nebula::Received(const Vector3& place) const {
    // One and a half cells, as a cell is 2 / cells_ wide.
    const float step = 3.f / cells_;
    float light = 0;
    for (const Star& star : stars_) {
        if (star.light <= 0)
            continue;
        const Vector3 way = star.place - place;
        const float distance = way.Length();
        float dust = 0;
        for (float at = step / 2; at < distance; at += step)
            dust += Between(dustVolume_, place + way * (at / distance)) * step;
        // Without dust this is the star's full light at its place, half at a distance of 0.15 and
        // a tenth at 0.45. The added square also keeps the division from 0.
        light += star.light * NearStar * std::exp(-dust) /
                 (distance * distance + NearStar * NearStar) * NearStar;
    }
    return light;
}

float Nebula::LightAt(const Vector3& place) const {
    return Between(lightVolume_, place);
}

float Nebula::DustAt(const Vector3& place) const {
    float sum = 0;
    for (const Cloud& cloud : dust_)
        sum += cloud.strength * cloud.DensityAt(place);
    return sum * Inside(place);
}

Nebula::Sample Nebula::At(const Vector3& place) const {
    Sample sample{};
    const float inside = Inside(place);
    if (inside <= 0)
        return sample;
    const float light = LightAt(place);
    const auto add = [&](const Cloud& cloud, float density) {
        // With `lit` at 0 a cloud glows by itself; at 1 it shows just the light that reaches it.
        const float shine = std::lerp(1.f, light, cloud.lit);
        sample.shine += cloud.colour * (density * shine * exposure_);
    };
    for (const Cloud& cloud : gas_)
        add(cloud, cloud.strength * cloud.DensityAt(place) * inside);
    for (const Cloud& cloud : dust_) {
        const float density = cloud.strength * cloud.DensityAt(place) * inside;
        // Dust counts twice: it hides what lies behind and shines as well.
        sample.dust += density;
        add(cloud, density);
    }
    return sample;
}

// Pictures

Nebula::View Nebula::Paint(int width) const {
    View view{Picture(width, width), Picture(width, width)};
    // 128 steps for a width of 512.
    const int steps = std::clamp(width / 4, 100, 160);
    const float length = 2.f / steps;
    Maps::ForEachRow(width, [&](int row) {
        for (int column = 0; column < width; ++column) {
            const float x = 2 * (column + 0.5f) / width - 1, y = 1 - 2 * (row + 0.5f) / width;
            Vector3 light, passing = Vector3::One;
            // Each ray begins somewhere else within a step, which hides the steps.
            const float start = Maps::HashFraction(row, column);
            for (int i = 0; i < steps; ++i) {
                const Vector3 place{x, y, (i + start) * length - 1};
                if (!IsFilled(place))
                    continue;
                const Sample sample = At(place);
                // The ray runs from front to back, starting at z = -1. Light is added before this
                // step's dust dims the rest, so a step doesn't hide itself.
                light += Vector3::Scale(passing, sample.shine) * length;
                passing = Vector3::Scale(passing, Passing(sample.dust * length));
            }
            view.light.At(column, row) = light;
            // Green stands for all colours, as its factor in Reddening is 1.
            view.hiding.At(column, row) = Vector3::One * (1 - passing.y);
        }
    });
    // Stars come on top of the finished light, so dust in front doesn't dim them here.
    AddStars(view.light);
    return view;
}

void Nebula::AddStars(Picture& picture) const {
    const int width = picture.Width();
    for (const Star& star : stars_) {
        if (star.size <= 0)
            continue;
        const float column = (star.place.x + 1) / 2 * width, row = (1 - star.place.y) / 2 * width;
        const float radius = star.size * width;
        // The glow reaches 0 at 8 radii, so the square that is painted shows no edge.
        const int reach = int(8 * radius) + 1;
        for (int y = std::max(0, int(row) - reach); y < std::min(width, int(row) + reach); ++y)
            for (int x = std::max(0, int(column) - reach); x < std::min(width, int(column) + reach);
                 ++x) {
                const float r = std::hypot(x + 0.5f - column, y + 0.5f - row) / radius;
                const float glow = 0.25f * std::exp(-r * 0.9f) * (1 - Maps::Smooth(5, 8, r));
                picture.At(x, y) += star.colour * glow + Vector3::One * (4 * std::exp(-r * r * 2));
            }
    }
}

Nebula::Sheet Nebula::Slice() const {
    // A slice joins several layers of cells, and the sheet has 8 slices in a row. Its 8 rows have
    // room for 64.
    constexpr int Thickness = Cells / Slices, Side = 8;
    constexpr float Length = 2.f / Cells;
    Sheet sheet{Picture(Cells * Side, Cells * Side), Picture(Cells * Side, Cells * Side)};
    Maps::ForEachRow(Slices, [&](int slice) {
        for (int y = 0; y < Cells; ++y)
            for (int x = 0; x < Cells; ++x) {
                Vector3 light;
                float dust = 0;
                for (int i = 0; i < Thickness; ++i) {
                    // y is turned round, because rows of a picture run downwards.
                    const Vector3 cell{x + 0.5f, Cells - y - 0.5f, slice * Thickness + i + 0.5f};
                    const Sample sample = At(cell * Length - Vector3::One);
                    light += sample.shine * Length;
                    dust += sample.dust * Length;
                }
                const int column = slice % Side * Cells + x, row = slice / Side * Cells + y;
                // The root gives faint light more of the range: 0.01 is kept as 0.1. Stars are
                // added to these roots afterwards.
                sheet.colours.At(column, row) = {std::sqrt(light.x), std::sqrt(light.y),
                                                 std::sqrt(light.z)};
                // Only x carries a value here.
                sheet.passing.At(column, row).x = std::exp(-dust);
            }
    });
    AddStars(sheet);
    return sheet;
}

void Nebula::AddStars(Sheet& sheet) const {
    constexpr int Side = 8;
    for (const Star& star : stars_) {
        if (star.size <= 0)
            continue;
        // A star goes into a single slice; the clamp keeps one at z = 1 in the last.
        const int slice = std::clamp(int((star.place.z + 1) / 2 * Slices), 0, Slices - 1);
        // The half makes whole numbers the middles of cells, so the distance below is 0 for a star
        // right in one.
        const float x = (star.place.x + 1) / 2 * Cells - 0.5f;
        const float y = (1 - star.place.y) / 2 * Cells - 0.5f;
        // Four cells each way round the star. Its size decides just whether it appears, not how
        // wide it is.
        for (int row = int(y) - 1; row <= int(y) + 2; ++row)
            for (int column = int(x) - 1; column <= int(x) + 2; ++column) {
                const float r = std::hypot(column - x, row - y);
                sheet.colours.At(slice % Side * Cells + column, slice / Side * Cells + row) +=
                    star.colour * std::exp(-1.5f * r * r);
            }
    }
}

Picture Nebula::Developed(const Picture& light) {
    Picture picture(light.Width(), light.Height());
    // Bright light nears 1 without being cut off, and the power lifts the dark parts: 1 becomes
    // 0.63 and then 0.69.
    const auto shown = [](float part) { return std::pow(1 - std::exp(-part), 0.8f); };
    for (int y = 0; y < light.Height(); ++y)
        for (int x = 0; x < light.Width(); ++x) {
            const Vector3& from = light.At(x, y);
            picture.At(x, y) = {shown(from.x), shown(from.y), shown(from.z)};
        }
    return picture;
}

}  // namespace Corvane::DeepSky
