/*
 * Paints long narrow lines and ridged ovals. Lines builds chains of points on the unit sphere in
 * its constructor, by a spline through typed points or by a walk of chance; its Paint marks
 * segment after segment in an array of weights and then paints each marked spot once. Corona is a
 * spot layer that reads noise along the distance from its centre. The two Make functions at the
 * end hand both to Layer::Make.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Json.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float Degree = Pi / 180;
constexpr float Stride = 0.6f * Degree;  // From one point of a line to the next

struct Line {
    std::vector<Vector3> points;
    float halfWidth;  // km
    float strength;
};

/// A smooth curve through the points that a person has typed.
std::vector<Vector3> CurveThrough(const Json& typed) {
    // Takes at least one point, as the last is read at the end; a single one leaves a line without
    // segments, which marks nothing.
    std::vector<Vector3> knots, curve;
    for (const Json& point : typed)
        knots.push_back(PlaceAt(point.at(0), point.at(1)));
    for (size_t i = 0; i + 1 < knots.size(); ++i) {
        const Vector3 &b = knots[i], &c = knots[i + 1];
        const Vector3 a = i > 0 ? knots[i - 1] : b * 2 - c;
        const Vector3 d = i + 2 < knots.size() ? knots[i + 2] : c * 2 - b;
        // A chord of 0.1 radii gives int(9.55) = 9 steps. The steps stop short of c, which is the
        // next piece's first point; the last knot is added after the loop.
        const int steps = std::max(1, int((c - b).Length() / Stride));
        for (int k = 0; k < steps; ++k) {  // Catmull and Rom's spline
            const float t = float(k) / steps;
            const Vector3 bend =
                (a * 2 - b * 5 + c * 4 - d) * t * t + (b * 3 - a - c * 3 + d) * t * t * t;
            curve.push_back((b + ((c - a) * t + bend) * 0.5f).Normalized());
        }
    }
    curve.push_back(knots.back());
    return curve;
}

/// Long lines in the ground: typed ones, and others by chance that bend a little on their way.
class Lines : public Layer {
public:
    Lines(const Json& d, uint32_t seed)
        : seed_(seed),
          rough_(Number(d, "rough", 6)),
          double_(d.value("double", false)),
          scallops_(Number(d, "scallops", 0)),
          paint_(d) {
        const float width = Number(d, "width", 10);
        for (const Json& typed : d.value("through", Json::array()))
            lines_.push_back({CurveThrough(typed), width / 2, 1});
        const float length = Number(d, "length", 20) * Degree, bend = Number(d, "bend", 0.5f);
        for (uint32_t i = 0; i < d.at("lines").get<uint32_t>(); ++i)
            lines_.push_back(ByChance(i, length, bend, width / 2));
    }

    void Paint(Globe& globe) const override {
        // Weights are gathered first and painted once. Segments overlap, and painting each by
        // itself would add the height twice there.
        std::vector<float> weights(globe.spots.size());
        for (const Line& line : lines_)
            for (size_t i = 1; i < line.points.size(); ++i)
                Mark(globe, weights, line, i);
        ForEachRow(globe.height, [&](int y) {
            for (int x = 0; x < globe.width; ++x) {
                const float weight = weights[size_t(y) * globe.width + x];
                if (weight > 0)
                    paint_.On(globe.At(x, y), weight, globe.radius);
            }
        });
    }

private:
    Line ByChance(uint32_t i, float length, float bend, float halfWidth) const {
        const auto chance = [&](uint32_t n) { return HashFraction(seed_, i, n); };
        Vector3 place = PlaceByChance(chance(1), chance(2));
        Vector3 ahead =
            Vector3::Cross(place, {chance(3) - 0.5f, chance(4) - 0.5f, chance(5) - 0.5f})
                .Normalized();
        // Turn per step, the same for the whole line: with bend 0.5 at most 0.6 degrees either
        // way.
        const float turn = bend * (chance(6) - 0.5f) * 4 * Stride;
        Line line{{}, halfWidth * (0.5f + chance(7)), 0.4f + 0.6f * chance(8)};
        const float share = chance(9);
        // Squaring makes short lines common: share 0.5 gives 0.3 + 0.425 = 0.725 of the length, or
        // 14.5 of 20 degrees.
        for (float way = length * (0.3f + 1.7f * share * share); way > 0; way -= Stride) {
            line.points.push_back(place);
            const float wobble = 0.12f * bend * Noise(place * 9, seed_ + 5);
            ahead += Vector3::Cross(place, ahead) * (turn + wobble);
            place = (place + ahead * Stride).Normalized();
            // Taking out the part along the new place keeps the direction level with the ground
            // and one unit long, as the next step needs.
            ahead = (ahead - place * Vector3::Dot(place, ahead)).Normalized();
        }
        return line;
    }

    /// How strongly a line shows at a distance from its middle, in half widths.
    float ProfileAt(float off) const {
        if (!double_)
            return std::exp(-off * off);
        // Two ridges 1.1 half widths from the middle reach about 1.17 and the trough between them
        // 0.26; Mark caps the result at 1.
        return std::exp(-std::pow((off - 1.1f) * 2, 2.f)) + 0.25f * std::exp(-off * off * 0.3f);
    }

    void Mark(const Globe& globe, std::vector<float>& weights, const Line& line, size_t i) const {
        const Vector3 a = line.points[i - 1], b = line.points[i];
        const float pixel = 2 * Pi / globe.width;
        // A line finer than a pixel becomes fainter instead.
        const float half = std::max(line.halfWidth / globe.radius, 0.6f * pixel);
        const float thin = std::min(1.f, line.halfWidth / globe.radius / (0.6f * pixel));
        const float margin = (double_ ? 3 : 2) * half + (rough_ + scallops_ * 0.25f) / globe.radius;
        const Vector3 along = b - a;
        const Vector3 aside = Vector3::Cross(a, along).Normalized();
        // Columns crowd together towards the poles: at latitude 60 the level is 0.5 and twice as
        // many are needed. The floor of 0.02 avoids a division by zero at the pole itself.
        const float level = std::max(std::hypot(a.x, a.z), 0.02f);
        const float reach = (margin + along.Length()) / level;
        const int columns = std::min(globe.width / 2, int(reach / pixel) + 2);
        const int middle = int((LongitudeOf(a) + 180) / 360 * globe.width);
        // Row 0 is the north. The clamp is for the south pole, which would come out as
        // globe.height; north and south are held within -1 and 1 so that the root stays real.
        const auto row = [&](float y) {
            return std::clamp(
                int((90 - LatitudeOf({std::sqrt(1 - y * y), y, 0})) / 180 * globe.height), 0,
                globe.height - 1);
        };
        const float north = std::min(1.f, std::max(a.y, b.y) + margin);
        const float south = std::max(-1.f, std::min(a.y, b.y) - margin);
        const float share = float(i) / line.points.size();
        const float fade =
            line.strength * thin * Smooth(0, 0.15f, share) * Smooth(0, 0.15f, 1 - share);
        for (int y = row(north); y <= row(south); ++y)
            for (int dx = -columns; dx <= columns; ++dx) {
                // Wraps across the map's left and right edges; adding the width keeps the
                // remainder from going negative.
                const int x = (middle + dx + globe.width) % globe.width;
                const Vector3& place = globe.spots[size_t(y) * globe.width + x].place;
                // Position along the segment, 0 at a and 1 at b. A tenth of overlap closes the
                // gaps at bends.
                const float t = Vector3::Dot(place - a, along) / along.SqrLength();
                if (t < -0.1f || t > 1.1f)
                    continue;
                float off = Vector3::Dot(place - a, aside);
                if (std::abs(off) > margin)
                    continue;
                off += rough_ / globe.radius * Layers(place * 40, 3, seed_ + 7);
                if (scallops_ > 0) {  // Arc after arc, with a cusp between two
                    // Counts the way in scallops from the line's start, taking the segments before
                    // as equally long as this one. With 50 km scallops the dent is 10 km deep in
                    // the middle of an arc.
                    const float way =
                        std::fmod((i + t) * along.Length() * globe.radius / scallops_, 1.f);
                    off -= scallops_ / globe.radius * 0.8f * way * (1 - way);
                }
                float& weight = weights[size_t(y) * globe.width + x];
                // The greatest weight stays, so overlaps and crossings do not add up.
                weight = std::max(weight, std::min(1.f, fade * ProfileAt(std::abs(off) / half)));
            }
    }

    uint32_t seed_;
    float rough_;
    bool double_;
    float scallops_;
    Maps::Paint paint_;
    std::vector<Line> lines_;
};

/// Ridges and grooves side by side around a centre, in the shape of an ellipse or, the more
/// "square", of a rounded rectangle.
struct Corona : SpotLayer {
    Corona(const Json& d, uint32_t seed)
        : seed(seed),
          plane(PlaceOf(d)),
          width(d.at("size").at(0)),
          tall(d.at("size").at(1)),
          turn(Number(d, "turn", 0) * Degree),
          square(Number(d, "square", 2)),
          ridges(Number(d, "ridges", 8)),
          core(Number(d, "core", 0.4f)),
          ground(Colour(d.at("ground"))),
          paint(d) {}
    void Paint(Spot& spot, float radius) const override {
        const auto at = plane.At(spot.pattern);
        if (at.distance * radius > std::max(width, tall))
            return;
        const Vector3 p = spot.pattern * (2 * radius / std::max(width, tall));
        const float c = std::cos(turn), s = std::sin(turn), bend = 0.2f * Layers(p * 1.5f, 5, seed);
        const float x = std::abs(at.east * c + at.north * s) * radius * 2 / width;
        const float y = std::abs(at.north * c - at.east * s) * radius * 2 / tall;
        // x and y are absolute because pow yields no number for a negative base and a broken
        // exponent. At x = y = 0.9 square 2 gives 1.27, outside, and square 8 gives 0.98, inside.
        const float reach = std::pow(std::pow(x, square) + std::pow(y, square), 1 / square) + bend;
        const float inside = 1 - Smooth(0.97f, 1.03f, reach);
        if (inside <= 0)
            return;
        // Along the ridges little changes, across them much; the core has lost its order.
        const Vector3 across = Vector3{0, reach * ridges, 0} + p * 1.8f;
        // Outside the core the noise is read along reach, so its waves become ridges parallel to
        // the edge; inside it falls back to plain noise.
        const Vector3 mixed =
            Vector3::Lerp(p * ridges * 0.5f, across, Smooth(core - 0.15f, core, reach));
        const float ridge = Smooth(-0.25f, 0.35f, Layers(mixed, 3, seed + 3));
        // The ground is coloured and levelled over the whole figure first; On then lays its paint
        // on the ridges alone.
        spot.colour = Vector3::Lerp(spot.colour, ground, inside * paint.strength);
        spot.height *= 1 - inside * paint.level;
        paint.On(spot, inside * ridge, radius);
    }
    uint32_t seed;
    LocalPlane plane;
    float width, tall, turn, square, ridges, core;
    Vector3 ground;
    Maps::Paint paint;
};

}  // namespace

std::unique_ptr<Layer> MakeLines(const Json& description, uint32_t seed) {
    return std::make_unique<Lines>(description, seed);
}

std::unique_ptr<Layer> MakeCorona(const Json& description, uint32_t seed) {
    return std::make_unique<Corona>(description, seed);
}

}  // namespace Corvane::Maps
