/*
 * Turns one JSON step of a body's description into a layer and lays it over the globe. Layer::Make
 * picks the kind by the keys it finds, and SpotLayer::Paint runs the kinds defined here over the
 * spots that are not hidden. Fill and Bands set the colour outright, Wind, Vortex and Calm only
 * move spot.pattern, and the others work out a weight and hand it to Paint::On, which blends
 * colour and height. A layer reads what earlier ones left in the spot, so the order of the steps
 * counts: a Wind bends only what is painted after it.
 */
#include "tools/planetmaps/Layer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float Degree = Pi / 180;

/// Noise that follows the winds: fine across the latitudes, long along them.
Vector3 Stretched(const Vector3& p, float scale, float stretch) {
    // The y axis runs through the poles, so stretch 4 makes the noise change four times as fast
    // from north to south.
    return {p.x * scale, p.y * scale * stretch, p.z * scale};
}

struct Fill : SpotLayer {
    explicit Fill(const Json& d) : colour(Colour(d.at("fill"))) {}
    void Paint(Spot& spot, float) const override { spot.colour = colour; }
    Vector3 colour;
};

/// Clouds, plains, mottles: wherever a noise lies above a threshold.
struct Mottles : SpotLayer {
    Mottles(const Json& d, uint32_t seed)
        : seed(seed),
          scale(Number(d, "noise", 1)),
          octaves(int(Number(d, "octaves", 6))),
          warp(Number(d, "warp", 0)),
          stretch(Number(d, "stretch", 1)),
          from(Number(d, "from", -0.5)),
          to(Number(d, "to", 0.5)),
          ridged(d.value("ridged", false)),
          paint(d),
          south(Number(d, "south", -91)),
          north(Number(d, "north", 91)),
          soft(Number(d, "soft", 8)) {}
    void Paint(Spot& spot, float radius) const override {
        const float latitude = LatitudeOf(spot.pattern);
        // Each limit fades over soft degrees to both sides: south 10 with soft 8 rises from 0 at
        // latitude 2 to full at 18.
        const float inside = Smooth(south - soft, south + soft, latitude) *
                             (1 - Smooth(north - soft, north + soft, latitude));
        if (inside <= 0)
            return;
        Vector3 p = Stretched(spot.pattern, scale, stretch);
        if (warp > 0)
            p += NoiseVector(p, 3, seed + 500) * warp;
        const float value = ridged ? Ridges(p, octaves, seed) : Layers(p, octaves, seed);
        paint.On(spot, inside * Smooth(from, to, value), radius);
    }
    uint32_t seed;
    float scale;
    int octaves;
    float warp, stretch, from, to;
    bool ridged;
    Maps::Paint paint;
    float south, north, soft;
};

/// An area with a ragged, soft edge: an ellipse, or a figure with straight sides.
struct Patch : SpotLayer {
    Patch(const Json& d, uint32_t seed)
        : seed(seed),
          plane(PlaceOf(d)),
          width(d.at("size").at(0)),
          tall(d.at("size").at(1)),
          turn(Number(d, "turn", 0) * Degree),
          rough(Number(d, "rough", 0.3)),
          soft(Number(d, "soft", 0.2)),
          sides(int(Number(d, "sides", 0))),
          paint(d) {}
    void Paint(Spot& spot, float radius) const override {
        const auto at = plane.At(spot.pattern);
        // Far spots leave before the noise. With the defaults the limit is (1 + 0.2 + 0.48) * 1.5
        // = 2.52 half sizes, which leaves room for the soft, ragged edge.
        if (at.distance * radius * 2 > std::max(width, tall) * (1 + soft + 1.6f * rough) * 1.5f)
            return;
        const float c = std::cos(turn), s = std::sin(turn);
        // Turned into the patch's own axes and divided by its half sizes, so that 1 is the edge. A
        // turn of 90 degrees points the width north.
        const float x = (at.east * c + at.north * s) * radius * 2 / width;
        const float y = (at.north * c - at.east * s) * radius * 2 / tall;
        float reach = std::hypot(x, y);
        if (sides > 0) {  // The distance to a side instead of that to the centre
            const float sector = 2 * Pi / sides;
            // With 4 sides the factor is 1 / cos 45° = 1.41 at the middle of a side, which puts
            // the edge at 0.71 of the half size, and 1 at the corners, which touch the ellipse. It
            // takes at least 3 sides, as the divisor is practically zero for 2.
            reach *= std::cos(std::remainder(std::atan2(y, x), sector)) / std::cos(sector / 2);
        }
        if (rough > 0)
            reach += rough * Layers(spot.pattern * (4 * radius / std::max(width, tall)), 5, seed);
        paint.On(spot, 1 - Smooth(1 - soft, 1 + soft, reach), radius);
    }
    uint32_t seed;
    LocalPlane plane;
    float width, tall, turn, rough, soft;
    int sides;
    Maps::Paint paint;
};

