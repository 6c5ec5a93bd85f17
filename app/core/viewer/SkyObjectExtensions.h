#pragma once

#include <string>

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Astronomy {
class IBodyMath;
}

namespace Corvane::Astronomy::Planets::Theories {
class RotationModel;
}

namespace Corvane::Sky {
class SkyObject;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// Small questions about any object of the sky; null is an answerable one. Dates are Julian dates,
/// lengths Earth radii. Main thread.
namespace SkyObjectExtensions {

/// Whether it can be selected in the compact orrery.
bool IsEnabledInOrrery(Sky::SkyObject* object);
/// Whether it rests on another body.
bool IsStationarSolarObject(Sky::SkyObject* object, double jd);
bool IsStationar(Sky::SkyObject* object);  // now
bool IsSolarObjectAtLaunch(Sky::SkyObject* object, double jd);
/// Whether it is a spacecraft so low over another body that a camera beside it could dig into it.
bool IsNearGround(Sky::SkyObject* object, double jd);

/// Something that flies because people built it, Earth satellites included.
bool IsSpacecraft(const Sky::SkyObject* object);
/// A star, galaxy, cluster or nebula: far outside of everything that belongs to the Sun.
bool IsBeyondPlanets(const Sky::SkyObject* object);
/// Nobody flies to a constellation: the camera looks at it from a free place.
bool IsConstellation(const Sky::SkyObject* object);

/// How it is turned in the scene; whatever is no body of the solar system turns like a star.
MathLib::QuaternionD GetLocalRotation(Sky::SkyObject* object, double jd);
const Astronomy::Planets::Theories::RotationModel& StarRotation();
/// Its motion now; null without one.
Astronomy::IBodyMath* GetBodyMath(Sky::SkyObject* object);

/// Null for the Sun and for what is outside the solar system.
Sky::SolarObject* GetParent(Sky::SkyObject* object, double jd);
/// The first of `a` and its parents that is `b` or a parent of it, or null.
Sky::SkyObject* GetCommonParent(Sky::SkyObject* a, Sky::SkyObject* b);
Sky::SkyObject* GetCommonParentWithDifferentJD(Sky::SkyObject* a, Sky::SkyObject* b, double jdA,
                                               double jdB);

/// Whether the camera must first see the body around which it is.
bool PreflightRequired(Sky::SkyObject* object, double jd, bool directFlight);

std::string GetIconName(Sky::SkyObject& object);
/// The title; "null" without an object.
std::string Log(Sky::SkyObject* object);

/// In the scene, of length 1.
MathLib::Vector3D Direction(const Sky::SkyObject& from, const Sky::SkyObject& to);
/// From where the camera's distance counts when the floating origin looks for its owner.
MathLib::Vector3D GetPositionForZeroPoint(const Sky::SkyObject& object);
/// At the clock's date, from the Sun, with the sizes of the orrery.
MathLib::Vector3D GetScaledRealPosition(Sky::SkyObject& object);

}  // namespace SkyObjectExtensions

}  // namespace Corvane::Kelvara2
