/*
 * Places an object on the sky once and answers questions about it from then on. `Place` turns
 * right ascension and declination into a direction and a scene position; azimuth, altitude and
 * longitude are then derived from that direction and the orientation that the navigator gives for
 * the date. `GetValueForKey` formats these figures as text.
 */
#include "sky/model/StaticObject.h"

#include "foundation/device/LaterServices.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/INavigator.h"
#include "sky/model/SkyUtils.h"

namespace Corvane::Sky {

void StaticObject::Place(float ra, float dec, float distance) {
    ra_ = ra;
    dec_ = dec;
    // Must be stored before `fakeDistance()` is called below, because an override may compute its
    // result from it, as `Star` does.
    distance_ = distance;
    const MathLib::Vector3D p = SkyUtils::RaDecToWorld(ra, dec);
    direction = p.normalized();
    position = realPosition = p * fakeDistance();
}

double StaticObject::GetAzimuth(double JD, INavigator& navigator) {
    return SkyUtils::Azimuth(direction, navigator.LookRotation(JD));
}

double StaticObject::GetAltitude(double JD, INavigator& navigator) {
    return SkyUtils::Altitude(direction, navigator.Up(JD));
}

double StaticObject::GetLongitude(double JD, INavigator& navigator) {
    return SkyUtils::Longitude(direction, navigator.PlanetLocalRotation(JD));
}

std::optional<std::string> StaticObject::ConstellationName() const {
    if (constellation.empty())
        return std::nullopt;
    return LaterServices::Current().Localize("name_" + constellation, "name");
}

std::optional<std::string> StaticObject::GetValueForKey(const std::string& key, double JD,
                                                        SkyObject&, INavigator& navigator) {
    if (key == "RA")
        return FormatUtils::HourToString(ra_);
    if (key == "DEC")
        return FormatUtils::DegreeToString(dec_, true);
    if (key == "AZM")
        return FormatUtils::DegreeToString(GetAzimuth(JD, navigator), true);
    if (key == "ALT")
        return FormatUtils::DegreeToString(GetAltitude(JD, navigator), true);
    if (key == "VISUAL_MAGNITUDE")
        return FormatUtils::FormatValue(magnitude());
    // An unknown key gives no value, and a subclass that handles more keys can pass the rest on to
    // here.
    return std::nullopt;
}

}  // namespace Corvane::Sky