/// A line from point to point with a width at each: canyons, dark belts, ridges.
struct Path : SpotLayer {
    Path(const Json& d, uint32_t seed)
        : seed(seed), rough(Number(d, "rough", 0.3)), soft(Number(d, "soft", 0.3)), paint(d) {
        for (const Json& point : d.at("points"))
            points.push_back({PlaceAt(point.at(0), point.at(1)), point.at(2).get<float>() / 2});
    }
    void Paint(Spot& spot, float radius) const override {
        float best = 1e9f;
        for (size_t i = 1; i < points.size(); ++i) {
            const Vector3 a = points[i - 1].place, line = points[i].place - a;
            // The clamp rounds the ends of the line. Neighbouring points must differ, since the
            // division is by their squared distance.
            const float t =
                std::clamp(Vector3::Dot(spot.pattern - a, line) / line.SqrLength(), 0.f, 1.f);
            const float half =
                points[i - 1].halfWidth + (points[i].halfWidth - points[i - 1].halfWidth) * t;
            // Back from the chord to the ground
            const Vector3 nearest = (a + line * t).Normalized();
            best = std::min(best, (nearest - spot.pattern).Length() * radius / half);
        }
        // Also lets out a path of fewer than two points, where best is still 1e9, before points[0]
        // is read.
        if (best > 3)
            return;
        // One measure for the whole path, its width at the first point, keeps the noise from
        // jumping between pieces.
        const float wave = points[0].halfWidth / radius * 2;
        best += rough * Layers(spot.pattern * (1 / wave), 4, seed);
        paint.On(spot, 1 - Smooth(1 - soft, 1 + soft, best), radius);
    }
    struct Point {
        Vector3 place;
        float halfWidth;
    };
    uint32_t seed;
    float rough, soft;
    Maps::Paint paint;
    std::vector<Point> points;
};

/// The colours of a gas planet over the latitude.
struct Bands : SpotLayer {
    explicit Bands(const Json& d) {
        for (const Json& band : d.at("bands"))
            stops.push_back({band.at(0), Vector3{band.at(1), band.at(2), band.at(3)} / 255});
        std::sort(stops.begin(), stops.end(),
                  [](const Stop& a, const Stop& b) { return a.latitude < b.latitude; });
    }
    void Paint(Spot& spot, float) const override {
        const float latitude = LatitudeOf(spot.pattern);
        // With stops at -90, 0 and 90, latitude 30 ends at i = 2 and blends the last two. Beyond
        // the outermost stops their colours run on. At least two bands are needed, since stops[1]
        // is read in any case.
        size_t i = 1;
        while (i + 1 < stops.size() && stops[i].latitude < latitude)
            ++i;
        const float t = Smooth(stops[i - 1].latitude, stops[i].latitude, latitude);
        spot.colour = Vector3::Lerp(stops[i - 1].colour, stops[i].colour, t);
    }
    struct Stop {
        float latitude;
        Vector3 colour;
    };
    std::vector<Stop> stops;
};

/// Displaces all patterns above it.
struct Wind : SpotLayer {
    Wind(const Json& d, uint32_t seed)
        : seed(seed),
          strength(Number(d, "wind", 0.01)),
          scale(Number(d, "scale", 6)),
          stretch(Number(d, "stretch", 1)),
          octaves(int(Number(d, "octaves", 4))) {}
    void Paint(Spot& spot, float) const override {
        const Vector3 p = Stretched(spot.pattern, scale, stretch);
        // The strength is in globe radii. Normalising brings the pattern back to the unit sphere,
        // where latitudes and local planes are reckoned. Winds add up, since each starts from what
        // the last one left.
        spot.pattern = (spot.pattern + NoiseVector(p, octaves, seed) * strength).Normalized();
    }
    uint32_t seed;
    float strength, scale, stretch;
    int octaves;
};

/// Puts the patterns back where they belong.
struct Calm : SpotLayer {
    void Paint(Spot& spot, float) const override { spot.pattern = spot.place; }
};

