/*
 * Gives the Sun, planets and moons what sets them apart from other solar bodies: scales from their
 * database row, brightness formulas for single bodies, and special texts. The methods pick out the
 * bodies that need an answer of their own and mostly leave the others to `SolarObject`. Bodies are
 * told apart by name, tag or id, so renaming or renumbering one in the data changes which branch
 * it takes. Brightness reads `realPosition`, which must already be up to date for the given `JD`.
 */
#include "sky/model/PlanetSolarObject.h"

#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "engine/render/Texture2D.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/BodyId.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/INavigator.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/Rows.h"

namespace Corvane::Sky {

using Astronomy::AstroConstants::AU;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;
using MathLib::MathEx::Rad2Deg;

namespace {

// Must be in the unit of the positions, since `AngularSize` sets it against a distance taken from
// them.
constexpr double RingsRadius = 22.03578716057134;

/// Sine of the angle at which Saturn's rings are seen. After J. Meeus, Astronomical Algorithms.
double RingTilt(const Vector3D& fromObserver, double JD) {
    // Julian centuries since J2000. The tilt and the node of the ring plane drift slowly with it.
    const double T = (JD - 2451545) / 36525;
    const double inclination = (28.075216 - 0.012998 * T + 0.000004 * T * T) * Deg2Rad;
    const double node = (169.50847 + 1.394681 * T + 0.000412 * T * T) * Deg2Rad;
    const Vector3D& v = fromObserver;
    const double longitude = std::atan2(v.z, v.x);
    // The minus sign turns `y`, which points south here, into a northern latitude.
    const double latitude = std::atan2(-v.y, std::hypot(v.x, v.z));
    // At latitude 0 and at the node's longitude this is 0, and the rings are seen edge-on. A
    // quarter turn further it is the sine of the inclination, about 0.47.
    return std::sin(inclination) * std::cos(latitude) * std::sin(longitude - node) -
           std::cos(inclination) * std::sin(latitude);
}

/// Distances in AU, phase angle in radians.
double MoonMagnitude(double radius, double toObserver, double toSun, double phase) {
    constexpr double Pi = std::numbers::pi;
    const double cosine = std::cos(phase);
    // The lit share, for a phase from 0 to pi, where the root equals the sine. Full light gives 1;
    // at pi / 2 only 1 / pi is left, which is about 1.24 magnitudes fainter. At pi it is 0, and
    // the logarithm makes the magnitude infinite.
    const double light = (1 - phase / Pi) * cosine + std::sqrt(1 - cosine * cosine) / Pi;
    return -2.5 * std::log10(radius * radius * 0.272 * light /
                             (3 * toObserver * toObserver * toSun * toSun)) -
           26.73;
}

}  // namespace

// A body without a parent is allowed. Otherwise the base object gets a plain pointer to the
// parent's base, with no share in its ownership.
PlanetSolarObject::PlanetSolarObject(const PlanetObject& row, SolarObject* parent,
                                     SolarOrbit::BodyPtr bodyMath, bool isMoon)
    : SolarObject(row.id, SkyObjectType::Planet, row.name,
                  std::make_shared<BaseSolarObject>(row.name, std::move(bodyMath),
                                                    parent ? parent->baseObject.get() : nullptr,
                                                    row.radius, true, 1),
                  isMoon) {
    IsSelectable = row.selectable;
    HasMissions = row.hasMissions;
    ObjectModelType = row.hasModel;
    fakeRadiusScale_ = row.fakeRadiusScale;
    fakeOrbitScale_ = row.fakeOrbitScale;
    fakeGlobalScale_ = row.fakeGlobalScale;
    // Pluto's parent has an orbit scale of its own, which is multiplied in here.
    if (id == BodyId::Pluto && parent)
        fakeOrbitScale_ *= parent->FakeOrbitScale();

    // Reads `IsSelectable`, so it must come after the row's values are set. Bodies that can't be
    // selected keep the inherited size.
    if (id == BodyId::Sun)
        leastSize_ = 12;
    else if (IsSelectable)
        leastSize_ = isMoon ? 6 : 10;
}

double PlanetSolarObject::AngularSize() {
    if (name != "Saturn")
        return SpheroidAngularSize();
    // The angle of the radius, not of the diameter; `GetValueForKey` doubles it for display.
    const Vector3D p = GetRealPosition(ShownJD(), SkyCoreBase::NavigatorCenter());
    return std::atan2(RingsRadius, p.magnitude());
}

double PlanetSolarObject::RiseSetCorrection() {
    const double size = SpheroidAngularSize() / 2 * Rad2Deg;
    return name == "Sun" ? size + DifractionAngle : size;
}

float PlanetSolarObject::GetMagnitude(SkyObject& sun, double JD, INavigator& navigator) {
    // `Position` is relative to the center, so the two are added to get the observer's place in
    // the frame of `realPosition`.
    const Vector3D center = navigator.Center(JD), observer = navigator.Position(JD) + center;
    const double phase = UnsignedPhaseAngle(observer);
    const double i = phase * Rad2Deg;
    const double toObserver = Vector3D::Distance(realPosition, observer) / AU;
    const double toSun = Vector3D::Distance(realPosition, sun.realPosition) / AU;
    // The part due to distance: at 1.5 AU from the Sun and 0.5 AU from the observer it is 5 *
    // log10(0.75), about -0.62. For the Sun itself `toSun` is 0 and this is minus infinity, but
    // its case doesn't use it.
    const double u = 5 * std::log10(toSun * toObserver);
    const auto magnitude = [&]() -> double {
        switch (id) {
            case 0:
                // Absolute magnitude brought to the distance in parsecs. At 1 AU the logarithm is
                // about -5.31, which gives about -26.74.
                return 4.83 +
                       5 * (std::log10(toObserver / Astronomy::AstroConstants::AuPerParsec) - 1);
            case 1:
                return u + 1.16 + 0.02838 * (i - 50) + 0.0001023 * (i - 50) * (i - 50);
            case 2:
                return u - 4.00 + 0.01322 * i + 0.0000004247 * i * i * i;
            case 4:
                return u - 1.30 + 0.01486 * i;
            case 5:
                return u - 8.93;
            case 6: {
                // `B` is already a sine. Wide open rings, at 0.47, add 0.28 - 1.22 and so make
                // Saturn almost one magnitude brighter than edge-on ones.
                const double B = RingTilt(realPosition - center, JD);
                return u - 8.68 + 0.044 * i + 1.25 * B * B - 2.60 * std::abs(B);
            }
            case 7:
                return u - 6.85;
            case 8:
                return u - 7.05;
            case 31:
                return MoonMagnitude(baseObject->Radius / AU, toObserver, toSun, phase);
            case 91:
                return u - 1.00;
            default:
                return SolarObject::GetMagnitude(sun, JD, navigator);
        }
    };
    return static_cast<float>(magnitude());
}

std::optional<std::string> PlanetSolarObject::Comment() {
    if (!comment_ && name != "Pluto") {
        const std::string key = "syn_" + tag();
        // A text equal to its key means that there is no translation. Then `comment_` stays empty
        // and the next call looks again.
        if (std::string text = LaterServices::Current().Localize(key, "name"); text != key)
            comment_ = std::move(text);
    }
    return comment_;
}

Engine::Ref<Engine::Texture2D> PlanetSolarObject::Icon() {
    return LoadSearchIcon(IconName());
}

std::optional<std::string> PlanetSolarObject::GetFiguresKind() {
    const std::string key = tag();
    if (key == "Sun")
        return "sun";
    // Has to be tested before `IsMoon`, or the Moon would get the figures shared by the other
    // moons.
    if (key == "Moon")
        return "moon";
    if (key == "Earth")
        return "earth";
    if (key == "Ninth")
        return "ninth";
    return IsMoon ? "planet_moons" : "planet";
}

bool PlanetSolarObject::AtlasAvailability() {
    const std::string key = tag();
    return key == "Venus" || key == "Moon" || key == "Mars";
}

std::optional<std::string> PlanetSolarObject::GetValueForKey(const std::string& key, double JD,
                                                             SkyObject& sun,
                                                             INavigator& navigator) {
    // Comes first, so that no calculated value of the assumed orbit gets through. For "PERIOD" the
    // key is "PERIOD_TAG_VALUE_Ninth", and a missing text shows as "---".
    if (tag() == "Ninth") {
        // Nobody knows its figures: only texts count.
        const std::string textKey = key + "_TAG_VALUE_" + tag();
        const std::string text = LaterServices::Current().Localize(textKey, "info");
        return text == textKey ? "---" : text;
    }
    if (key == "APPARENT_DIAMETER" && name == "Saturn") {
        const auto diameter = [](double size) {
            return FormatUtils::DegreeToString(2 * size * Rad2Deg, false);
        };
        // The globe alone comes first, then the size with the rings in brackets.
        return diameter(SpheroidAngularSize()) + " (" +
               LaterServices::Current().Localize("with_rings", "") + ": " +
               diameter(AngularSize()) + ")";
    }
    // Its own period is that of its swing around a point between itself and Charon.
    if (key == "PERIOD" && name == "Pluto")
        return FormatUtils::FormatOrbitPeriod(baseObject->Parent(JD)->Period(JD));
    std::optional<std::string> value = SolarObject::GetValueForKey(key, JD, sun, navigator);
    // A missing value and an empty one both become a dash for this key; other keys pass on what
    // the base class returned.
    if (key == "SATELLITES" && value.value_or("").empty())
        return "-";
    return value;
}

}  // namespace Corvane::Sky
