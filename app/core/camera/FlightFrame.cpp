#include "app/core/camera/FlightFrame.h"

#include <algorithm>

#include "app/core/viewer/SkyObjectExtensions.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SolarObject;
namespace MathEx = MathLib::MathEx;

FrameTurn::FrameTurn(const SolarObject& body, double from, double to)
    : rotation(body.baseObject->GetLocalRotation(to) *
               QuaternionD::Inverse(body.baseObject->GetLocalRotation(from))),
      angle(QuaternionD::Angle(QuaternionD::identity, rotation)) {}

namespace {

/// The angle by which a spacecraft runs round its parent.
double WayRound(Sky::BaseSolarObject& craft, double from, double to) {
    Sky::BaseSolarObject* parent = craft.Parent(to);
    const auto place = [&](double jd) {
        const Vector3D p = craft.GetHeliocentricEclipticPosition(jd, false);
        return parent ? p - parent->GetHeliocentricEclipticPosition(jd, false) : p;
    };
    return Vector3D::Angle(place(from), place(to));
}

/// False where the frame leaps: then nearly all of its turn lies in a tiny part of the time.
bool TurnsSmoothly(const SolarObject& craft, double from, double to) {
    const double whole = FrameTurn(craft, from, to).angle;
    for (int i = 0; i < 6; ++i) {
        const double middle = (from + to) / 2;
        const bool isEarly =
            FrameTurn(craft, from, middle).angle > FrameTurn(craft, middle, to).angle;
        (isEarly ? to : from) = middle;
    }
    return FrameTurn(craft, from, to).angle < whole / 4;
}

}  // namespace

QuaternionD TurnOfFlight(SolarObject& craft, double from, double to) {
    constexpr double AlwaysAllowed = 1 * MathEx::Deg2Rad, MostForItsWay = 2;
    constexpr double MostAtLaunch = 5 * MathEx::Deg2Rad;
    const FrameTurn turn(craft, from, to);
    if (turn.angle <= AlwaysAllowed + MostForItsWay * WayRound(*craft.baseObject, from, to))
        return turn.rotation;
    // A rocket leans over while it hardly moves, some of them within seconds.
    if (SkyObjectExtensions::IsSolarObjectAtLaunch(&craft, to) && TurnsSmoothly(craft, from, to))
        return QuaternionD::Slerp(QuaternionD::identity, turn.rotation,
                                  std::min(1.0, MostAtLaunch / turn.angle));
    return QuaternionD::identity;
}

}  // namespace Corvane::Kelvara2