/// A storm that rolls up all patterns above it. Its size is given in degrees.
struct Vortex : SpotLayer {
    explicit Vortex(const Json& d)
        : plane(PlaceOf(d)),
          width(d.at("size").at(0).get<float>() * Degree),
          tall(d.at("size").at(1).get<float>() * Degree),
          turns(Number(d, "turns", 0.5)) {}
    void Paint(Spot& spot, float) const override {
        const auto at = plane.At(spot.pattern);
        const float x = at.east * 2 / width, y = at.north * 2 / tall;
        const float reach = std::hypot(x, y);
        if (reach > 4)
            return;
        // With turns 0.5 the centre turns by 180 degrees, the edge by about 89 and reach 2 by 11.
        // At 4 only about 0.002 degrees are left, so the early return makes no seam.
        const float angle = turns * 2 * Pi * std::exp(-reach * reach * 0.7f);
        const float c = std::cos(angle), s = std::sin(angle);
        spot.pattern = plane.PlaceAt((x * c - y * s) * width / 2, (x * s + y * c) * tall / 2);
    }
    LocalPlane plane;
    float width, tall, turns;
};

/// Rings around a centre, the scars of a great impact or the lines of an oval.
struct Rings : SpotLayer {
    Rings(const Json& d, uint32_t seed)
        : seed(seed),
          plane(PlaceOf(d)),
          inner(Number(d, "from", 0)),
          outer(d.at("rings")),
          spacing(Number(d, "spacing", 100)),
          arms(std::round(Number(d, "arms", 0))),
          rough(Number(d, "rough", 0.3)),
          paint(d) {}
    void Paint(Spot& spot, float radius) const override {
        // The true place, so Wind and Vortex do not move the rings.
        const auto at = plane.At(spot.place);
        const float distance = at.distance * radius;
        if (distance > outer || distance < inner)
            return;
        const float shift = rough * Layers(spot.place * (radius / spacing / 3), 3, seed);
        const float turn = arms * std::atan2(at.north, at.east) / (2 * Pi);
        const float phase = distance / spacing + turn + shift;
        // With spacing 100 and neither arms nor roughness the lines peak at 0, 100 and 200 km.
        // Squaring narrows them: 0.5 becomes 0.25.
        const float line = 0.5f + 0.5f * std::cos(2 * Pi * phase);
        const float fade = 1 - Smooth(inner + (outer - inner) * 0.3f, outer, distance);
        const float gaps =
            Smooth(-0.4f, 0.3f, Layers(spot.place * (radius / spacing / 4), 3, seed + 7));
        paint.On(spot, line * line * fade * gaps, radius);
    }
    uint32_t seed;
    LocalPlane plane;
    float inner, outer, spacing;
    float arms;  // Of a spiral; rings have none
    float rough;
    Maps::Paint paint;
};

/// Long curved lines in all directions, arcs of great and small circles.
struct Cracks : SpotLayer {
    Cracks(const Json& d, uint32_t seed)
        : halfWidth(Number(d, "width", 20) / 2),
          twin(d.value("double", false)),
          seed(seed),
          paint(d) {
        for (uint32_t i = 0; i < d.at("cracks").get<uint32_t>(); ++i) {
            // A number depends on seed, line and n alone, so a higher count adds lines without
            // changing the earlier ones.
            const auto chance = [&](uint32_t n) { return HashFraction(seed, i, n); };
            const Vector3 axis = PlaceByChance(chance(1), chance(2));
            // Near the poles the axis is almost parallel to Up and the cross product would shrink
            // to nothing, so Right takes its place.
            const Vector3 side =
                Vector3::Cross(axis, std::abs(axis.y) < 0.9f ? Vector3::Up : Vector3::Right)
                    .Normalized();
            const float start = 2 * Pi * chance(3);
            const Vector3 middle =
                side * std::cos(start) + Vector3::Cross(axis, side) * std::sin(start);
            // An offset of up to 0.25 radii either way makes the great circle a small one. The end
            // is the cosine of half the arc's angle, 27 to 135 degrees; the width factor runs from
            // 0.5 to 1.5.
            lines.push_back({axis, middle, 0.5f * (chance(4) - 0.5f),
                             std::cos(Pi * (0.15f + 0.6f * chance(5))), 0.5f + chance(6)});
        }
    }
    void Paint(Spot& spot, float radius) const override {
        const Vector3 bent = spot.place + NoiseVector(spot.place * 5, 3, seed) * 0.02f;
        float weight = 0;
        for (const Line& line : lines) {
            const float along = Vector3::Dot(spot.place, line.middle);
            if (along < line.end)
                continue;
            const float off = std::abs(Vector3::Dot(bent, line.axis) - line.offset) * radius /
                              (halfWidth * line.width);
            if (off > 4)
                continue;
            // A twin line peaks 1.4 half widths to each side, at about 1.16, with 0.36 in the
            // middle; hence the cap at 1 below.
            const float shape = twin ? std::exp(-std::pow((off - 1.4f) * 1.6f, 2.f)) +
                                           0.35f * std::exp(-off * off * 0.4f)
                                     : std::exp(-off * off);
            weight = std::max(weight, shape * Smooth(line.end, line.end + 0.15f, along));
        }
        paint.On(spot, std::min(weight, 1.f), radius);
    }
    struct Line {
        Vector3 axis, middle;
        float offset, end, width;
    };
    float halfWidth;
    bool twin;
    uint32_t seed;
    Maps::Paint paint;
    std::vector<Line> lines;
};

