/*
 * Moves pattern lookups along the winds of a gas planet and scatters small oval storms. Jets first
 * turns eddies and large storms into a stream function on a coarse grid, takes its slopes as wind,
 * adds the jets, and then traces each spot's pattern backwards through that fixed field. Ovals
 * draws its storms at the pattern positions it finds, so displacement written before it runs bends
 * them too.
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
constexpr float SecondsPerDay = 86400;

/// Winds at one latitude, in m/s.
struct Jet {
    // Latitude is in degrees. The order matches the three entries of each jet in the description.
    float latitude, east, eddies;
};

/// A great oval that turns where it stands. Sizes are degrees.
struct Storm {
    explicit Storm(const Json& d)
        : plane(PlaceAt(d.at(0), d.at(1))),
          latitude(d.at(0)),
          width(d.at(2).get<float>() * Degree),
          tall(d.at(3).get<float>() * Degree),
          speed(d.at(4)) {}
    LocalPlane plane;
    // Both sizes are radians once constructed, and they span the whole oval, hence the doubling
    // wherever a reach is computed.
    float latitude, width, tall;
    float speed;  // m/s at its edge; positive: against the clock
};

/// Carries all patterns above it along with the winds of a gas planet: belts fray where jets shear
/// past each other, storms roll their surroundings up.
class Jets : public Layer {
public:
    Jets(const Json& d, uint32_t seed)
        : seed_(seed),
          seconds_(Number(d, "days", 5) * SecondsPerDay),
          size_(Number(d, "eddies", 4000)),
          octaves_(int(Number(d, "octaves", 5))),
          stretch_(Number(d, "stretch", 1.5f)) {
        for (const Json& jet : d.at("jets"))
            jets_.push_back({jet.at(0), jet.at(1), jet.at(2)});
        // JetAt searches for neighbours and relies on ascending latitude.
        std::sort(jets_.begin(), jets_.end(),
                  [](const Jet& a, const Jet& b) { return a.latitude < b.latitude; });
        for (const Json& storm : d.value("storms", Json::array()))
            storms_.emplace_back(storm);
    }

    void Paint(Globe& globe) const override {
        // The field depends on the globe's size and radius, not on its spots, so changing patterns
        // below can't disturb it.
        const Field field = WindsOf(globe);
        ForEachRow(globe.height, [&](int y) {
            for (int x = 0; x < globe.width; ++x)
                Carry(globe.At(x, y).pattern, field);
        });
    }

private:
    // A step's length is divided by this, so raising it follows curved winds more closely without
    // lengthening the journey.
    static constexpr int Steps = 48;

    /// What the air covers in one step at each place of a coarse map, in radii.
    struct Field {
        int width, height;
        std::vector<Vector3> steps;

        Vector3 At(const Vector3& place) const {
            // Adding a whole width keeps x positive before truncation. With width 4, longitudes
            // −180 and 180 give 3.5 and 7.5, and both blend columns 3 and 0 equally.
            const float x = (LongitudeOf(place) + 180) / 360 * width - 0.5f + width;
            // Stopping short of the last row leaves row iy + 1 valid: with 100 rows, y ends at
            // 98.999.
            const float y =
                std::clamp((90 - LatitudeOf(place)) / 180 * height - 0.5f, 0.f, height - 1.001f);
            const int ix = int(x), iy = int(y);
            const auto row = [&](int dy) {
                const Vector3* line = &steps[size_t(iy + dy) * width];
                return Vector3::Lerp(line[ix % width], line[(ix + 1) % width], x - ix);
            };
            return Vector3::Lerp(row(0), row(1), y - iy);
        }
    };

    /// Back to where the air came from.
    static void Carry(Vector3& place, const Field& field) {
        for (int i = 0; i < Steps; ++i) {
            // Half a step back finds the wind in mid-step, which then drives the full step. Using
            // the wind at the start alone would drift outwards on tight turns. Normalising returns
            // the point to the sphere.
            const Vector3 middle = (place - field.At(place) * 0.5f).Normalized();
            place = (place - field.At(middle)).Normalized();
        }
    }

    Jet JetAt(float latitude) const {
        // Needs at least two jets. For jets at −30, 0 and 30, latitude 10 picks the pair 0 and 30;
        // latitudes beyond the ends keep the outermost pair.
        size_t i = 1;
        while (i + 1 < jets_.size() && jets_[i].latitude < latitude)
            ++i;
        const Jet &a = jets_[i - 1], &b = jets_[i];
        const float t = Smooth(a.latitude, b.latitude, latitude);
        return {latitude, a.east + (b.east - a.east) * t, a.eddies + (b.eddies - a.eddies) * t};
    }

    /// Eddies and storms follow the lines of equal height of this, so the air never piles up.
    float StreamAt(const Vector3& place, float latitude, float radius) const {
        const float wave = size_ / radius;
        const Vector3 p{place.x / wave, place.y * stretch_ / wave, place.z / wave};
        // A stream value is speed times length, so scaling by the wave makes its slope follow the
        // eddies' speed. Each octave doubles the frequency at 0.4 of the strength, which leaves
        // 0.8 of the previous speed.
        float stream = 0, strength = 0.5f * wave * JetAt(latitude).eddies;
        for (int i = 0; i < octaves_; ++i, strength *= 0.4f)
            stream += strength *
                      Noise(p * float(1 << i) + Vector3{3.1f, 7.7f, 1.3f} * float(i), seed_ + i);
        for (const Storm& storm : storms_) {
            const auto at = storm.plane.At(place);
            // 1 at the oval's edge, whatever its proportions.
            const float reach = std::hypot(at.east * 2 / storm.width, at.north * 2 / storm.tall);
            // Beyond this the exponential is under 0.0004. The factor 1.65 is about √e, which
            // cancels exp(−1/2) at reach 1, so the wind at the north and south edges equals the
            // storm's speed.
            if (reach < 4)
                stream -= 1.65f * storm.speed * storm.tall / 2 * std::exp(-reach * reach / 2);
        }
        return stream;
    }

    Field WindsOf(const Globe& globe) const {
        Field field{globe.width / 2, globe.height / 2, {}};
        std::vector<float> stream(size_t(field.width) * field.height);
        const auto latitudeOf = [&](int y) { return 90 - 180 * (y + 0.5f) / field.height; };
        const auto placeOf = [&](int x, int y) {
            return PlaceAt(latitudeOf(y), 360 * (x + 0.5f) / field.width - 180);
        };
        ForEachRow(field.height, [&](int y) {
            for (int x = 0; x < field.width; ++x)
                stream[size_t(y) * field.width + x] =
                    StreamAt(placeOf(x, y), latitudeOf(y), globe.radius);
        });
        // The stream has to be complete before this point, since each row below also reads its
        // neighbours.
        field.steps.resize(stream.size());
        const float cell = Pi / field.height;
        // Turns m/s into radii per step: 5 days make 9000 s a step, so 100 m/s on a radius of
        // 60000 km moves 0.015.
        const float step = seconds_ / Steps / (globe.radius * 1000);
        ForEachRow(field.height, [&](int y) {
            const int above = std::max(y - 1, 0), below = std::min(y + 1, field.height - 1);
            // Columns converge at the poles; the floor stops the division by level from blowing
            // the wind up there.
            const float level = std::max(std::cos(latitudeOf(y) * Degree), 0.02f);
            // Fades the jet once the cosine of latitude falls below 0.25, beyond about 75°.
            const float jet = JetAt(latitudeOf(y)).east * std::min(1.f, level * 4);
            for (int x = 0; x < field.width; ++x) {
                // Columns wrap round the globe, so column −1 is the last one. Rows don't, so the
                // caller clamps them.
                const auto at = [&](int row, int column) {
                    return stream[size_t(row) * field.width + (column + field.width) % field.width];
                };
                // Rows run southwards, so this is minus the northward slope. With the eastward
                // slope as north wind, the flow circles the stream's peaks and hollows. The
                // outermost rows span one cell instead of two, which the divisor follows.
                const float east = (at(below, x) - at(above, x)) / ((below - above) * cell);
                const float north = (at(y, x + 1) - at(y, x - 1)) / (2 * cell * level);
                const Vector3 place = placeOf(x, y);
                // Tangents in space, not angles, are stored so that At can blend them across the
                // seam.
                const Vector3 eastward = Vector3{-place.z, 0, place.x}.Normalized();
                const Vector3 northward = (Vector3::Up - place * place.y).Normalized();
                field.steps[size_t(y) * field.width + x] =
                    (eastward * (east + jet * Room(place)) + northward * north) * step;
            }
        });
        return field;
    }

    /// Jets run round a storm, not through it.
    float Room(const Vector3& place) const {
        float room = 1;
        for (const Storm& storm : storms_) {
            const auto at = storm.plane.At(place);
            const float reach = std::hypot(at.east * 2 / storm.width, at.north * 2 / storm.tall);
            // Reach is measured as in StreamAt, so the jet recovers across the storm's edge,
            // between 0.4 and 1.6.
            room *= Smooth(0.4f, 1.6f, reach);
        }
        return room;
    }

    uint32_t seed_;
    float seconds_, size_;
    int octaves_;
    float stretch_;
    std::vector<Jet> jets_;
    std::vector<Storm> storms_;
};

/// Small round storms by chance, wider than high, each with a collar of the air around it.
struct Ovals : Layer {
    Ovals(const Json& d, uint32_t seed)
        : paint(d), collar(d.contains("collar") ? Colour(d.at("collar")) : paint.colour) {
        const float smallest = d.at("smallest"), largest = d.at("largest");
        const float south = Number(d, "south", -90), north = Number(d, "north", 90);
        // Chance is spread over the sine, which gives equal areas equal odds: from 0 to 90, a
        // chance of 0.5 lands at latitude 30, not 45.
        const float low = std::sin(south * Degree), high = std::sin(north * Degree);
        for (uint32_t i = 0; i < d.at("ovals").get<uint32_t>(); ++i) {
            // Values hang on the seed and the oval's index, so raising the count adds ovals
            // without moving earlier ones.
            const auto chance = [&](uint32_t n) { return HashFraction(seed, i, n); };
            const float latitude = std::asin(low + (high - low) * chance(1)) / Degree;
            // Favours small sizes: chance 0 gives the smallest, 1 the largest, and 0.5 between
            // 1000 and 4000 only about 1372.
            const float size =
                smallest / std::sqrt(1 - chance(2) * (1 - std::pow(smallest / largest, 2.f)));
            ovals.push_back(
                {PlaceAt(latitude, 360 * chance(3)), size / 2, 0.4f + 0.6f * chance(4)});
        }
    }
    void Paint(Globe& globe) const override {
        std::vector<LocalPlane> planes;
        for (const Oval& oval : ovals)
            planes.emplace_back(oval.place);
        ForEachRow(globe.height, [&](int y) {
            const float latitude = LatitudeOf(globe.At(0, y).place);
            for (size_t i = 0; i < ovals.size(); ++i) {
                const float size = ovals[i].radius / globe.radius;
                // Skips whole rows early, as every spot in a row shares one latitude.
                if (std::abs(LatitudeOf(ovals[i].place) - latitude) * Degree > 2.5f * size)
                    continue;
                for (int x = 0; x < globe.width; ++x)
                    Blend(globe.At(x, y), ovals[i], planes[i], globe.radius);
            }
        });
    }
    struct Oval {
        Vector3 place;
        float radius, strength;
    };
    void Blend(Spot& spot, const Oval& oval, const LocalPlane& plane, float radius) const {
        // A cheap distance check before the trigonometry. At 2.5 radii the collar has faded to
        // almost nothing.
        if ((spot.pattern - oval.place).SqrLength() > std::pow(2.5f * oval.radius / radius, 2.f))
            return;
        const auto at = plane.At(spot.pattern);
        // The factor 1.4 makes the oval that much wider than high.
        const float reach = std::hypot(at.east, at.north * 1.4f) * radius / oval.radius;
        // Peaks just outside the body, at reach 1.25, and falls to about 0.47 at reach 1. The body
        // is painted afterwards and covers the overlap.
        const float ring = std::exp(-std::pow((reach - 1.25f) * 3.5f, 2.f));
        spot.colour =
            Vector3::Lerp(spot.colour, collar, ring * 0.6f * paint.strength * oval.strength);
        paint.On(spot, (1 - Smooth(0.6f, 1.1f, reach)) * oval.strength, radius);
    }
    // Must stay declared before collar, which falls back on this paint's colour during
    // construction.
    Maps::Paint paint;
    Vector3 collar;
    std::vector<Oval> ovals;
};

}  // namespace

std::unique_ptr<Layer> MakeJets(const Json& description, uint32_t seed) {
    return std::make_unique<Jets>(description, seed);
}

std::unique_ptr<Layer> MakeOvals(const Json& description, uint32_t seed) {
    return std::make_unique<Ovals>(description, seed);
}

}  // namespace Corvane::Maps
