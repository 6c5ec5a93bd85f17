// Eclipses of the Moon and the Sun, from the shadows' cones.

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "tools/calendar/Ephemeris.h"
#include "tools/calendar/Search.h"
#include "tools/calendar/SkyEvents.h"

namespace Corvane::Calendar {

using std::numbers::pi;

namespace {

constexpr double EarthRadius = 6378.137;  // km
/// 959.63″ at the Earth's mean distance, as published tables have it: 10 km more turn an eclipse
/// that is total for a moment into one that never is.
constexpr double SunRadius = 695989;
constexpr double Flattening = 1 / 298.257;
constexpr double MoonRadius = 0.2725076 * EarthRadius;
/// The valleys at the Moon's edge let the Sun through: for the inner shadow it is smaller.
constexpr double MoonRadiusInUmbra = 0.272281 * EarthRadius;
constexpr double Minute = 1.0 / 1440;
constexpr const char *Earth = "2-3", *Moon = "2-31", *Sun = "2-0";

/// A ring that lasts for a moment lasts longer than "0 minutes".
double MinutesOf(double days) {
    return std::max(0.1, std::round(days / Minute * 10) / 10);
}

/// Of a diameter, in whole hundredths: "100 per cent" would be a total eclipse.
double PartOf(double covered) {
    return std::clamp(std::round(100 * covered), 1.0, 99.0);
}

Event Make(EventType kind, double from, double middle, double to, const std::string& name) {
    Event event;
    event.kind = kind;
    event.start = ToUtc(from);
    event.end = ToUtc(to);
    event.middle = ToUtc(middle);
    event.name = "EVENT_" + name;
    event.text = event.name + "_TEXT";
    return event;
}

// The Moon in the shadow of the Earth. All angles are seen from the Earth's centre.

/// Angles at a date.
struct MoonInShadow {
    double fromAxis;               // the Moon's centre from that of the shadow
    double umbra, penumbra, moon;  // radii
};

MoonInShadow MoonInShadowAt(const Ephemeris& sky, double tt) {
    const Vector3D sun = sky.Apparent(Body::Sun, tt), moon = sky.Apparent(Body::Moon, tt);
    const double sunRadius = std::asin(SunRadius / sun.magnitude());
    // The air makes the shadow larger by a hundredth of the parallax (Danjon).
    const double earth =
        1.01 * std::asin(EarthRadius / moon.magnitude()) + std::asin(EarthRadius / sun.magnitude());
    return {Vector3D::Angle(-sun, moon), earth - sunRadius, earth + sunRadius,
            std::asin(MoonRadius / moon.magnitude())};
}

std::optional<Event> LunarEclipseAt(const Ephemeris& sky, double fullMoon) {
    constexpr double Longest = 0.25;  // days from the middle to the last touch
    const auto at = [&](double tt) { return MoonInShadowAt(sky, tt); };
    if (const MoonInShadow s = at(fullMoon); s.fromAxis > s.penumbra + s.moon + 0.01)
        return std::nullopt;
    const double middle =
        Lowest([&](double tt) { return at(tt).fromAxis; }, fullMoon - 0.2, fullMoon + 0.2);
    const MoonInShadow s = at(middle);
    const auto touches = [&](const Quantity& outside) {
        return std::pair(Root(outside, middle - Longest, middle),
                         Root(outside, middle, middle + Longest));
    };
    Event event;
    if (s.fromAxis < s.umbra + s.moon) {
        const auto [from, to] = touches([&](double tt) {
            const MoonInShadow s = at(tt);
            return s.fromAxis - s.umbra - s.moon;
        });
        if (s.fromAxis < s.umbra - s.moon) {
            const auto [begin, end] = touches([&](double tt) {
                const MoonInShadow s = at(tt);
                return s.fromAxis - s.umbra + s.moon;
            });
            event = Make(EventType::LunarEclipse, from, middle, to, "TotalLunarEclipse");
            event.values = {std::round((end - begin) / Minute)};
        } else {
            event = Make(EventType::LunarEclipse, from, middle, to, "PartialLunarEclipse");
            const double covered = (s.umbra + s.moon - s.fromAxis) / (2 * s.moon);
            event.values = {PartOf(covered)};
        }
    } else if (s.fromAxis < s.penumbra + s.moon) {
        const auto [from, to] = touches([&](double tt) {
            const MoonInShadow s = at(tt);
            return s.fromAxis - s.penumbra - s.moon;
        });
        event = Make(EventType::LunarEclipse, from, middle, to, "PenumbralLunarEclipse");
    } else {
        return std::nullopt;
    }
    event.selected = Moon;
    event.objects = {Moon, Earth, Sun};
    return event;
}

// The shadow of the Moon on the Earth. Vectors are km from the Earth's centre, z towards the north
// pole.

struct MoonShadow {
    Vector3D moon, axis;       // where the shadow begins, and where it points to
    double slopeIn, slopeOut;  // by how much the inner one narrows and the outer one widens