/// A share of irregular cells, or the borders between them.
struct Cells : SpotLayer {
    Cells(const Json& d, uint32_t seed)
        : seed(seed),
          scale(d.at("cells")),
          share(Number(d, "share", 0.5)),
          border(Number(d, "border", 0)),
          warp(Number(d, "warp", 0.3)),
          soft(Number(d, "soft", 0.03)),
          paint(d) {}
    void Paint(Spot& spot, float radius) const override {
        // The cell is looked up at a displaced point, which bends the borders. Border and soft are
        // in these scaled units, not km.
        const Vector3 p =
            spot.place * scale + NoiseVector(spot.place * scale * 2, 4, seed + 9) * warp;
        const Cell cell = CellAt(p, seed);
        // A border above 0 paints only the borders and ignores share. Otherwise the hash of its id
        // decides for a whole cell, so share 0.3 fills about three in ten, with a seam left
        // between painted neighbours since the weight is 0 at the edge.
        if (border > 0)
            paint.On(spot, 1 - Smooth(border - soft, border + soft, cell.edge), radius);
        else if (HashFraction(cell.id, 7) < share)
            paint.On(spot, Smooth(0, 2 * soft, cell.edge), radius);
    }
    uint32_t seed;
    float scale, share, border, warp, soft;
    Maps::Paint paint;
};

// Brings constructors with different parameters to the one signature that the table in Layer::Make
// needs.
template <class Kind>
std::unique_ptr<Layer> New(const Json& description, uint32_t seed) {
    if constexpr (std::is_constructible_v<Kind, const Json&, uint32_t>)
        return std::make_unique<Kind>(description, seed);
    else if constexpr (std::is_constructible_v<Kind, const Json&>)
        return std::make_unique<Kind>(description);
    else
        return std::make_unique<Kind>();
}

}  // namespace

// Hidden spots lie outside the mask of an Inside layer, where the paint would be thrown away.
void SpotLayer::Paint(Globe& globe) const {
    ForEachRow(globe.height, [&](int y) {
        for (int x = 0; x < globe.width; ++x)
            if (!globe.At(x, y).hidden)
                Paint(globe.At(x, y), globe.radius);
    });
}

// Members are initialised in the order of their declaration, so coloured must stay ahead of colour
// in the struct.
Paint::Paint(const Json& d)
    : coloured(d.contains("colour")),
      colour(coloured ? Colour(d.at("colour")) : Vector3{}),
      strength(Number(d, "strength", 1)),
      height(Number(d, "height", 0)),
      level(Number(d, "level", 0)),
      lighten(Number(d, "lighten", 0)),
      grain(Number(d, "grain", 0)),
      grainScale(Number(d, "grainScale", 25)),
      broken(Number(d, "broken", 0)),
      brokenScale(Number(d, "brokenScale", 20)),
      whole(Number(d, "whole", 0)),
      blown(Number(d, "blown", 0)),
      wind(Number(d, "wind", 0) * Degree) {}

