#include "tools/interiors/Picture.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/interiors/Textures.h"
#include "tools/maps/Noise.h"

namespace Corvane::Interiors {

using Catalog::Interior;
using Catalog::InteriorLayer;
using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr int Width = 1024, Height = 1024;
constexpr float Margin = 0.01f;  // of each half: smaller levels mix neighbours
constexpr float Pi = std::numbers::pi_v<float>;

float WithMargin(float share) {
    return 0.5f * (Margin + (1 - 2 * Margin) * share);
}

float WithoutMargin(float part) {
    return std::clamp((part - Margin) / (1 - 2 * Margin), 0.f, 1.f);
}

Vector3 Rgb(const Engine::Color& colour) {
    return {colour.r, colour.g, colour.b};
}

class Painter {
public:
    explicit Painter(const Interior& interior)
        : layers_(interior.layers), radii_(interior.DrawnRadii()), seed_(uint32_t(interior.body)) {}

    Vector3 OnFace(float angle, float radius) const {
        const Vector3 place{radius * std::sin(angle), radius * std::cos(angle), 0};
        size_t layer = 1;
        while (layer + 1 < layers_.size() && radius > radii_[layer])
            ++layer;
        Vector3 colour = InLayer(layer, place, radius);
        // Borders are soft by a pixel or two, and each has a shadow below it.
        constexpr float Soft = 0.0015f, Shadow = 0.012f;
        const float below = radii_[layer] - radius, above = radius - radii_[layer - 1];
        if (layer > 1 && above < Soft) {
            const Vector3 inner = InLayer(layer - 1, place, radius);
            colour = Blend(inner, colour, 0.5f + 0.5f * above / Soft);
        } else if (layer + 1 < layers_.size() && below < Soft) {
            const Vector3 outer = InLayer(layer + 1, place, radius);
            colour = Blend(outer, colour, 0.5f + 0.5f * below / Soft);
        }
        if (layer + 1 < layers_.size())
            colour *= 1 - 0.22f * std::exp(-std::max(below, 0.f) / Shadow);
        colour = WithBall(colour, radius - radii_[0]);
        // A light rim, behind which the globe begins.
        return Blend(colour, {1, 0.97f, 0.9f}, 0.5f * Maps::Smooth(0.9955f, 0.9985f, radius));
    }

    Vector3 OnBall(const Vector3& direction) const {
        const Vector3 place = direction * radii_[0];
        const Pattern pattern = PatternAt(layers_[0].texture, {place, radii_[0], 0.65f, seed_});
        return ColourOf(layers_[0], 0.6f + pattern.shift, pattern);
    }

private:
    static Vector3 Blend(const Vector3& a, const Vector3& b, float share) {
        return a + (b - a) * std::clamp(share, 0.f, 1.f);
    }

    static Vector3 ColourOf(const InteriorLayer& layer, float height, const Pattern& pattern) {
        return Blend(Rgb(layer.inner), Rgb(layer.outer), height) * (1 + pattern.light) +
               pattern.added;
    }

    Vector3 InLayer(size_t layer, const Vector3& place, float radius) const {
        const float height = std::clamp(
            (radius - radii_[layer - 1]) / (radii_[layer] - radii_[layer - 1]), 0.f, 1.f);
        const Pattern pattern = PatternAt(layers_[layer].texture,
                                          {place, radius, height, seed_ + uint32_t(layer) * 31});
        return ColourOf(layers_[layer], height + pattern.shift, pattern);
    }

    /// A hot ball lights what is near it, a cold one keeps light away.
    Vector3 WithBall(const Vector3& colour, float distance) const {
        const float glow = layers_[0].glow, away = std::max(distance, 0.f);
        const Vector3 light = Rgb(layers_[0].outer) * (0.5f * glow * std::exp(-away / 0.07f));
        return colour * (1 - 0.4f * (1 - glow) * std::exp(-away / 0.035f)) + light;
    }

    const std::vector<InteriorLayer>& layers_;
    std::vector<float> radii_;
    uint32_t seed_;
};

}  // namespace

float FaceBegin(const Interior& interior) {
    return 0.97f * interior.DrawnRadii()[0];
}

Vector2 FacePlace(float along, float across) {
    return {along, 0.5f + WithMargin(across)};
}

Vector2 BallPlace(float u, float v) {
    return {u, WithMargin(v)};
}

Maps::Picture Paint(const Interior& interior) {
    const Painter painter(interior);
    const float begin = FaceBegin(interior);
    Maps::Picture picture(Width, Height);
    Maps::ForEachRow(Height, [&](int row) {
        const bool isFace = row < Height / 2;
        const float v = 1 - (float(row % (Height / 2)) + 0.5f) / (Height / 2);
        const float share = WithoutMargin(v);
        for (int x = 0; x < Width; ++x) {
            const float u = (float(x) + 0.5f) / Width;
            if (isFace) {
                picture.At(x, row) = painter.OnFace(u * Pi, begin + (1 - begin) * share);
            } else {
                const float bearing = (BallBegin + BallWidth * u) * Pi / 180;
                const float latitude = (share - 0.5f) * Pi;
                picture.At(x, row) =
                    painter.OnBall({std::sin(bearing) * std::cos(latitude), std::sin(latitude),
                                    std::cos(bearing) * std::cos(latitude)});
            }
        }
    });
    return picture;
}

}  // namespace Corvane::Interiors
