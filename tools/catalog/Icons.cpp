/*
 * Computes the icons of constellations, planets and deep-sky objects from the tables, and some
 * general ones, and writes each as PNG in two sizes. A Picture is a function from a point to a
 * colour, so shapes can be built from one another: Ringed puts a band around a Globe, and a Globe
 * asks a Ground for the colour of its surface. DrawIcons chooses the Picture and Draw samples it.
 * The shapes know nothing of pixels, which is why one function serves both sizes.
 */
#include "tools/catalog/Icons.h"

#include <fmt/format.h>

#include <cmath>
#include <functional>
#include <map>
#include <numbers>
#include <random>

#include "engine/assets/AssetBundle.h"
#include "engine/math/Color.h"
#include "engine/math/Color32.h"
#include "engine/render/ImageCodec.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Files.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/model/SkyUtils.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Catalog {

namespace fs = std::filesystem;
using Engine::Color;
using MathLib::Vector3D;

namespace {

/// The colour at a point; x and y run from -1 to 1, y upwards.
using Picture = std::function<Color(float x, float y)>;

// They stand out from a dark and from a light ground.
constexpr Color Gold{0.95f, 0.7f, 0.2f, 1}, Blue{0.4f, 0.6f, 0.95f, 1}, Rose{0.9f, 0.4f, 0.5f, 1},
    Green{0.3f, 0.75f, 0.65f, 1}, Grey{0.6f, 0.58f, 0.55f, 1};

// The limits let shapes pass sums beyond 0 to 1: what Sparkle or Blob push below 0 becomes fully
// transparent. The colour's own alpha is replaced, not multiplied.
Color Faded(const Color& color, float alpha) {
    return {color.r, color.g, color.b, std::clamp(alpha, 0.f, 1.f)};
}

Color Over(const Color& top, const Color& below) {
    // Blends colours that aren't multiplied by their alpha. A top of alpha 0.5 on an opaque ground
    // gives 0.5 + 1 × 0.5 = 1, and each channel is the mean of both.
    const float alpha = top.a + below.a * (1 - top.a);
    // Two fully transparent colours would make `mix` divide 0 by 0.
    if (alpha == 0)
        return {0, 0, 0, 0};
    const auto mix = [&](float a, float b) {
        return (a * top.a + b * below.a * (1 - top.a)) / alpha;
    };
    return {mix(top.r, below.r), mix(top.g, below.g), mix(top.b, below.b), alpha};
}

void Draw(const Picture& picture, const fs::path& content, const std::string& name) {
    constexpr int Samples = 4;  // each way in a pixel
    for (const int side : {64, 128}) {
        Engine::ImageCodec::Image image;
        image.width = image.height = side;
        image.pixels.resize(static_cast<size_t>(side) * side * 4);
        for (int i = 0; i < side * side; ++i) {
            Color sum{0, 0, 0, 0};
            for (int s = 0; s < Samples * Samples; ++s) {
                const float px = i % side + (s % Samples + 0.5f) / Samples;
                const float py = i / side + (s / Samples + 0.5f) / Samples;
                // Leads from 0…side to −1…1. Row 0 lies at y = −1, so the bottom row of the
                // picture stands first in `pixels`.
                const Color c = picture(2 * px / side - 1, 2 * py / side - 1);
                // Weighted by alpha, so that the black of transparent samples doesn't darken the
                // rims: eight golden and eight empty samples give pure gold at alpha 0.5.
                sum = {sum.r + c.r * c.a, sum.g + c.g * c.a, sum.b + c.b * c.a, sum.a + c.a};
            }
            const float weight = sum.a == 0 ? 0 : 1 / sum.a;
            const auto pixel = Engine::Color32::FromColor(
                {sum.r * weight, sum.g * weight, sum.b * weight, sum.a / (Samples * Samples)});
            std::memcpy(&image.pixels[i * 4], &pixel, 4);
        }
        const std::string suffix = side == 128 ? "@2x.png" : ".png";
        Engine::Files::WriteAtomically(
            content / "resources/Textures/Interface/Search" / (name + suffix),
            Engine::ImageCodec::EncodePng(image));
    }
}

// Shapes

/// The colour of a globe at a place on its surface; z points at us.
using Ground = std::function<Color(float x, float y, float z)>;

Picture Globe(const Ground& ground, float radius) {
    return [=](float x, float y) {
        x /= radius;
        y /= radius;
        // Must come before the root below, which has no real value outside the circle.
        if (std::hypot(x, y) > 1)
            return Color{0, 0, 0, 0};
        // Light from the upper left.
        const float z = std::sqrt(1 - x * x - y * y);
        // The middle, where z is 1, gets 0.3 + 0.8 × 0.75 = 0.9. The side turned away from the
        // light keeps 0.3, so it stays visible.
        const float shade = 0.3f + 0.8f * std::clamp((y - x) * 0.45f + z * 0.75f, 0.f, 1.f);
        const Color color = ground(x, y, z);
        return Color{color.r * shade, color.g * shade, color.b * shade, 1};
    };
}

Picture Disc(const Color& color, float radius) {
    return Globe([=](float, float, float) { return color; }, radius);
}

/// It gives light itself: no side lies in the dark, but the edge is redder, and it glows.
Picture Sun() {
    return [](float x, float y) {
        // The globe ends at r = 1, and the glow falls from alpha 0.7 there to 0 at r = 1.28, which
        // is 0.998 in the picture and so just within its edge.
        const float r = std::hypot(x, y) / 0.78f;
        const Color glow =
            Faded(Gold, 0.7f * std::pow(std::clamp((1.28f - r) / 0.28f, 0.f, 1.f), 2.f));
        if (r > 1)
            return glow;
        const float height = std::sqrt(1 - r * r);
        return Color{1, 0.58f + 0.34f * height, 0.12f + 0.43f * height, 1};
    };
}

Picture Ringed(const Ground& ground, const Color& ring, float tilt) {
    return [=, disc = Globe(ground, 0.5f)](float x, float y) {
        const float u = x * std::cos(tilt) + y * std::sin(tilt);
        const float v = -x * std::sin(tilt) + y * std::cos(tilt);
        // Stretching v by 3.5 turns a circle into an ellipse that is 3.5 times as long as it is
        // wide. The band starts at 0.66, which leaves a gap at its long ends to the globe of
        // radius 0.5.
        const float r = std::hypot(u, v * 3.5f);
        const Color band = r > 0.66f && r < 0.97f ? Faded(ring, 0.95f) : Color{0, 0, 0, 0};
        // The lower half of the band passes in front of the globe, the upper half behind it.
        return v < 0 ? Over(band, disc(x, y)) : Over(disc(x, y), band);
    };
}

Picture Sparkle(const Color& color) {
    return [=](float x, float y) {
        // The product x y vanishes along both axes, and there the rays run: at (0.5, 0) this is
        // 0.02 / 0.004 × 0.5 = 2.5, at (0.5, 0.5) just 0.02, which the 0.25 taken off below hides.
        const float rays = 0.02f / (std::abs(x * y) + 0.004f) * (1 - std::hypot(x, y));
        return Faded(color, rays + 1.4f * std::exp(-14 * (x * x + y * y)) - 0.25f);
    };
}

/// Soft spots, spread by the object's own name.
Picture Dots(const Color& color, const std::string& seed, int count, float spread, float size) {
    std::mt19937 random(static_cast<unsigned>(std::hash<std::string>{}(seed)));
    // The library's distributions differ between compilers.
    const auto number = [&] { return static_cast<float>(random() % 10000) / 10000; };
    std::vector<std::array<float, 3>> dots;
    for (int i = 0; i < count; ++i) {
        // A larger `spread` draws the spots to the middle: a number of 0.25 gives r = 0.14 with
        // 1.3, but 0.37 with 0.6.
        const float r = 0.85f * std::pow(number(), spread), angle = 6.2832f * number();
        dots.push_back({r * std::cos(angle), r * std::sin(angle), size * (0.6f + number())});
    }
    return [=](float x, float y) {
        float alpha = 0;
        // The fourth power makes spots with a flat middle and a soft rim, with 1/e of the alpha
        // left at their radius. Where they overlap, the sum is cut to 1 by Faded.
        for (const auto& [dx, dy, radius] : dots)
            alpha += std::exp(-std::pow(std::hypot(x - dx, y - dy) / radius, 4.f));
        return Faded(color, alpha);
    };
}

Picture Spiral(const Color& color) {
    return [=](float x, float y) {
        const float v = y * 1.7f, r = std::hypot(x, v);
        // The factor 2 before the angle makes two arms, and the logarithm winds them. The 0.08
        // keeps it finite in the centre.
        const float arm =
            0.5f + 0.5f * std::cos(2 * (std::atan2(v, x) - 3.2f * std::log(r + 0.08f)));
        // Full up to r = 0.7, then fading to nothing at 0.95.
        const float edge = std::clamp((0.95f - r) * 4, 0.f, 1.f);
        return Faded(color, edge * arm * arm + 1.3f * std::exp(-22 * r * r));
    };
}

Picture Blob(const Color& color, float flatness) {
    return [=](float x, float y) {
        const float r = std::hypot(x, y * flatness);
        // The 0.05 taken off ends the blob at r of about 0.81, so that it doesn't reach the edge
        // of the picture.
        return Faded(color, 1.3f * std::exp(-5 * r * r) - 0.05f);
    };
}

Picture Cloud(const Color& color, float lumps) {
    return [=](float x, float y) {
        const float angle = std::atan2(y, x);
        // `lumps` has to be a whole number: the angle jumps from π to −π on the left, and another
        // factor would tear the rim there.
        const float rim = 0.62f + 0.1f * std::sin(lumps * angle) + 0.08f * std::sin(5 * angle + 1);
        return Faded(color, std::clamp((rim - std::hypot(x, y)) * 3, 0.f, 0.9f));
    };
}

Picture Ring(const Color& color, float raggedness) {
    return [=](float x, float y) {
        const float angle = std::atan2(y, x);
        // A raggedness of 0 gives a plain circle. The 7 and the 3 are whole for the same reason as
        // the lumps of Cloud.
        const float rim = 0.6f + raggedness * std::sin(7 * angle) * std::sin(3 * angle + 2);
        const float away = (std::hypot(x, y) - rim) / 0.16f;
        // Inside the rim a faint veil of 0.15 remains.
        return Faded(color, 1.1f * std::exp(-away * away) + 0.15f * (away < 0));
    };
}

Picture DeepSky(int type, const std::string& tag) {
    // The numbers are those of the column `type` in deep-sky.tsv, of which WriteDeepSky takes 1 to
    // 3 as galaxies and 4 as globular clusters, so a change there concerns both. Others get a few
    // grey spots.
    switch (type) {
        case 1:
            return Spiral(Blue);
        case 2:
            return Blob(Gold, 1.5f);
        case 3:
            return Cloud(Blue, 2);
        case 4:
            return Dots(Gold, tag, 90, 1.3f, 0.055f);
        case 5:
            return Dots(Blue, tag, 22, 0.6f, 0.08f);
        case 6:
            return Cloud(Rose, 3);
        case 7:
            return Ring(Green, 0);
        case 8:
            return Cloud(Blue, 4);
        case 9:
            return Ring(Rose, 0.12f);
        default:
            return Dots(Grey, tag, 8, 0.6f, 0.1f);
    }
}

float ToSegment(float x, float y, const Vector3D& a, const Vector3D& b) {
    return static_cast<float>(Vector3D::DistanceToSegment({x, y, 0}, a, b));
}

Picture Comet() {
    return [](float x, float y) {
        const float u = (x + y) * 0.7071f, v = (x - y) * 0.7071f;  // The tail runs along u.
        // The tail widens from 0.1 behind the head to 0.43 at u = 0.9, where the last factor below
        // has faded it out.
        const float width = 0.1f + 0.22f * (u + 0.6f);
        const float tail = u > -0.6f ? std::exp(-v * v / (width * width)) * (0.85f - 0.6f * u) : 0;
        const float head = 1.5f * std::exp(-30 * ((u + 0.55f) * (u + 0.55f) + v * v));
        return Over(Faded(Gold, head), Faded(Blue, tail * std::clamp((0.9f - u) * 3, 0.f, 1.f)));
    };
}

Picture Magnifier() {
    return [](float x, float y) {
        const float rim = std::abs(std::hypot(x + 0.2f, y - 0.2f) - 0.46f);
        // Starts just outside the lens: (0.14, −0.14) is 0.48 from its centre, and the rim's
        // radius is 0.46.
        const float handle = ToSegment(x, y, {0.14, -0.14, 0}, {0.66, -0.66, 0});
        return std::min(rim, handle) < 0.09f ? Grey : Faded(Grey, 0);
    };
}

Picture MeteorShower() {
    return [](float x, float y) {
        float alpha = 0;
        for (const auto& [from, length] : {std::pair{Vector3D{-0.1, 0.8, 0}, 1.1},
                                           {Vector3D{0.7, 0.7, 0}, 0.9},
                                           {Vector3D{0.6, 0, 0}, 0.7}}) {
            // The vector (−0.6, −0.8) has the length 1, so `length` is the true length of the
            // streak.
            const Vector3D to = from + Vector3D{-0.6, -0.8, 0} * length;
            alpha += std::clamp((0.06f - ToSegment(x, y, from, to)) * 30, 0.f, 1.f);
        }
        return Faded(Gold, alpha);
    };
}

Picture Satellite() {
    return [](float x, float y) {
        const float u = (x + y) * 0.7071f, v = (x - y) * 0.7071f;
        if (std::abs(u) < 0.18f && std::abs(v) < 0.28f)
            return Gold;
        const bool isPanel = std::abs(u) > 0.26f && std::abs(u) < 0.9f && std::abs(v) < 0.2f;
        // Cuts the panels into cells: within them the gaps begin at 0.43, 0.645 and 0.86, the
        // multiples of 0.215.
        const bool isGap = std::abs(std::fmod(std::abs(u), 0.215f)) < 0.03f;
        const bool isBar = std::abs(v) < 0.04f && std::abs(u) < 0.3f;
        return isBar || (isPanel && !isGap) ? Blue : Color{0, 0, 0, 0};
    };
}

// Objects

/// The map that the program shows, brighter: icons are small and stand on a dark ground.
Ground GroundOf(const std::string& name, const fs::path& content) {
    // The first folder that has the map wins. A body without one in either is drawn in plain grey.
    for (const char* kind : {"Planets", "Moons"}) {
        const fs::path bundle = content / "data" / kind / "Main" / (name + "01.bundle");
        if (!fs::exists(bundle))
            continue;
        const auto map =
            Engine::AssetBundle(bundle).LoadAsset<Engine::Texture2D>(bundle.stem().string());
        return [pixels = map->GetPixels(), width = map->Width(), height = map->Height()](
                   float x, float y, float z) {
            constexpr float Pi = std::numbers::pi_v<float>;
            // The middle of the globe, where x is 0 and z is 1, shows the middle of the map. East
            // and north can reach 1 exactly, hence the limits on column and row below.
            const float east = 0.5f + std::atan2(x, z) / (2 * Pi);
            const float north = 0.5f + std::asin(std::clamp(y, -1.f, 1.f)) / Pi;
            const int column = std::min(static_cast<int>(east * width), width - 1);
            const int row = std::min(static_cast<int>(north * height), height - 1);
            const Color color = pixels[row * width + column].ToColor();
            // The root lifts dark tones most: 0.25 becomes 0.5, while 0 and 1 stay.
            return Color{std::sqrt(color.r), std::sqrt(color.g), std::sqrt(color.b), 1};
        };
    }
    return [](float, float, float) { return Grey; };
}

Picture Planet(const std::string& name, const fs::path& content) {
    // Comes before the search for a map, as the Sun is drawn without one.
    if (name == "Sun")
        return Sun();
    const Ground ground = GroundOf(name, content);
    if (name == "Saturn")
        return Ringed(ground, {0.8f, 0.68f, 0.48f, 1}, 0.4f);
    if (name == "Uranus")
        return Ringed(ground, {0.55f, 0.65f, 0.7f, 1}, 1.3f);
    return Globe(ground, 0.85f);
}

using Lines = std::vector<std::pair<Vector3D, Vector3D>>;

/// The figure as seen from the Earth, filling the picture.
Picture Figure(const Lines& lines) {
    // The sum of all ends points to the middle of the figure; a star counts once for each line
    // that it ends.
    Vector3D sum;
    for (const auto& [a, b] : lines)
        sum += a + b;
    const Vector3D centre = sum.normalized();
    const Vector3D north = Sky::SkyUtils::RaDecToWorld(0, 90);
    const Vector3D up = (north - centre * Vector3D::Dot(north, centre)).normalized();
    const Vector3D right = Vector3D::Cross(up, centre);  // west, in a left-handed frame
    Vector3D low{9, 9, 0}, high{-9, -9, 0};
    Lines flat;
    for (const auto& line : lines) {
        // Projects onto the plane that touches the sky at the centre, which keeps straight lines
        // straight. That works for stars less than 90 degrees from the centre. Each call also
        // widens `low` and `high`, so the scale can be worked out only after the loop.
        const auto project = [&](const Vector3D& star) {
            const Vector3D p{Vector3D::Dot(star, right) / Vector3D::Dot(star, centre),
                             Vector3D::Dot(star, up) / Vector3D::Dot(star, centre), 0};
            low = {std::min(low.x, p.x), std::min(low.y, p.y), 0};
            high = {std::max(high.x, p.x), std::max(high.y, p.y), 0};
            return p;
        };
        flat.emplace_back(project(line.first), project(line.second));
    }
    // The longer side then runs from −0.85 to 0.85. The 1e-3 prevents a division by zero if all
    // stars fall on one point.
    const double scale = 1.7 / std::max({high.x - low.x, high.y - low.y, 1e-3});
    const Vector3D middle = (low + high) / 2;
    for (auto& [a, b] : flat) {
        a = (a - middle) * scale;
        b = (b - middle) * scale;
    }
    return [flat](float x, float y) {
        float line = 9, star = 9;
        for (const auto& [a, b] : flat) {
            line = std::min(line, ToSegment(x, y, a, b));
            star = std::min({star, static_cast<float>(std::hypot(x - a.x, y - a.y)),
                             static_cast<float>(std::hypot(x - b.x, y - b.y))});
        }
        // The comparisons count as 1 or 0, so spots and lines have hard edges, which the samples
        // in Draw smooth.
        return Over(Faded(Gold, star < 0.075f), Faded(Blue, 0.8f * (line < 0.025f)));
    };
}

std::map<std::string, Lines> ReadFigures(const fs::path& tables) {
    const TextTable stars = TextTable::Read(tables / "stars.tsv");
    std::map<int, Vector3D> places;
    for (size_t i = 0; i < stars.Size(); ++i)
        places[stars[i].Integer("hip")] = Sky::SkyUtils::RaDecToWorld(
            static_cast<float>(stars[i].Number("ra")), static_cast<float>(stars[i].Number("dec")));
    // Both stars must be in stars.tsv: `at` throws for a HIP number that isn't.
    const TextTable table = TextTable::Read(tables / "constellation-lines.tsv");
    std::map<std::string, Lines> figures;
    for (size_t i = 0; i < table.Size(); ++i)
        figures[table[i].Text("constellation")].emplace_back(places.at(table[i].Integer("hip1")),
                                                             places.at(table[i].Integer("hip2")));
    return figures;
}

}  // namespace

