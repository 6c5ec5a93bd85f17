/*
 * Draws pictures of the open clusters and star groups in the catalogue from the positions,
 * magnitudes and colours of real stars. A Frame for each object projects stars onto a flat square
 * and keeps those that fall inside. DrawClusters fills all the frames first, from a table of
 * bright stars and from the Tycho catalogue, and then lets a ClusterArtist paint each one and
 * writes the result. Frame::Stars sorts by magnitude, and the artist relies on that order.
 */
#include "tools/deepsky/Clusters.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "foundation/numbers/MathEx.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/database/Rows.h"
#include "sky/model/database/SQLite.h"
#include "tools/deepsky/Figures.h"
#include "tools/deepsky/Pictures.h"
#include "tools/maps/Noise.h"
#include "tools/tables/TextTable.h"
#include "tools/tables/TychoStars.h"

namespace Corvane::DeepSky {

using Catalog::TychoStar;
using Engine::Vector2;
using Engine::Vector3;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;

namespace {

constexpr int OpenCluster = 5, StarGroup = 10;  // types in the catalogue

/// The catalogue of faint stars lacks some of these.
constexpr float Bright = 7.5f;

struct Star {
    Vector2 at;  // pixels from the upper left
    float magnitude, bv;
};

/// The square of the sky that a picture shows.
class Frame {
public:
    // The square lies on the plane that touches the sky at the object, at distance 1; width_ is
    // its side there, hence the tangent.
    explicit Frame(const Sky::DeepSpaceRow& object)
        : away_(Sky::SkyUtils::RaDecToWorld(object.ra, object.dec)),
          width_(std::tan(object.dimension * Deg2Rad) * PictureWidth) {
        // The cross product shrinks towards the poles and needs normalizing. The one for north_
        // doesn't, as its two factors are perpendicular and of length 1.
        west_ = Vector3D::Cross(Sky::SkyUtils::RaDecToWorld(0, 90), away_).normalized();
        north_ = Vector3D::Cross(away_, west_);
    }

    void Add(const TychoStar& star) {
        // TychoStar holds degrees, RaDecToWorld takes hours.
        const Vector3D direction = Sky::SkyUtils::RaDecToWorld(star.ra / 15, star.dec);
        const double depth = Vector3D::Dot(direction, away_);
        // Leaves out what is more than about 26° away. Without this, the division by depth would
        // also bring stars from the opposite side of the sky into the picture.
        if (depth < 0.9)
            return;
        const double x = Vector3D::Dot(direction, west_) / depth / width_;
        const double y = Vector3D::Dot(direction, north_) / depth / width_;
        // Rows count downwards, so y is flipped: x = y = 0.25 lands at three quarters of the width
        // and one quarter of the height.
        if (std::max(std::abs(x), std::abs(y)) < 0.5)
            stars_.push_back({{float((0.5 + x) * PictureSide), float((0.5 - y) * PictureSide)},
                              star.magnitude,
                              star.bv});
    }

    /// The brightest first.
    const std::vector<Star>& Stars() {
        // Sorts in place and hands out a reference, so add every star before the call and keep the
        // frame alive while an artist uses the list.
        std::ranges::sort(stars_, {}, &Star::magnitude);
        return stars_;
    }

private:
    Vector3D away_, west_, north_;
    double width_;
    std::vector<Star> stars_;
};

/// Everything ends softly before the edges, and what isn't part of the cluster steps back.
float ShareAt(const Vector2& at) {
    constexpr float Half = PictureSide / 2;
    const float r = Vector2::Distance(at, {Half, Half}) / Half;
    return (1 - 0.6f * Maps::Smooth(0.6f, 0.85f, r)) * (1 - Maps::Smooth(0.85f, 0.98f, r));
}

Vector3 ColorOf(float bv) {
    const Engine::Color color = Sky::SkyUtils::ColorFromBV(bv);
    // Photographs show more colour than the eye sees.
    return {color.r * color.r, color.g * color.g, color.b * color.b};
}

class ClusterArtist {
public:
    // Sizes run from 24 pixels for 16 stars or fewer, over 14 for 100, down to 8 from 4900 on.
    // With no stars the division gives infinity, which the clamp turns into 24. The list is kept
    // by reference and must outlive the artist.
    explicit ClusterArtist(const std::vector<Star>& stars)
        : stars_(stars), picture_(PictureSide, PictureSide) {
        // Few stars are drawn large: then one looks at each of them.
        largest_ = std::clamp(7 + 70 / std::sqrt(float(stars.size())), 8.f, 24.f);
    }

    void DrawStars() {
        for (const Star& star : stars_)
            DrawStar(star);
    }

    /// Dust that scatters the light of bright stars: blue, in fine threads.
    void DrawHaze() {
        constexpr float Faintest = 5.6f;
        Maps::ForEachRow(PictureSide, [&](int y) {
            for (int x = 0; x < PictureSide; ++x) {
                const Vector2 at{float(x), float(y)};
                // Noise changes about three times more slowly along one slanted direction, which
                // draws the ridges out into threads; the NoiseVector below bends them.
                const Vector3 place = Vector3(at.x + 0.35f * at.y, at.y * 0.35f, 0) / 130;
                const float threads =
                    0.35f +
                    0.65f * Maps::Ridges(place + Maps::NoiseVector(place, 2, 5) * 0.4f, 5, 3);
                float light = 0;
                for (const Star& star : stars_) {
                    // Correct only because the brightest come first.
                    if (star.magnitude > Faintest)
                        break;
                    // The light of a star halves 42 pixels away from it; a star of magnitude 5.6
                    // gives about 0.22 of what one of magnitude 3 does.
                    const float r = Vector2::Distance(at, star.at) / 42;
                    light += std::pow(10.f, -0.25f * (star.magnitude - 3)) / (1 + r * r * r);
                }
                picture_.At(x, y) = picture_.At(x, y) + Vector3(0.38f, 0.58f, 1) *
                                                            (0.75f * light * threads * ShareAt(at));
            }
        });
    }

