#include "tools/craft/Lands.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

#include "engine/core/Errors.h"
#include "tools/craft/Bundles.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Craft {

using Engine::Vector2;
using Engine::Vector3;
using Maps::HashFraction;
using Maps::Smooth;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// Lengths are radii of the craft, whose feet stand in the middle.
struct Ground {
    Vector3 colour;
    float height = 0;
};

/// A stone, or a crater where it is lower than its surroundings.
struct Bump {
    Vector2 at;
    float radius, height, light;
};

struct Land {
    const char* name;
    float middle;  // Height of the ground below the craft
    float rim;     // The real surface at the patch's edge
    float radius;
    std::vector<Bump> bumps;
    std::function<Ground(const Vector2&)> surface;
};

float Layered(const Vector2& p, float scale, int octaves, uint32_t seed) {
    return Maps::Layers({p.x * scale, 0.3f, p.y * scale}, octaves, seed);
}

/// More of them near the craft, where people look.
std::vector<Bump> Scatter(int count, float reach, float smallest, float largest, float height,
                          uint32_t seed) {
    std::vector<Bump> bumps;
    for (uint32_t i = 0; i < uint32_t(count); ++i) {
        const auto chance = [&](uint32_t n) { return HashFraction(seed, i, n); };
        const float r = reach * std::pow(chance(1), 0.9f), angle = 2 * Pi * chance(2);
        const float size = smallest * std::pow(largest / smallest, std::pow(chance(3), 2.5f));
        if (r < 0.75f + size && size > 0.1f)
            continue;  // Not under the feet
        bumps.push_back({{r * std::cos(angle), r * std::sin(angle)},
                         size,
                         height * size * (0.7f + 0.6f * chance(4)),
                         chance(5)});
    }
    return bumps;
}

Ground Moon(const Vector2& p) {
    const float dust = Layered(p, 1.3f, 5, 1), fine = Layered(p, 14, 3, 2);
    return {Vector3{0.6f, 0.585f, 0.55f} * (1 + 0.14f * dust + 0.1f * fine),
            0.05f * dust + 0.006f * fine};
}

Ground Mars(const Vector2& p) {
    const float dunes = Layered(p, 0.5f, 3, 4), fine = Layered(p, 12, 3, 5);
    const float wave = std::sin((p.x + 0.4f * p.y) * 11 + 5 * Layered(p, 0.7f, 2, 6));
    const float sand = Smooth(-0.05f, 0.3f, Layered(p, 0.45f, 2, 7));
    const Vector3 rust = Vector3::Lerp({0.72f, 0.42f, 0.28f}, {0.82f, 0.54f, 0.39f}, sand);
    return {rust * (1 + 0.1f * fine + 0.07f * sand * wave + 0.12f * dunes),
            0.05f * dunes + 0.016f * sand * wave + 0.005f * fine};
}

Ground Venus(const Vector2& p) {
    const Maps::Cell slab = Maps::CellAt({p.x * 1.1f, 0.5f, p.y * 1.5f}, 8);
    const float gap = 1 - Smooth(0.01f, 0.07f, slab.edge), fine = Layered(p, 9, 4, 9);
    const float shade = 0.85f + 0.25f * HashFraction(slab.id, 2);
    return {Vector3{0.68f, 0.55f, 0.33f} * (shade * (1 - 0.42f * gap) * (1 + 0.16f * fine)),
            0.1f * HashFraction(slab.id, 3) * (1 - gap) - 0.06f * gap + 0.008f * fine};
}

Ground Titan(const Vector2& p) {
    const float plain = Layered(p, 0.8f, 4, 10), fine = Layered(p, 10, 3, 11);
    return {Vector3{0.76f, 0.56f, 0.27f} * (1 + 0.16f * plain + 0.09f * fine),
            0.03f * plain + 0.004f * fine};
}

Ground Comet(const Vector2& p) {
    const float rubble = Layered(p, 2.2f, 5, 12), fine = Layered(p, 12, 3, 13);
    // A cliff stands behind the craft.
    const float wall = Smooth(0.9f, 1.35f, p.y + 0.35f * Layered(p, 0.9f, 4, 14)) *
                       (1 - Smooth(1.6f, 3, std::hypot(p.x, p.y - 1.2f)));
    const float ledges = Maps::Ridges({p.x * 1.2f, wall * 3, p.y}, 4, 15);
    return {Vector3{0.3f, 0.285f, 0.27f} * (1 + 0.35f * rubble + 0.15f * fine),
            0.1f * rubble + 0.01f * fine + wall * (0.75f + 0.3f * ledges)};
}

