/*
 * Builds the bundles of one rocky body from a JSON description. BuildRock paints a globe of spots
 * with height and colour, lets ScatterBoulders add stones to it, and then MapsOf draws the colour
 * and relief pictures while MeshOf bends a grid around Shape with the averaged heights. This
 * repeats per entry of Levels with smaller or larger pictures and grids. Stones change both
 * heights and colours, so they must be on the globe before maps or meshes are made. A template
 * gets one bundle with everything in it, a globe separate ones for each kind.
 */
#include "tools/craft/Rocks.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numbers>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"
#include "tools/craft/Bundles.h"
#include "tools/maps/Jpeg.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"
#include "tools/planetmaps/Painting.h"

namespace Corvane::Craft {

namespace fs = std::filesystem;
using Engine::Vector2;
using Engine::Vector3;
using Maps::Globe;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

struct Level {
    int number;
    int widest;   // Of the map, pixels
    int columns;  // Of the mesh
};
constexpr int ReliefQuality = 40;
constexpr Level Levels[] = {{0, 128, 24}, {2, 1024, 128}, {4, 4096, 128}};

Vector3 Three(const Json& json) {
    return {json.at(0), json.at(1), json.at(2)};
}

/// The body without its relief: ellipsoids grown together, flattened by latitude, bent.
class Shape {
public:
    explicit Shape(const Json& d) : bend_(Maps::Number(d, "bend", 0)) {
        const float radius = d.at("radius");
        // Dividing by the radius makes the body's own radius 1, the unit in which the heights are
        // added too: radius 10 and size 12 give 1.2.
        for (const Json& lobe : d.value("lobes", Json::array()))
            lobes_.push_back({Three(lobe.at("at")) / radius, Three(lobe.at("size")) / radius});
        if (lobes_.empty())
            lobes_.push_back({{}, Vector3::One});
        for (const Json& point : d.value("profile", Json::array()))
            profile_.push_back({point.at(0), point.at(1)});
    }

    Vector3 At(const Vector3& direction, float height) const {
        constexpr float Sharpness = 9;  // Of the seams between lobes
        float sum = 0;
        // A high power lets the farthest lobe win and rounds the seam where two are alike: reaches
        // of 1 and 1 give 2^(1/9), about 1.08, and a single lobe keeps its reach. Missed lobes add
        // 0.
        for (const Lobe& lobe : lobes_)
            sum += std::pow(lobe.Reach(direction), Sharpness);
        const float reach = std::pow(sum, 1 / Sharpness) * Flattening(direction.y) + height;
        const Vector3 place = direction * reach;
        // The bend moves the middle by -0.6 and places at x = 1 or -1 by 0.4 of its value, along
        // z.
        return {place.x, place.y, place.z + bend_ * (place.x * place.x - 0.6f)};
    }

private:
    struct Lobe {
        Vector3 centre, size;

        /// How far a ray from the origin goes until it leaves the lobe; 0 when it misses.
        float Reach(const Vector3& d) const {
            // Measured in its own sizes the lobe is a ball of radius 1, and the larger root is
            // where the ray leaves. Centre 0.5 along x, size 1 and a ray along x give a = 1, b =
            // 0.5, root = 1, so 1.5.
            const Vector3 u{d.x / size.x, d.y / size.y, d.z / size.z};
            const Vector3 c{centre.x / size.x, centre.y / size.y, centre.z / size.z};
            const float a = u.SqrLength(), b = Vector3::Dot(u, c);
            const float root = b * b - a * (c.SqrLength() - 1);
            return root < 0 ? 0 : std::max(0.f, (b + std::sqrt(root)) / a);
        }
    };

    float Flattening(float sine) const {
        if (profile_.empty())
            return 1;
        // Rounding can push the sine past 1, where asin gives NaN.
        const float latitude = std::asin(std::clamp(sine, -1.f, 1.f)) * 180 / Pi;
        // The points must rise in latitude, as the first one at or above the place ends the
        // search. North of the last one its factor holds.
        for (size_t i = 1; i < profile_.size(); ++i) {
            const Vector2 &a = profile_[i - 1], &b = profile_[i];
            if (latitude <= b.x)
                return std::lerp(a.y, b.y, Maps::Smooth(a.x, b.x, latitude));
        }
        return profile_.back().y;
    }

