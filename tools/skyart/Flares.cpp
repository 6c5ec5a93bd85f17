/*
 * Draws five lens flare shapes by formula into one picture and writes a JSON file that tells where
 * each lies. A shape is a function from a point of its square to light, and Draw averages it over
 * the pixels. The table in MakeFlares feeds both the picture and the JSON, so the two agree.
 */
#include "tools/skyart/Flares.h"

#include <cmath>
#include <functional>
#include <numbers>
#include <string>

#include "engine/runtime/Files.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"

namespace Corvane::Art {

using Engine::Vector3;
using Maps::Picture;
using Maps::Smooth;

namespace {

/// The light at a point; both coordinates run from −1 to 1.
using Light = std::function<Vector3(float x, float y)>;

// 1 at zero, and down to 0.37 where the value equals the width.
float Bell(float value, float width) {
    return std::exp(-(value / width) * (value / width));
}

Vector3 Glow(float x, float y) {
    const float r = std::hypot(x, y);
    // A tight core within a wide veil; at r = 0.1 the veil (0.12) already outshines the core
    // (0.09). The first factor brings both to zero at the edge, so the square does not show.
    return Vector3::One *
           (Smooth(1, 0, r) * (0.82f * std::exp(-22 * r) + 0.18f * std::exp(-4 * r)));
}

Vector3 Streak(float x, float y) {
    const float length = Smooth(1, 0, std::abs(x));
    // The streak thins from 0.012 in the middle to 0.003 at its tips, less than a pixel in a 512
    // square, hence the samples within pixels.
    return Vector3::One * (length * length * Bell(y, 0.003f + 0.009f * length));
}

/// Red outside, blue inside, like a halo in clouds.
Vector3 Ring(float x, float y) {
    const float r = std::hypot(x, y);
    return {Bell(r - 0.86f, 0.03f), Bell(r - 0.84f, 0.035f), Bell(r - 0.81f, 0.03f)};
}

/// Of the aperture: even, a little brighter at its edge.
Vector3 Plate(float r) {
    return Vector3::One * (Smooth(0.97f, 0.91f, r) * (0.55f + 0.45f * Smooth(0.4f, 0.95f, r)));
}

Vector3 Disc(float x, float y) {
    return Plate(std::hypot(x, y));
}

Vector3 Hexagon(float x, float y) {
    constexpr float Sector = std::numbers::pi_v<float> / 3;
    // Folds the angle into one sector, -30° to 30° about the middle of a side. The distance is
    // then measured square to that side, so corners touch the circle of radius 1 and sides pass at
    // 0.866.
    const float angle = std::remainder(std::atan2(y, x), Sector);
    return Plate(std::hypot(x, y) * std::cos(angle) / std::cos(Sector / 2) * 0.97f);
}

void Draw(Picture& picture, int left, int top, int size, const Light& light) {
    constexpr int Samples = 3;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            Vector3 sum;
            for (int i = 0; i < Samples * Samples; ++i) {
                const float sx = x + (i % Samples + 0.5f) / Samples;
                const float sy = y + (i / Samples + 0.5f) / Samples;
                // Rows count downwards while y points up, so the sign is turned.
                sum = sum + light(2 * sx / size - 1, 1 - 2 * sy / size);
            }
            picture.At(left + x, top + y) = sum / (Samples * Samples);
        }
    }
}

}  // namespace

void MakeFlares(const std::filesystem::path& resources) {
    constexpr int Width = 1024, Height = 512;
    struct Part {
        const char* name;
        int left, top, size;
        Light light;
    };
    // The squares must lie inside the picture and must not overlap, as Draw writes without
    // checking.
    const Part parts[] = {{"glow", 0, 0, 256, Glow},
                          {"ring", 256, 0, 256, Ring},
                          {"streak", 512, 0, 512, Streak},
                          {"disc", 0, 256, 256, Disc},
                          {"hexagon", 256, 256, 256, Hexagon}};
    Picture picture(Width, Height);
    std::string sprites;
    for (const Part& part : parts) {
        Draw(picture, part.left, part.top, part.size, part.light);
        // The file counts from the bottom edge: "glow", at the top of the picture, gets 512 - 0 -
        // 256 = 256. The first entry opens the brace that the last step closes.
        sprites += (sprites.empty() ? "{ \"" : ", \"") + std::string(part.name) + "\": [" +
                   std::to_string(part.left) + ", " +
                   std::to_string(Height - part.top - part.size) + ", " +
                   std::to_string(part.size) + ", " + std::to_string(part.size) + "]";
    }
    const auto folder = resources / "Textures";
    picture.Save(folder / "Flares.jpg", 92);
    Engine::Files::WriteAtomically(folder / "Flares.sprites.json", sprites + " }\n");
}

}  // namespace Corvane::Art