void DrawIcons(const fs::path& tables, const fs::path& content) {
    const auto draw = [&](const std::string& name, const Picture& picture) {
        Draw(picture, content, name);
    };
    draw("Stars/Star", Sparkle(Gold));
    draw("Other/Comet", Comet());
    draw("Other/MeteorShower", MeteorShower());
    draw("Other/Satellites", Satellite());
    draw("Other/Search", Magnifier());
    draw("Satellites/Default", Satellite());
    draw("Dwarfs/Dwarf", Disc({0.75f, 0.65f, 0.58f, 1}, 0.7f));
    // Dividing by the rim stretches the round disc to an edge that varies with the angle, between
    // 0.58 and 0.86.
    draw("Asteroids/Asteroid", [disc = Disc(Grey, 1)](float x, float y) {
        const float angle = std::atan2(y, x);
        const float rim = 0.72f + 0.09f * std::sin(2 * angle + 1) + 0.05f * std::sin(5 * angle);
        return disc(x / rim, y / rim);
    });
    for (const auto& [code, lines] : ReadFigures(tables))
        draw("Constellations/" + code, Figure(lines));
    const TextTable planets = TextTable::Read(tables / "planets.tsv");
    for (size_t i = 0; i < planets.Size(); ++i)
        draw("Planets/" + planets[i].Text("name"), Planet(planets[i].Text("name"), content));
    draw("Planets/Ninth", Disc({0.3f, 0.36f, 0.5f, 1}, 0.85f));  // Nobody has seen it.
    const TextTable deepSky = TextTable::Read(tables / "deep-sky.tsv");
    for (size_t i = 0; i < deepSky.Size(); ++i) {
        const std::string tag = deepSky[i].Text("name");
        draw("DSO/" + tag, DeepSky(deepSky[i].Integer("type"), tag));
    }
}

}  // namespace Corvane::Catalog
