/*
 * Collects puffs and stars as sprites and turns them into one mesh of quads; Dice gives random
 * numbers that repeat for the same seed. Add and AddStar pack size, kind and light into each
 * sprite. ToMesh sorts a copy of the sprites by height and spreads their values over the vertex
 * channels, where shape.z tells a star from a cloud.
 */
#include "tools/deepsky/CloudModel.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

namespace Corvane::DeepSky {

using Engine::Color;
using Engine::Vector2;

namespace {

constexpr float ThinDisc = 0.004f;  // in which nobody sees on which side of the dust a cloud is

constexpr float Cloud = 0, Middle = 1, Star = 2;  // as the shader has them

/// With 11 bits of precision: files pack far better so, and nobody sees it.
float Short(float value) {
    // Adding half a step before the low 12 bits are cleared rounds to the nearest: 1.0002 becomes
    // 1. A carry into the exponent still gives the right number.
    return std::bit_cast<float>((std::bit_cast<uint32_t>(value) + 0x800) & ~0xFFFu);
}

}  // namespace

// Each of the twelve numbers has a mean of 1/2 and a variance of 1/12, so their sum less 6 has
// mean 0 and variance 1, and stays within 6 of 0.
float Dice::Bell() {
    float sum = -6;
    for (int i = 0; i < 12; ++i)
        sum += Between(0, 1);
    return sum;
}

Vector3 Dice::Direction() {
    const float y = Between(-1, 1), turn = Between(0, 2 * std::numbers::pi_v<float>);
    const float r = std::sqrt(1 - y * y);
    return {r * std::cos(turn), y, r * std::sin(turn)};
}

void CloudModel::Add(const Puff& puff) {
    const bool isPair = puff.at.y > ThinDisc;
    const Vector3 light = puff.light * (isPair ? 0.5f : 1.f);
    for (const float side : {1.f, -1.f}) {
        const Vector3 at(puff.at.x, side * puff.at.y, puff.at.z);
        sprites_.push_back({at,
                            {puff.radius, puff.height, puff.isMiddle ? Middle : Cloud},
                            {light.x, light.y, light.z, puff.hides}});
        if (!isPair)
            return;
    }
}

void CloudModel::AddStar(const Vector3& at, float size, const Vector3& light) {
    sprites_.push_back({at, {size, 0, Star}, {light.x, light.y, light.z, 0}});
}

Engine::Ref<Engine::Mesh> CloudModel::ToMesh(float scale) const {
    std::vector<Sprite> sorted = sprites_;
    // Lowest first, so that seen from above the nearer sprites are drawn over those beneath;
    // stable, so that equal heights keep the order in which they were added.
    std::ranges::stable_sort(sorted, {}, [](const Sprite& sprite) { return sprite.at.y; });
    std::vector<Vector3> places, shapes;
    std::vector<Color> colors;
    std::vector<Vector2> corners;
    std::vector<int> indices;
    for (const Sprite& sprite : sorted) {
        const bool isStar = sprite.shape.z == Star;
        const float size = isStar ? 1 : scale;
        const Vector3 at = sprite.at * scale;
        const int first = int(places.size());
        // All four vertices share one place, and only the corner in the UV tells them apart: the
        // shader has to spread them.
        for (const Vector2& corner : {Vector2(-1, -1), {-1, 1}, {1, -1}, {1, 1}}) {
            places.push_back({Short(at.x), Short(at.y), Short(at.z)});
            shapes.push_back(
                {Short(sprite.shape.x * size), Short(sprite.shape.y * size), sprite.shape.z});
            const Color& color = sprite.color;
            colors.push_back({Short(color.r), Short(color.g), Short(color.b), Short(color.a)});
            corners.push_back(corner);
        }
        for (const int corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(first + corner);
    }
    auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(places));
    mesh->SetNormals(std::move(shapes));
    mesh->SetColors(std::move(colors));
    mesh->SetUv(std::move(corners));
    mesh->SetTriangles(std::move(indices));
    return mesh;
}

}  // namespace Corvane::DeepSky