    /// Of all the stars there that are too faint for the catalogue: where the others crowd.
    void DrawGlow() {
        constexpr int Cells = 14;
        constexpr float Strength = 0.7f;
        // A blurred copy of what has been drawn so far, finished before the loop adds to the
        // picture, so the glow doesn't feed on itself. This is why DrawGlow has to come last.
        const Maps::Picture soft = picture_.Scaled(Cells, Cells)
                                       .Scaled(4 * Cells, 4 * Cells)
                                       .Scaled(PictureSide, PictureSide);
        Maps::ForEachRow(PictureSide, [&](int y) {
            for (int x = 0; x < PictureSide; ++x)
                picture_.At(x, y) =
                    picture_.At(x, y) + soft.At(x, y) * (Strength * ShareAt({float(x), float(y)}));
        });
    }

    const Maps::Picture& Picture() const { return picture_; }

private:
    void DrawStar(const Star& star) {
        constexpr float Smallest = 1.1f;
        // The list can't be empty here, since DrawStars calls this once for each star in it.
        const float brightest = stars_.front().magnitude;
        // Five magnitudes fainter means 0.22 of the size: 5.4 pixels beside a largest star of 24.
        const float size = largest_ * std::pow(10.f, -0.13f * (star.magnitude - brightest));
        // What would be smaller gets darker instead.
        const float light = std::min(size / Smallest, 1.f) * ShareAt(star.at);
        // A size of 0.55 is drawn with radius 1.1 and half the light, so that faint stars don't
        // slip between the pixels.
        const float radius = std::max(size, Smallest);
        const Vector3 color = ColorOf(star.bv);
        // The glow below reaches 0 at six radii, so nothing is cut off at the border of this box.
        const int reach = int(std::ceil(radius * 6));
        const int x0 = int(star.at.x), y0 = int(star.at.y);
        for (int y = std::max(0, y0 - reach); y <= std::min(PictureSide - 1, y0 + reach); ++y)
            for (int x = std::max(0, x0 - reach); x <= std::min(PictureSide - 1, x0 + reach); ++x) {
                const float r =
                    Vector2::Distance({float(x) + 0.5f, float(y) + 0.5f}, star.at) / radius;
                const float disc = 1 - Maps::Smooth(0.5f, 1.15f, r);
                const float glow = 0.6f * std::exp(-0.9f * r) * (1 - Maps::Smooth(3, 6, r));
                // Added to what is there, so neighbours brighten each other. The core is partly
                // white, while the glow has only the star's colour.
                picture_.At(x, y) =
                    picture_.At(x, y) +
                    (Vector3(1, 1, 1) * (0.4f * disc) + color * (0.6f * disc + glow)) * light;
            }
    }

    const std::vector<Star>& stars_;
    Maps::Picture picture_;
    float largest_;
};

std::vector<Sky::DeepSpaceRow> Clusters() {
    const auto database = SQLite::SQLiteFactory::Instance().OpenReadOnly(Catalogue);
    std::vector<Sky::DeepSpaceRow> rows = database->Table<Sky::DeepSpaceRow>().ToList();
    std::erase_if(rows, [](const Sky::DeepSpaceRow& object) {
        return object.objectType != OpenCluster && object.objectType != StarGroup;
    });
    return rows;
}

std::vector<TychoStar> BrightStars() {
    const auto table = Catalog::TextTable::Read("content/catalog/stars.tsv");
    std::vector<TychoStar> stars;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        const float magnitude = float(row.Number("magnitude"));
        // Going on after this would only read stars that DrawClusters takes from the other
        // catalogue.
        if (magnitude >= Bright)  // They stand in this order.
            break;
        stars.push_back({float(row.Number("ra") * 15), float(row.Number("dec")), magnitude,
                         float(row.Number("bv", 0.6))});
    }
    return stars;
}

}  // namespace

std::vector<std::string> ClusterNames() {
    std::vector<std::string> names;
    for (const Sky::DeepSpaceRow& object : Clusters())
        names.push_back(object.name);
    return names;
}

size_t DrawClusters(const std::filesystem::path& tycho) {
    std::vector<std::pair<std::string, Frame>> clusters;
    for (const Sky::DeepSpaceRow& object : Clusters())
        clusters.emplace_back(object.name, Frame(object));
    // Offers each star to every frame, so the large catalogue is read once and not once per
    // cluster. Frames may overlap, and a star can then stand in several.
    const auto add = [&](const TychoStar& star) {
        for (auto& [name, frame] : clusters)
            frame.Add(star);
    };
    std::ranges::for_each(BrightStars(), add);
    Catalog::ForEachTychoStar(tycho, [&](const TychoStar& star) {
        // The table above gave the stars brighter than this limit; taking them here too would draw
        // them twice.
        if (star.magnitude >= Bright)
            add(star);
    });

    const Maps::Picture nothingHidden(8, 8);
    size_t bytes = 0;
    for (auto& [name, frame] : clusters) {
        const std::vector<Star>& stars = frame.Stars();
        ClusterArtist artist(stars);
        // The haze has to be in the picture before DrawGlow, which blurs it along with the stars.
        if (name == "M45")
            artist.DrawHaze();
        artist.DrawStars();
        artist.DrawGlow();
        const size_t size = WritePicture(name, artist.Picture(), nothingHidden);
        fmt::print("{:4} {:5} stars, {:3} kB\n", name, stars.size(), size / 1000);
        bytes += size;
    }
    return bytes;
}

}  // namespace Corvane::DeepSky