    /// Along the axis, from the Moon.
    double Along(const Vector3D& place) const { return Vector3D::Dot(place - moon, axis); }
    double Beside(const Vector3D& place) const {
        return Vector3D::Cross(place - moon, axis).magnitude();
    }
    /// Radius of the inner shadow; behind its tip, where the Sun shows a ring, it is below 0.
    double Umbra(const Vector3D& place) const {
        return MoonRadiusInUmbra * std::hypot(1, slopeIn) - slopeIn * Along(place);
    }
    double Penumbra(const Vector3D& place) const {
        return MoonRadius * std::hypot(1, slopeOut) + slopeOut * Along(place);
    }
    /// The axis' nearest point to the Earth's centre.
    Vector3D Foot() const { return moon - axis * Vector3D::Dot(moon, axis); }
    /// The Earth's radius towards it, as the shadow sees it.
    double Limb() const {
        const Vector3D u = Foot().normalized();
        return EarthRadius * std::hypot(u.x, u.y, u.z * (1 - Flattening));
    }
    /// How far the shadows stay away from the Earth; below 0 they touch it.
    double UmbraMisses() const {
        return Foot().magnitude() - std::abs(Umbra({})) - Limb() * std::hypot(1, slopeIn);
    }
    double PenumbraMisses() const {
        return Foot().magnitude() - Penumbra({}) - Limb() * std::hypot(1, slopeOut);
    }
    /// Where the axis meets the ground or, when it misses, where it comes nearest.
    Vector3D Ground() const;
};

Vector3D MoonShadow::Ground() const {
    // In a space that is stretched along the pole the Earth is a sphere.
    const auto stretched = [](const Vector3D& v, double by) {
        return Vector3D(v.x, v.y, v.z * by);
    };
    const Vector3D from = stretched(moon, 1 / (1 - Flattening));
    const Vector3D way = stretched(axis, 1 / (1 - Flattening)).normalized();
    const Vector3D foot = from - way * Vector3D::Dot(from, way);
    const double depth = EarthRadius * EarthRadius - foot.sqrMagnitude();
    const Vector3D ground =
        depth > 0 ? foot - way * std::sqrt(depth) : foot.normalized() * EarthRadius;
    return stretched(ground, 1 - Flattening);
}

MoonShadow MoonShadowAt(const Ephemeris& sky, double tt) {
    const double c = std::cos(Obliquity(tt)), s = std::sin(Obliquity(tt));
    const auto equatorial = [&](const Vector3D& v) {
        return Vector3D(v.x, c * v.y - s * v.z, s * v.y + c * v.z);
    };
    const Vector3D sun = equatorial(sky.Apparent(Body::Sun, tt));
    const Vector3D moon = equatorial(sky.Apparent(Body::Moon, tt));
    const double distance = Vector3D::Distance(sun, moon);
    return {moon, (moon - sun).normalized(),
            std::tan(std::asin((SunRadius - MoonRadiusInUmbra) / distance)),
            std::tan(std::asin((SunRadius + MoonRadius) / distance))};
}

constexpr double Turns = 1.00273790935;  // of the Earth in a day

/// For how long the inner shadow lies over the place that it is over at this date; days.
double TimeInUmbra(const Ephemeris& sky, double tt, const Vector3D& ground) {
    const auto outside = [&](double jd) {
        const double angle = 2 * pi * Turns * (jd - tt), c = std::cos(angle), s = std::sin(angle);
        const Vector3D place(c * ground.x - s * ground.y, s * ground.x + c * ground.y, ground.z);
        const MoonShadow shadow = MoonShadowAt(sky, jd);
        return shadow.Beside(place) - std::abs(shadow.Umbra(place));
    };
    constexpr double Longest = 10 * Minute;
    if (outside(tt) >= 0)
        return 0;
    return Root(outside, tt, tt + Longest) - Root(outside, tt - Longest, tt);
}

/// Latitude and east longitude in whole degrees.
std::pair<double, double> PlaceOf(const Vector3D& ground, double tt) {
    const double days = ToUtc(tt) - 2451545;
    const double greenwich = (280.46061837 + 360.98564736629 * days) * pi / 180;
    const double latitude =
        std::atan2(ground.z / std::pow(1 - Flattening, 2), std::hypot(ground.x, ground.y));
    const auto degrees = [](double angle) { return std::round(angle * 180 / pi) + 0.0; };
    return {degrees(latitude), degrees(Wrapped(Longitude(ground) - greenwich))};
}

std::optional<Event> SolarEclipseAt(const Ephemeris& sky, double newMoon) {
    constexpr double Longest = 0.2;  // days from the middle to the last touch
    const auto at = [&](double tt) { return MoonShadowAt(sky, tt); };
    if (at(newMoon).Foot().magnitude() > 2 * EarthRadius)
        return std::nullopt;
    const double middle = Lowest([&](double tt) { return at(tt).Foot().magnitude(); },
                                 newMoon - 0.15, newMoon + 0.15);
    const MoonShadow shadow = at(middle);
    if (shadow.PenumbraMisses() >= 0)
        return std::nullopt;
    const auto touches = [&](const Quantity& misses) {
        return std::pair(Root(misses, middle - Longest, middle),
                         Root(misses, middle, middle + Longest));
    };
    Event event;
    if (shadow.UmbraMisses() < 0) {
        const auto [from, to] = touches([&](double tt) { return at(tt).UmbraMisses(); });
        const Vector3D ground = shadow.Ground();
        const auto [latitude, longitude] = PlaceOf(ground, middle);
        const bool isTotal = shadow.Umbra(ground) > 0;
        // At both ends of its path the shadow meets the ground farther from the Moon.
        const bool isRingAtAnEnd = at(from).Umbra({}) < 0 || at(to).Umbra({}) < 0;
        if (isTotal && isRingAtAnEnd) {
            event = Make(EventType::SolarEclipse, from, middle, to, "HybridSolarEclipse");
            event.values = {latitude, longitude};
        } else {
            event = Make(EventType::SolarEclipse, from, middle, to,
                         isTotal ? "TotalSolarEclipse" : "AnnularSolarEclipse");
            event.values = {MinutesOf(TimeInUmbra(sky, middle, ground)), latitude, longitude};
        }
    } else {
        const auto [from, to] = touches([&](double tt) { return at(tt).PenumbraMisses(); });
        event = Make(EventType::SolarEclipse, from, middle, to, "PartialSolarEclipse");
        const Vector3D ground = shadow.Ground();
        const double outer = shadow.Penumbra(ground), inner = shadow.Umbra(ground);
        const double covered = (outer - shadow.Beside(ground)) / (outer + inner);
        event.values = {PartOf(covered)};
    }
    event.selected = Earth;
    event.objects = {Earth, Moon, Sun};
    return event;
}

/// At each new (quarter 0) or full Moon (2) of both centuries.
template <class AtMoon>
Events AtEach(int quarter, const AtMoon& eclipseAt) {
    const Ephemeris sky;
    Events events;
    const double first = MeanNewMoon(0);
    const double month = MeanNewMoon(1) - first;
    for (int number = static_cast<int>((TwoCenturies.from - first) / month) - 2;
         MeanNewMoon(number) < TwoCenturies.to; ++number) {
        const double moment = PhaseNear(MeanNewMoon(number) + quarter * month / 4, quarter);
        if (moment < TwoCenturies.from || moment >= TwoCenturies.to)
            continue;
        if (const std::optional<Event> event = eclipseAt(sky, moment))
            events.push_back(*event);
    }
    return events;
}

}  // namespace

Events LunarEclipses() {
    return AtEach(2, LunarEclipseAt);
}

Events SolarEclipses() {
    return AtEach(0, SolarEclipseAt);
}

}  // namespace Corvane::Calendar