    std::vector<Lobe> lobes_;
    std::vector<Vector2> profile_;  // Latitude and factor
    float bend_;
};

/// Stones of all sizes lie on loose bodies: blocks with a slanting top and a tone of their own, and
/// shade at their feet.
void ScatterBoulders(Globe& globe, const Json& d) {
    const float share = d.at("share"), height = d.at("height");
    const std::vector<float> scales = d.at("scales");
    Maps::ForEachRow(globe.height, [&](int y) {
        for (int x = 0; x < globe.width; ++x) {
            Maps::Spot& spot = globe.At(x, y);
            for (size_t i = 0; i < scales.size(); ++i) {
                const Maps::Cell cell = Maps::CellAt(spot.place * scales[i], uint32_t(31 + i));
                // All spots of a cell draw the same numbers, which keeps a stone in one piece;
                // each n stands for one trait.
                const auto chance = [&](uint32_t n) { return Maps::HashFraction(cell.id, n); };
                if (chance(3) > share)
                    continue;
                const float foot = 0.04f + 0.16f * chance(4);
                const float block = Maps::Smooth(foot, foot + 0.07f, cell.edge);
                const Vector3 slope{chance(5) - 0.5f, chance(6) - 0.5f, chance(7) - 0.5f};
                const float top = 0.6f + 0.5f * chance(8) + 1.6f * Vector3::Dot(slope, cell.centre);
                // Larger scales mean smaller cells, so their stones are lower in proportion:
                // height 0.4 gives 0.04 at scale 10 and 0.01 at 40.
                spot.height += height / scales[i] * block * top;
                const float shade = 0.3f * Maps::Smooth(0, foot, cell.edge) * (1 - block);
                // The square keeps very bright stones rare: a chance of 0.4 leaves the tone as it
                // is, 0 darkens by 0.12 and 1 brightens by 0.63.
                spot.colour *= 1 - shade + (0.75f * chance(9) * chance(9) - 0.12f) * block;
            }
        }
    });
}

/// The mean height of the ground that one of so many columns stands for: single stones would become
/// thorns.
float HeightAt(const Globe& globe, float u, float v, int columns) {
    // With 1024 spots and 128 columns half is 4, so 9 by 9 spots are averaged. Row 0 of the globe
    // lies north, while v counts from the south.
    const int half = globe.width / columns / 2, x = int(u * globe.width),
              y = int((1 - v) * globe.height);
    float sum = 0;
    // Columns wrap around, so u = 0 and u = 1 get the same height and the mesh closes; rows stop
    // at the poles.
    for (int dy = -half; dy <= half; ++dy)
        for (int dx = -half; dx <= half; ++dx)
            sum += globe
                       .spots[size_t(std::clamp(y + dy, 0, globe.height - 1)) * globe.width +
                              (x + dx + globe.width) % globe.width]
                       .height;
    return sum / float((2 * half + 1) * (2 * half + 1));
}

/// The relief's finer part is the map's matter, so the normals are those of the bare shape.
Engine::Ref<Engine::Mesh> MeshOf(const Shape& shape, const Globe& globe, int columns,
                                 bool withTangents, float scale) {
    const int rows = columns / 2;
    const auto round = [](float value, float steps) { return std::round(value * steps) / steps; };
    const auto place = [&](float u, float v, float height) {
        return shape.At(Maps::PlaceAt((v - 0.5f) * 180, (u - 0.5f) * 360), height);
    };
    std::vector<Vector3> positions, normals;
    std::vector<Engine::Vector4> tangents;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
    for (int row = 0; row <= rows; ++row) {
        // The last column repeats the first place with u = 1, which the map needs at its seam.
        for (int column = 0; column <= columns; ++column) {
            const float u = float(column) / columns, v = float(row) / rows;
            // Around the poles one column speaks for all, or they would end in spikes there.
            const float own = Maps::Smooth(0, 0.06f, std::min(v, 1 - v));
            const float height =
                std::lerp(HeightAt(globe, 0, v, columns), HeightAt(globe, u, v, columns), own);
            const Vector3 p = place(u, v, height) * scale;
            constexpr float Step = 2e-3f;
            // At a pole all columns meet and east would have no length, so the slopes are taken a
            // little beside it.
            const float inside = std::clamp(v, 2 * Step, 1 - 2 * Step);
            const Vector3 east = place(u + Step, inside, 0) - place(u - Step, inside, 0);
            const Vector3 north = place(u, inside + Step, 0) - place(u, inside - Step, 0);
            Vector3 n = Vector3::Cross(east, north).Normalized();
            // The sign of the cross product is settled by the place itself: normals point away
            // from the origin.
            if (Vector3::Dot(n, p) < 0)
                n = -n;
            const Vector3 t = east.Normalized();
            positions.push_back({round(p.x, 4096), round(p.y, 4096), round(p.z, 4096)});
            normals.push_back({round(n.x, 128), round(n.y, 128), round(n.z, 128)});
            tangents.push_back({round(t.x, 64), round(t.y, 64), round(t.z, 64), -1});
            uvs.push_back({u, v});
            if (row == rows || column == columns)
                continue;
            const int a = row * (columns + 1) + column, b = a + columns + 1;
            // At the poles one side of each square shrinks to a point, and its triangle is left
            // out: 24 columns and 12 rows give 528 triangles instead of 576.
            if (row > 0)
                triangles.insert(triangles.end(), {a, b, a + 1});
            if (row + 1 < rows)
                triangles.insert(triangles.end(), {a + 1, b, b + 1});
        }
    }
    const auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(positions));
    mesh->SetNormals(std::move(normals));
    if (withTangents)
        mesh->SetTangents(std::move(tangents));
    mesh->SetUv(std::move(uvs));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

struct GlobeMaps {
    Maps::Picture colours, relief;
};

GlobeMaps MapsOf(const Globe& globe, float relief) {
    GlobeMaps maps{{globe.width, globe.height}, {1, 1}};
    Maps::HeightMap heights{globe.width, globe.height, {}};
    for (int i = 0; i < globe.width * globe.height; ++i) {
        maps.colours.At(i % globe.width, i / globe.width) = globe.spots[i].colour;
        heights.values.push_back(globe.spots[i].height);
    }
    maps.relief = Maps::NormalsOf(heights, relief);
    return maps;
}

}  // namespace