std::vector<Bump> Both(std::vector<Bump> a, const std::vector<Bump>& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

const std::vector<Land>& Lands() {
    // A landed craft stands a hundredth of the body's radius above the real surface.
    static const std::vector<Land> lands{
        {"Moon", -0.5f, -1.95f, 8,
         Both(Scatter(130, 7, 0.08f, 0.9f, -0.22f, 21), Scatter(160, 5, 0.012f, 0.1f, 0.8f, 22)),
         Moon},
        {"Mars", -0.5f, -3.55f, 8, Scatter(420, 6, 0.02f, 0.24f, 0.75f, 23), Mars},
        {"Venus", -0.5f, -6.2f, 8, Scatter(120, 5, 0.015f, 0.12f, 0.4f, 24), Venus},
        {"Titan", -0.5f, -2.75f, 8, Scatter(480, 6, 0.03f, 0.2f, 0.6f, 25), Titan},
        {"67P_Churyumov-Gerasimenko", -0.28f, -0.6f, 4, Scatter(320, 3.5f, 0.03f, 0.4f, 0.9f, 26),
         Comet},
    };
    return lands;
}

Ground At(const Land& land, const Vector2& p) {
    Ground ground = land.surface(p);
    for (const Bump& bump : land.bumps) {
        float reach = (p - bump.at).Length() / bump.radius;
        if (reach > 2)
            continue;
        const Vector2 inside = (p - bump.at) / bump.radius;
        reach *= 1 + (bump.height < 0 ? 0.1f : 0.45f) *
                         Maps::Layers({inside.x * 0.9f, bump.light * 50, inside.y * 0.9f}, 2, 30);
        if (bump.height < 0) {
            const float bowl = std::min(0.f, reach * reach - 1);
            const float rim = 0.3f * std::exp(-14 * (reach - 1) * (reach - 1));
            ground.height -= bump.height * (bowl + rim);
            ground.colour *= 1 + 0.12f * rim / 0.3f;
        } else if (reach < 1) {
            ground.height += bump.height * std::min(0.75f, std::sqrt(1 - reach * reach));
            ground.colour *= 0.78f + 0.45f * bump.light;
        } else {
            ground.colour *= 0.75f + 0.25f * Smooth(1, 1.25f, reach);  // Little sky is seen there.
        }
    }
    const float rough = Smooth(0.75f, 1.5f, p.Length());  // Level under the feet
    ground.height = rough * ground.height + (1 - rough) * std::min(0.f, 0.15f * ground.height);
    const float away = p.Length() / land.radius;
    const float hill = Smooth(0.25f, 1, away);
    ground.height = std::lerp(land.middle + ground.height, land.rim, hill);
    return ground;
}

// The map is finest in its middle: a share of its radius belongs to its power on the ground.

constexpr float Focus = 2.1f;

Vector2 PlaceOf(const Land& land, const Vector2& map) {
    const float share = std::min(map.Length(), 1.f);
    return map.Normalized() * (land.radius * std::pow(share, Focus));
}

struct LandMaps {
    Maps::Picture colours, normals;
};

LandMaps Draw(const Land& land) {
    constexpr int Width = 1024;
    LandMaps maps{{Width, Width}, {Width, Width}};
    std::vector<Vector3> places(size_t(Width) * Width);
    Maps::ForEachRow(Width, [&](int y) {
        for (int x = 0; x < Width; ++x) {
            const Vector2 map{(x + 0.5f) / Width * 2 - 1, 1 - (y + 0.5f) / Width * 2};
            const Vector2 p = PlaceOf(land, map);
            const Ground ground = At(land, p);
            maps.colours.At(x, y) = ground.colour;
            places[size_t(y) * Width + x] = {p.x, ground.height, p.y};
        }
    });
    Maps::ForEachRow(Width, [&](int y) {
        for (int x = 0; x < Width; ++x) {
            const auto at = [&](int px, int py) {
                return places[size_t(std::clamp(py, 0, Width - 1)) * Width +
                              std::clamp(px, 0, Width - 1)];
            };
            Vector3 n = Vector3::Cross(at(x, y - 1) - at(x, y + 1), at(x + 1, y) - at(x - 1, y))
                            .Normalized();
            if (n.y < 0)
                n = -n;
            if (n.SqrLength() < 0.5f)
                n = Vector3::Up;
            maps.normals.At(x, y) = n * 0.5f + Vector3::One * 0.5f;
        }
    });
    return maps;
}

Engine::Ref<Engine::Mesh> MeshOf(const Land& land) {
    constexpr int Rings = 72, Sides = 96;
    const auto round = [](float value, float steps) { return std::round(value * steps) / steps; };
    std::vector<Vector3> positions;
    std::vector<Vector2> uvs;
    std::vector<Engine::Color> colours;
    std::vector<int> triangles;
    for (int ring = 0; ring <= Rings; ++ring) {
        for (int side = 0; side <= Sides; ++side) {
            const float angle = 2 * Pi * side / Sides, share = float(ring) / Rings;
            const Vector2 map{share * std::cos(angle), share * std::sin(angle)};
            const Vector2 p = PlaceOf(land, map);
            positions.push_back(
                {round(p.x, 2048), round(At(land, p).height, 2048), round(p.y, 2048)});
            uvs.push_back({round(0.5f + map.x * 0.499f, 4096), round(0.5f + map.y * 0.499f, 4096)});
            const float alpha = 1 - Smooth(0.72f, 0.99f, p.Length() / land.radius);
            colours.push_back({1, 1, 1, round(alpha, 256)});
            if (ring == Rings || side == Sides)
                continue;
            const int a = ring * (Sides + 1) + side, b = a + Sides + 1;
            triangles.insert(triangles.end(), {a, a + 1, b, a + 1, b + 1, b});
        }
    }
    const auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetNormals(std::vector<Vector3>(positions.size(), Vector3::Up));
    mesh->SetVertices(std::move(positions));
    mesh->SetUv(std::move(uvs));
    mesh->SetColors(std::move(colours));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

}  // namespace

std::vector<std::string> LandNames() {
    std::vector<std::string> names;
    for (const Land& land : Lands())
        names.push_back(land.name);
    return names;
}

size_t BuildLand(const std::string& name) {
    const auto land =
        std::find_if(Lands().begin(), Lands().end(), [&](const Land& l) { return l.name == name; });
    if (land == Lands().end())
        throw Engine::ArgumentError("no ground is called " + name);
    const LandMaps maps = Draw(*land);
    return WriteModel("Lands/Template/" + name, *MeshOf(*land), "./Ground",
                      {{"Map.webp", PictureFile(maps.colours, ".webp", 80)},
                       {"Relief.jpg", PictureFile(maps.normals, ".jpg", 80)},
                       {"Ground.material.json",
                        R"({"shader": "Sky/Land", "_MainTex": "./Map", "_BumpTex": "./Relief"})"}});
}

}  // namespace Corvane::Craft
