#include "tools/mappacker/Photographs.h"

#include <algorithm>
#include <cmath>

#include "tools/maps/Picture.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

namespace fs = std::filesystem;

constexpr int Width = 4096, Height = 2048;

Picture MapPixels(const Picture& source, const std::function<Vector3(const Vector3&)>& change) {
    Picture result(source.Width(), source.Height());
    ForEachRow(source.Height(), [&](int y) {
        for (int x = 0; x < source.Width(); ++x)
            result.At(x, y) = change(source.At(x, y));
    });
    return result;
}

float Brightness(const Vector3& colour) {
    return (colour.x + colour.y + colour.z) / 3;
}

/// City lights without the blue ground of the night picture.
float LightOf(const Vector3& night) {
    return std::pow(std::clamp((night.x - 0.30f * night.z - 0.02f) * 1.9f, 0.f, 1.f), 0.8f);
}

/// Adds the light that a lamp spreads around itself.
Picture WithGlow(const Picture& lights) {
    const Picture blurred = lights.Scaled(lights.Width() / 4, lights.Height() / 4)
                                .Scaled(lights.Width(), lights.Height());
    Picture result(lights.Width(), lights.Height());
    ForEachRow(lights.Height(), [&](int y) {
        for (int x = 0; x < lights.Width(); ++x)
            result.At(x, y) = lights.At(x, y) + blurred.At(x, y) * 0.45f;
    });
    return result;
}

/// Heights from the brightness; white lies `highest` radii above black.
HeightMap HeightsOf(const Picture& picture, float highest) {
    HeightMap map{picture.Width(), picture.Height(), {}};
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            map.values.push_back(Brightness(picture.At(x, y)) * highest);
    return map;
}

fs::path EarthImages(const fs::path& sources) {
    return sources / "three-globe/example";
}

fs::path MoonImages(const fs::path& sources) {
    return sources / "globe.gl/example/moon-landing-sites";
}

void MakeEarth(const fs::path& sources, const fs::path& planets) {
    const fs::path images = EarthImages(sources);
    EarthColours(sources).Save(planets / "Main/Earth.png");
    const Picture clouds = EarthClouds(sources).Scaled(Width, Height);
    const Picture water = EarthWater(sources).Scaled(Width, Height);
    const Picture night = Picture::Load(images / "img/earth-night.jpg");
    const Picture lights = WithGlow(MapPixels(night, [](const Vector3& colour) {
                               return Vector3{1, 0.82f, 0.55f} * LightOf(colour);
                           })).Scaled(Width, Height);

    Picture packed(Width, Height);
    ForEachRow(Height, [&](int y) {
        for (int x = 0; x < Width; ++x)
            packed.At(x, y) = {Brightness(clouds.At(x, y)), Brightness(water.At(x, y)),
                               lights.At(x, y).x};
    });
    packed.Save(planets / "CloudsGlossLight/Earth.png");
    clouds.Scaled(2048, 1024).Save(planets / "Clouds/Earth.png");
    lights.Scaled(2048, 1024).Save(planets / "Night/Earth.png");
    NormalsOf(EarthHeights(sources), EarthRelief).Save(planets / "Bump/Earth.png");
}

void MakeMoon(const fs::path& sources, const fs::path& moons) {
    MoonColours(sources).Scaled(Width, Height).Save(moons / "Main/Moon.png");
    NormalsOf(MoonHeights(sources), MoonRelief).Save(moons / "Bump/Moon.png");
}

}  // namespace

Picture MoonColours(const fs::path& sources) {
    const Picture photograph = Picture::Load(MoonImages(sources) / "lunar_surface.jpg");
    return MapPixels(photograph, [](const Vector3& colour) {
        const float contrast = 1.15f, middle = 0.5f;
        const auto stretch = [&](float part) { return (part - middle) * contrast + middle; };
        return Vector3{stretch(colour.x), stretch(colour.y), stretch(colour.z)};
    });
}

HeightMap MoonHeights(const fs::path& sources) {
    constexpr float HighestMountain = 20.f / 1737;
    return HeightsOf(Picture::Load(MoonImages(sources) / "lunar_bumpmap.jpg"), HighestMountain);
}

Picture EarthColours(const fs::path& sources) {
    return Picture::Load(EarthImages(sources) / "img/earth-blue-marble.jpg");
}

HeightMap EarthHeights(const fs::path& sources) {
    constexpr float HighestMountain = 8.8f / 6371;
    return HeightsOf(Picture::Load(EarthImages(sources) / "img/earth-topology.png"),
                     HighestMountain);
}

Picture EarthClouds(const fs::path& sources) {
    return Picture::Load(EarthImages(sources) / "clouds/clouds.png");
}

Picture EarthWater(const fs::path& sources) {
    return Picture::Load(EarthImages(sources) / "img/earth-water.png");
}

void MakePhotographicMaps(const fs::path& sources, const fs::path& out) {
    MakeEarth(sources, out / "Planets");
    MakeMoon(sources, out / "Moons");
}

}  // namespace Corvane::Maps
