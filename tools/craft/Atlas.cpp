#include "tools/craft/Atlas.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/math/Vector2.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"

namespace Corvane::Craft {

using Engine::Vector2;
using Engine::Vector3;
using Maps::Picture;

namespace {

constexpr int InARow = 4, Side = 128, Border = Side / 16;

/// A point of a picture that repeats.
struct Dot {
    Vector3 colour;
    float shine = 0;
    float height = 0;
};
using Painter = std::function<Dot(float u, float v)>;

/// A pattern that meets itself at the edges.
float Repeating(float u, float v, const std::function<float(const Vector3&)>& pattern,
                float waves) {
    const auto at = [&](float x, float y) { return pattern(Vector3{x, y, 0.37f} * waves); };
    const auto weight = [](float t) { return t * t * (3 - 2 * t); };
    const float a = weight(u), b = weight(v);
    return std::lerp(std::lerp(at(u + 1, v + 1), at(u, v + 1), a),
                     std::lerp(at(u + 1, v), at(u, v), a), b);
}

float Grain(float u, float v, float waves, uint32_t seed) {
    return Repeating(
        u, v, [&](const Vector3& p) { return Maps::Layers(p, 3, seed); }, waves);
}

/// Crumpled foil: flat facets that rise from sharp creases. Each of the fields has a point by
/// chance; its ground ends half-way to the next ones.
float Facets(float u, float v, int fields, uint32_t seed) {
    const Vector2 place{u * fields, v * fields};
    const int column = int(place.x), row = int(place.y);
    std::vector<Vector2> points;
    for (int y = row - 2; y <= row + 2; ++y) {
        for (int x = column - 2; x <= column + 2; ++x) {
            const uint32_t id = (y + fields) % fields * fields + (x + fields) % fields;
            points.emplace_back(x + Maps::HashFraction(id, seed, 1),
                                y + Maps::HashFraction(id, seed, 2));
        }
    }
    const auto distance = [&](const Vector2& point) { return (place - point).Length(); };
    const Vector2 own = *std::ranges::min_element(points, {}, distance);
    float height = 1;
    for (const Vector2& point : points) {
        if (const Vector2 way = point - own; way.Length() > 0)
            height =
                std::min(height, Vector2::Dot((own + point) * 0.5f - place, way) / way.Length());
    }
    return height;
}

float Folds(float u, float v, uint32_t seed) {
    return Facets(u, v, 4, seed) + 0.4f * Facets(u, v, 9, seed + 1);
}

/// How near a line is that divides the picture into so many fields; 1 on it.
float Line(float t, int fields, float width) {
    const float inField = t * fields - std::floor(t * fields);
    return std::clamp(1.5f - std::min(inField, 1 - inField) / width, 0.f, 1.f);
}

Painter Plain(const Vector3& colour, float shine = 0, float grain = 0.04f) {
    return [=](float u, float v) {
        return Dot{colour * (1 + grain * Grain(u, v, 6, 3)), shine, 0};
    };
}

Painter PlatedPaint(const Vector3& colour) {
    return [=](float u, float v) {
        const float seam = std::max(Line(u, 2, 0.012f), Line(v, 2, 0.012f));
        return Dot{colour * (1 + 0.05f * Grain(u, v, 5, 7) - 0.18f * seam), 0.1f, 0};
    };
}

Painter Foil(const Vector3& colour, float depth) {
    return [=](float u, float v) {
        const float folds = Folds(u, v, 11);
        return Dot{colour * (0.94f + 0.1f * folds), 1, 2.2f * depth * folds};
    };
}

Painter Cloth(const Vector3& colour) {
    return [=](float u, float v) {
        const float seam = std::max(Line(u, 3, 0.03f), Line(v, 3, 0.03f));
        const float bulge = 0.4f * Grain(u, v, 7, 5);
        return Dot{colour * (1 + 0.12f * bulge - 0.25f * seam), 0.05f, 0.5f * bulge - 0.5f * seam};
    };
}

Painter Cells(const Vector3& colour, const Vector3& wires) {
    return [=](float u, float v) {
        const float gap = std::max(Line(u, 4, 0.035f), Line(v, 4, 0.035f));
        const float wire = 0.25f * Line(v, 16, 0.12f);
        const uint32_t cell = uint32_t(u * 4) * 4 + uint32_t(v * 4);
        const Vector3 own = colour * (0.9f + 0.2f * Maps::HashFraction(cell, 17));
        return Dot{own + (wires - own) * std::max(gap, wire), 0.45f, 0};
    };
}

Dot Flag(float u, float v) {
    if (u < 0.42f && v > 0.46f)
        return {{0.1f, 0.14f, 0.4f}, 0, 0};
    return {int(v * 13) % 2 ? Vector3{0.92f, 0.92f, 0.9f} : Vector3{0.72f, 0.08f, 0.12f}, 0, 0};
}

struct Material {
    const char* name;
    Painter paint;
};

const std::vector<Material>& Materials() {
    static const std::vector<Material> materials{
        {"white", PlatedPaint({0.9f, 0.9f, 0.88f})},
        {"black", Cloth({0.11f, 0.11f, 0.12f})},
        {"gold", Foil({0.93f, 0.64f, 0.2f}, 0.8f)},
        {"silver", Foil({0.74f, 0.75f, 0.77f}, 0.12f)},
        {"copper", Foil({0.8f, 0.42f, 0.24f}, 0.35f)},
        {"solar", Cells({0.1f, 0.17f, 0.45f}, {0.62f, 0.68f, 0.78f})},
        {"orange", Plain({0.92f, 0.42f, 0.1f})},
        {"grey", Cloth({0.58f, 0.58f, 0.57f})},
        {"glow", Plain({1, 0.18f, 0.1f}, 0.4f, 0)},
        {"amber", Cells({0.52f, 0.3f, 0.1f}, {0.8f, 0.62f, 0.36f})},
        {"glass", Plain({0.06f, 0.08f, 0.13f}, 1, 0)},
        {"steel", Plain({0.8f, 0.82f, 0.85f}, 1, 0.01f)},
        {"red", Plain({0.72f, 0.08f, 0.08f}, 0.1f)},
        {"green", Plain({0.24f, 0.36f, 0.2f})},
        {"brown", Plain({0.4f, 0.26f, 0.15f}, 0, 0.25f)},
        {"flag", Flag},
    };
    return materials;
}

Dot DotAt(int x, int y) {
    const Material& material = Materials()[y / Side * InARow + x / Side];
    const auto inside = [](int pixel) {
        const float t = (pixel % Side + 0.5f - Border) / (Side - 2 * Border);
        return t - std::floor(t);
    };
    return material.paint(inside(x), inside(y));
}

}  // namespace

int PictureOf(const std::string& material) {
    std::string names;
    for (size_t i = 0; i < Materials().size(); ++i) {
        if (material == Materials()[i].name)
            return int(i);
        names += (i ? ", " : "") + std::string(Materials()[i].name);
    }
    throw Engine::FormatError("no material is called " + material + "; there are " + names);
}

void DrawAtlas(const std::filesystem::path& colours, const std::filesystem::path& relief) {
    constexpr int Width = InARow * Side;
    Picture colour(Width, Width), shine(Width, Width), normals(Width, Width);
    Maps::ForEachRow(Width, [&](int row) {
        const int y = Width - 1 - row;
        for (int x = 0; x < Width; ++x) {
            const Dot dot = DotAt(x, y);
            colour.At(x, row) = dot.colour;
            shine.At(x, row) = Vector3::One * dot.shine;
            // Neighbours inside the same picture
            const int left = x % Side ? x - 1 : x, below = y % Side ? y - 1 : y;
            const float slopeX = dot.height - DotAt(left, y).height;
            const float slopeY = dot.height - DotAt(x, below).height;
            constexpr float Steepness = 5;
            const Vector3 n = Vector3{-slopeX * Steepness, -slopeY * Steepness, 1}.Normalized();
            normals.At(x, row) = n * 0.5f + Vector3::One * 0.5f;
        }
    });
    colour.SaveWithAlpha(colours, shine);
    normals.Save(relief);
}

}  // namespace Corvane::Craft