/// Noise whose small waves are nearly as strong as its large ones: the look of windblown sand.
/// The mean along the wind draws them out into streaks, each at most thrice as long as it is wide.
float Paint::CrumbsAt(const Vector3& place, float radius) const {
    constexpr int Octaves = 7, Steps = 4;
    constexpr float LongestStep = 0.6f;  // Farther apart, the streak would fall into pearls.
    const Vector3 east = Vector3{-place.z, 0, place.x}.Normalized();
    const Vector3 way = east * std::cos(wind) + Vector3::Cross(east, place) * std::sin(wind);
    float sum = 0, strength = 1, scale = brokenScale;
    // The odd factor 2.03 and the offsets keep the octaves' lattices apart. The seeds are fixed,
    // so paints with equal settings tear at the same places.
    for (uint32_t i = 0; i < Octaves; ++i, strength *= 0.72f, scale *= 2.03f) {
        const Vector3 p = place * scale + Vector3{17.1f, 5.3f, 11.7f} * float(i);
        if (blown <= 0) {
            sum += strength * Noise(p, 900 + i);
            continue;
        }
        // In units of the noise: 30 km on a radius of 3000 gives 0.01 * 20 / 4 = 0.05 at scale 20,
        // but 3.5 at the last octave's scale of 1400, where the limit takes over.
        const Vector3 step = way * std::min(blown / radius * scale / Steps, LongestStep);
        for (int n = 0; n < Steps; ++n)
            sum += 1.4f * strength / Steps * Noise(p + step * float(n), 900 + i);
    }
    return sum;
}

void Paint::On(Spot& spot, float weight, float radius) const {
    if (grain > 0 && weight > 0)
        weight *= 1 - grain * Smooth(-0.5f, 0.5f, Layers(spot.pattern * grainScale, 5, 77));
    if (broken > 0 && weight > 0) {
        const float torn = broken * (1 - whole * weight);
        // The upper bound drops from 1.3 to 1 as whole rises, so a spared middle reaches full
        // strength. The second factor is 0 where the weight is, which keeps crumbs from showing up
        // beyond the layer's edge.
        weight =
            Smooth(-0.15f, 1.3f - 0.3f * whole, weight + torn * CrumbsAt(spot.pattern, radius)) *
            Smooth(0, 0.25f, weight);
    }
    if (coloured)
        spot.colour = Vector3::Lerp(spot.colour, colour, weight * strength);
    spot.colour *= 1 + weight * lighten;
    // Levelling comes first, or the paint would flatten its own height. Heights are in globe
    // radii: 3 km on a radius of 3000 add 0.001.
    spot.height *= 1 - weight * level;
    spot.height += weight * height / radius;
}

float Number(const Json& d, const char* name, float absent) {
    const auto found = d.find(name);
    return found == d.end() ? absent : found->get<float>();
}

Vector3 Colour(const Json& value) {
    return Vector3{value.at(0), value.at(1), value.at(2)} / 255;
}

Vector3 PlaceOf(const Json& d) {
    return PlaceAt(d.at("at").at(0), d.at("at").at(1));
}

std::unique_ptr<Layer> Layer::Make(const Json& d, uint32_t seed) {
    // The first of these names that a description has tells its kind. "wind" comes late, since
    // others take it as a direction.
    static constexpr std::pair<const char*, std::unique_ptr<Layer> (*)(const Json&, uint32_t)>
        Kinds[] = {
            {"inside", MakeInside},
            {"area", MakeArea},
            {"spots", MakeSpots},
            {"ovals", MakeOvals},
            {"volcanoes", MakeVolcanoes},
            {"lines", MakeLines},
            {"corona", MakeCorona},
            {"jets", MakeJets},
            {"grooves", MakeGrooves},
            {"relief", [](const Json& d, uint32_t) { return MakeRelief(d); }},
            {"craters", MakeCraters},
            {"crater", MakeCrater},
            {"fill", New<Fill>},
            {"noise", New<Mottles>},
            {"patch", New<Patch>},
            {"path", New<Path>},
            {"bands", New<Bands>},
            {"wind", New<Wind>},
            {"calm", New<Calm>},
            {"vortex", New<Vortex>},
            {"rings", New<Rings>},
            {"cracks", New<Cracks>},
            {"cells", New<Cells>},
        };
    // Whole keys are compared, so "crater" does not catch "craters". A description with both
    // "patch" and "wind" becomes a Patch, whose paint reads the wind as a direction.
    for (const auto& [name, make] : Kinds)
        if (d.contains(name))
            return make(d, seed);
    throw Engine::FormatError(fmt::format("unknown kind of layer: {}", d.dump()));
}

}  // namespace Corvane::Maps