size_t BuildRock(const fs::path& file) {
    std::ifstream stream(file);
    // The flags make broken JSON throw and allow comments in it.
    const Json d = Json::parse(stream, nullptr, true, true);
    const std::string name = d.value("name", file.stem().string()), group = d.at("group");
    const Shape shape(d);
    Globe globe = Maps::PaintGlobe(d, d.value("width", 1024));
    if (d.contains("boulders"))
        ScatterBoulders(globe, d.at("boulders"));
    const GlobeMaps maps = MapsOf(globe, Maps::Number(d, "relief", 1.5f));

    // The view suits the mean radius: the ends of a long body would stand outside.
    const float scale = Maps::Number(d, "shown", 1);

    // Some are shown as a template, others as a globe with its maps; a round one has no mesh.
    const bool isTemplate = d.value("template", true);
    const bool isRound = !isTemplate && !d.contains("lobes");
    size_t size = 0;
    const int quality = d.value("quality", 70);
    int widthBefore = 0;
    for (const auto& [level, widest, columns] : Levels) {
        // Template levels read as name_02, those of globes as name02.
        const std::string own = fmt::format("{}{}{:02}", name, isTemplate ? "_" : "", level);
        const int width = std::min(globe.width, widest);
        // A globe 1024 wide gives 128, 1024 and 1024 again, so level 4 is removed and not written.
        if (std::exchange(widthBefore, width) == width) {
            // The level before shows as much; an older one must not come in its place.
            for (const char* kind : {"Template", "Main", "Bump", "Mesh"})
                RemoveBundle(fmt::format("{}/{}/{}", group, kind, own));
            continue;
        }
        const std::string colours =
            PictureFile(maps.colours.Scaled(width, width / 2), ".webp", quality);
        const std::string relief =
            EncodeJpeg(maps.relief.Scaled(width, width / 2), ReliefQuality, Maps::JpegKind::Relief);
        const auto mesh = MeshOf(shape, globe, columns, !isTemplate, scale);
        if (isTemplate) {
            size += WriteModel(
                group + "/Template/" + own, *mesh, "./Rock",
                {{"Map.webp", colours},
                 {"Relief.jpg", relief},
                 {"Rock.material.json",
                  R"({"shader": "Sky/Model", "_MainTex": "./Map", "_BumpTex": "./Relief"})"}});
            continue;
        }
        size += WriteBundle(group + "/Main/" + own, {{own + ".webp", colours}});
        size += WriteBundle(group + "/Bump/" + own, {{own + ".jpg", relief}});
        if (!isRound)
            size += WriteBundle(group + "/Mesh/" + own,
                                {{own + ".mesh", Engine::MeshFile::Write(*mesh)}});
    }
    return size;
}

}  // namespace Corvane::Craft
