// Draws the Milky Way out of the stars of the Tycho-2 catalogue.

#include <cmath>
#include <cstdio>
#include <numbers>

#include "app/core/scene/SkyCore.h"
#include "sky/model/SkyUtils.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/milkyway/Stars.h"

using namespace Corvane;
using namespace Corvane::MilkyWay;
using Engine::Vector3;
using MathLib::QuaternionD;

namespace {

/// Star dust, grain, patches and broad clouds of light together.
SkyGrid Softened(const SkyGrid& light) {
    constexpr std::pair<float, float> Layers[] = {// degrees, weight
                                                  {0.06f, 0.09f},
                                                  {0.3f, 0.4f},
                                                  {0.86f, 0.32f},
                                                  {2.8f, 0.19f}};
    SkyGrid sum;
    for (const auto& [degrees, weight] : Layers) {
        const SkyGrid layer = light.Blurred(degrees);
        for (int y = 0; y < SkyGrid::Height; ++y) {
            for (int x = 0; x < SkyGrid::Width; ++x)
                sum.At(x, y) += weight * layer.At(x, y);
        }
    }
    return sum;
}

/// Where the galaxy's centre stands, in degrees along the picture's middle row.
float CentreLongitude() {
    const auto toPicture = QuaternionD::Inverse(QuaternionD(Kelvara2::SkyCore::GalaRotation()));
    const auto centre = toPicture * Sky::SkyUtils::RaDecToWorld(17.7611f, -29.0078f);
    return float(std::atan2(centre.y, -centre.z)) * 180 / std::numbers::pi_v<float>;
}

/// The light of stars that dust and distance hide from the catalogue. `l` and `b` in degrees from
/// the galaxy's centre.
Vector3 Glow(float l, float b, float density) {
    const float disc =
        0.42f * std::exp(-std::abs(b) / 7) * (0.18f + 0.82f * std::exp(-std::pow(l / 60, 2.f)));
    const float bulge =
        0.75f * std::exp(-std::pow(std::pow(l / 13, 2.f) + std::pow(b / 8, 2.f), 0.75f));
    const float most = density / std::pow(1 + std::pow(density / 2.1f, 5.f), 0.2f);
    const float clear = std::pow(most / 1.15f, 1.7f);
    return (Vector3(0.86f, 0.92f, 1) * disc + Vector3(1, 0.83f, 0.64f) * bulge) * clear;
}

/// Other galaxies that the eye sees, as soft spots on top of one another.
struct Spot {
    float ra, dec;  // hours, degrees
    float radius;   // degrees
    float light;
};
constexpr Spot Galaxies[] = {
    // Large Magellanic Cloud: its disc, its bar, the Tarantula nebula
    {5.35f, -69.2f, 2.4f, 0.30f},
    {5.55f, -69.9f, 0.8f, 0.30f},
    {5.33f, -69.7f, 0.8f, 0.35f},
    {5.10f, -69.2f, 0.8f, 0.30f},
    {5.64f, -69.1f, 0.3f, 0.45f},
    {5.46f, -67.6f, 0.7f, 0.15f},
    // Small Magellanic Cloud
    {0.83f, -73.1f, 0.8f, 0.35f},
    {0.95f, -72.6f, 0.8f, 0.28f},
    {1.10f, -72.4f, 0.6f, 0.15f},
    // Andromeda
    {0.712f, 41.27f, 0.25f, 0.5f},
    {0.745f, 41.6f, 0.35f, 0.16f},
    {0.68f, 40.9f, 0.35f, 0.16f}};

void AddGalaxies(SkyGrid& light) {
    const auto toPicture = QuaternionD::Inverse(QuaternionD(Kelvara2::SkyCore::GalaRotation()));
    for (const Spot& spot : Galaxies) {
        const auto centre = toPicture * Sky::SkyUtils::RaDecToWorld(spot.ra, spot.dec);
        Maps::ForEachRow(SkyGrid::Height, [&](int y) {
            for (int x = 0; x < SkyGrid::Width; ++x) {
                const auto direction = SkyGrid::DirectionOf({x, y});
                const double degrees = (direction - centre).magnitude() * 180 / std::numbers::pi;
                const double r = degrees / spot.radius;
                if (r < 4)
                    light.At(x, y) += spot.light * float(std::exp(-r * r));
            }
        });
    }
}

/// As photographs show it: deep between the clouds, soft in the brightest ones, and with more
/// colour than the eye sees.
Vector3 Developed(const Vector3& light) {
    const float grey = (light.x + light.y + light.z) / 3;
    const float top = 0.9f * (1 - std::exp(-0.8f * std::pow(grey, 1.3f)));
    const auto part = [&](float channel) {
        return std::max(0.f, top * (1 + 1.7f * (channel / std::max(grey, 1e-4f) - 1)));
    };
    return {part(light.x), part(light.y), part(light.z)};
}

/// The hidden light is that of stars as well: mostly faint ones, and now and then a brighter one.
/// Its mean is 1.
SkyGrid Grain() {
    SkyGrid stars;
    for (int y = 0; y < SkyGrid::Height; ++y) {
        for (int x = 0; x < SkyGrid::Width; ++x)
            stars.At(x, y) = 8 * std::pow(Maps::HashFraction(x, y), 7.f);
    }
    const SkyGrid fine = stars.Blurred(0.04f), wide = stars.Blurred(0.12f);
    for (int y = 0; y < SkyGrid::Height; ++y) {
        for (int x = 0; x < SkyGrid::Width; ++x)
            stars.At(x, y) = 0.5f + 0.35f * fine.At(x, y) + 0.15f * wide.At(x, y);
    }
    return stars;
}

Maps::Picture Draw(const StarSums& stars) {
    const SkyGrid red = Softened(stars.light[0]), green = Softened(stars.light[1]),
                  blue = Softened(stars.light[2]);
    const SkyGrid near = stars.count.Blurred(0.4f), far = stars.count.Blurred(10);
    const Vector3 dark(red.Percentile(0.25f), green.Percentile(0.25f), blue.Percentile(0.25f));
    const float bright = green.Percentile(0.997f) - dark.y;
    const float centre = CentreLongitude();
    const SkyGrid grain = Grain();
    SkyGrid galaxies;
    AddGalaxies(galaxies);
    Maps::Picture picture(SkyGrid::Width, SkyGrid::Height);
    Maps::ForEachRow(SkyGrid::Height, [&](int y) {
        const float b = SkyGrid::Latitude(y) * 180 / std::numbers::pi_v<float>;
        for (int x = 0; x < SkyGrid::Width; ++x) {
            const float longitude = 360 * ((float(x) + 0.5f) / SkyGrid::Width - 0.5f);
            const float l = std::remainder(longitude - centre, 360.f);
            const Vector3 starlight =
                (Vector3(red.At(x, y), green.At(x, y), blue.At(x, y)) - dark) / bright;
            const Vector3 light =
                Vector3(std::max(0.f, starlight.x), std::max(0.f, starlight.y),
                        std::max(0.f, starlight.z)) *
                    0.65f +
                Glow(l, b, near.At(x, y) / far.At(x, y)) * (0.75f * grain.At(x, y)) +
                Vector3(0.95f, 0.97f, 1) * galaxies.At(x, y);
            picture.At(x, y) = Developed(light);
        }
    });
    return picture;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs(
            "milkyway FOLDER PICTURE\n"
            "  FOLDER holds the files tyc2.dat.00 and so on of Debian's source package "
            "tycho2\n"
            "  (apt-get source --download-only tycho2), unpacked\n",
            stderr);
        return 2;
    }
    try {
        Draw(AddUpStars(arguments[1])).Save(arguments[2], 88);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "milkyway: %s\n", error.what());
        return 1;
    }
}
