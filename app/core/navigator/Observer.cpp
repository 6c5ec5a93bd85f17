#include "app/core/navigator/Observer.h"

#include <numbers>

#include "foundation/numbers/MathEx.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;

Observer::Observer(Sky::SolarObject& solarObject, const Location& location)
    : currentLocation_(location), solarObject_(&solarObject) {}

void Observer::SetCurrentLocation(const Location& location) {
    currentLocation_ = location;
    LocationChanged.Raise();
}

Sky::BaseSolarObject& Observer::GetHomeSolarObject() const {
    return *solarObject_->baseObject;
}

Vector3D Observer::GetCenterVsopPosition(double JD) const {
    return GetHomeSolarObject().GetHeliocentricEclipticPosition(JD, false);
}

QuaternionD Observer::GetBaseObjectLocalRotation(double JD) const {
    return GetHomeSolarObject().GetLocalRotation(JD);
}

QuaternionD Observer::GetRotationEquatorialToVsop(double JD) const {
    return GetHomeSolarObject().GetRotationEquatorialToVsop(JD);
}

Vector3D Observer::GetLocalDirection() const {
    constexpr double Radians = std::numbers::pi / 180;
    return MathLib::MathEx::LonLatRadToDecart(currentLocation_.Longitude * Radians,
                                              currentLocation_.Latitude * Radians);
}

double Observer::GetDistanceFromHorizon() const {
    constexpr double EarthRadiusKm = 6371;
    return currentLocation_.Altitude / 1000 / EarthRadiusKm;
}

double Observer::GetDistanceFromCenter() const {
    return GetHomeSolarObject().Radius + GetDistanceFromHorizon();
}

}  // namespace Corvane::Kelvara2
