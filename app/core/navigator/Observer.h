#pragma once

#include "engine/core/Event.h"
#include "foundation/numbers/Location.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class BaseSolarObject;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// A place on a body. Lengths are Earth radii, in the true scale.
class Observer {
public:
    Observer(Sky::SolarObject& solarObject, const Location& location);

    const Location& CurrentLocation() const { return currentLocation_; }
    void SetCurrentLocation(const Location& location);
    Engine::Event<> LocationChanged;

    Sky::BaseSolarObject& GetHomeSolarObject() const;
    /// Of the body, from the Sun.
    MathLib::Vector3D GetCenterVsopPosition(double JD) const;
    MathLib::QuaternionD GetBaseObjectLocalRotation(double JD) const;
    MathLib::QuaternionD GetRotationEquatorialToVsop(double JD) const;
    /// From the body's centre, in its own frame.
    MathLib::Vector3D GetLocalDirection() const;
    double GetDistanceFromHorizon() const;
    double GetDistanceFromCenter() const;

private:
    Location currentLocation_;
    Sky::SolarObject* solarObject_;
};

}  // namespace Corvane::Kelvara2
