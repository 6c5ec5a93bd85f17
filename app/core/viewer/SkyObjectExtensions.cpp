/*
 * Answers questions about sky objects, mainly by casting them to solar-system bodies and reading
 * the orbit segment or base object that holds at a Julian date. A null pointer fails the cast just
 * as a star does, so both take the same fallback. The preflight decision combines the ground,
 * launch and ellipse tests, and the search for a common parent compares the chains that
 * `GetParent` yields. Where a date is needed but not passed in, the shown date of the clock is
 * used.
 */
#include "app/core/viewer/SkyObjectExtensions.h"

#include <algorithm>
#include <vector>

#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/TwoPointEllipseBodyMath.h"
#include "astronomy/rotation/RotationModels.h"
#include "sky/model/BodyId.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2::SkyObjectExtensions {

using Astronomy::Planets::Theories::RotationModel;
using Astronomy::Planets::Theories::SimpleRotationModel;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;

namespace {

SolarObject* AsBody(SkyObject* object) {
    return dynamic_cast<SolarObject*>(object);
}

/// The segment that the trajectory shows; null without one.
Sky::SolarOrbit* TrajectoryOrbit(SkyObject* object, double jd) {
    SolarObject* body = AsBody(object);
    return body && body->TrajectoryObject ? body->TrajectoryObject->TrajectoryOrbit(jd) : nullptr;
}

/// One that stays or changes.
bool IsOnEllipse(Astronomy::IBodyMath* motion) {
    using namespace Astronomy;
    return dynamic_cast<BodyMath*>(motion) || dynamic_cast<DynamicEllipseBodyMath*>(motion) ||
           dynamic_cast<MultiEllipseBodyMath*>(motion) ||
           dynamic_cast<TwoPointEllipseBodyMath*>(motion);
}

// The chain begins with the object itself, so an object counts among its own parents, and it ends
// at the first one without a parent. Null gives an empty chain.
std::vector<SkyObject*> WithParents(SkyObject* object, double jd) {
    std::vector<SkyObject*> chain;
    for (; object; object = GetParent(object, jd))
        chain.push_back(object);
    return chain;
}

}  // namespace

bool IsEnabledInOrrery(SkyObject* object) {
    if (!object)
        return false;
    switch (object->type()) {
        case SkyObjectType::Planet:
            return object->id != Sky::BodyId::NinthPlanet;
        case SkyObjectType::Satellite:
        case SkyObjectType::Asteroid:
        case SkyObjectType::Dwarf:
        case SkyObjectType::Comet:
        case SkyObjectType::Mission:
            return false;
        // A type that gets no case above counts as enabled.
        default:
            return true;
    }
}

bool IsStationarSolarObject(SkyObject* object, double jd) {
    SolarObject* body = AsBody(object);
    return body && body->baseObject->OrbitByJD(jd).orbitType == Sky::SolarOrbit::Stationary;
}

bool IsStationar(SkyObject* object) {
    return IsStationarSolarObject(object, Sky::ShownJD());
}

// The launch is recognised by the motion class of the segment at `jd`, so the same craft can
// answer differently for another date.
bool IsSolarObjectAtLaunch(SkyObject* object, double jd) {
    const Sky::SolarOrbit* orbit = TrajectoryOrbit(object, jd);
    return orbit && dynamic_cast<Astronomy::LaunchBodyMath*>(orbit->bodyMath.get());
}

bool IsNearGround(SkyObject* object, double jd) {
    constexpr double Near = 10;  // radii of the spacecraft
    auto* craft = dynamic_cast<Sky::MissionSolarObject*>(object);
    if (!craft)
        return false;
    Sky::BaseSolarObject& body = *craft->baseObject;
    const Sky::BaseSolarObject* parent = body.Parent(jd);
    // Measured from the parent's centre: with a parent of radius 1 and a craft of radius 0.001,
    // the limit is 1 + 10 * 0.001 = 1.01. Without a parent nothing is near.
    return parent && body.GetEclipticPosition(jd).magnitude() < parent->Radius + Near * body.Radius;
}

bool IsSpacecraft(const SkyObject* object) {
    return object &&
           (object->type() == SkyObjectType::Mission || object->type() == SkyObjectType::Satellite);
}

bool IsBeyondPlanets(const SkyObject* object) {
    return object &&
           (object->type() == SkyObjectType::Star || object->type() == SkyObjectType::DeepSpace);
}

bool IsConstellation(const SkyObject* object) {
    return object && object->type() == SkyObjectType::Constellation;
}

const RotationModel& StarRotation() {
    // Built on the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const SimpleRotationModel model(0, 90, 25.05f, true);
    return model;
}

QuaternionD GetLocalRotation(SkyObject* object, double jd) {
    if (SolarObject* body = AsBody(object))
        return body->baseObject->GetLocalRotation(jd);
    const RotationModel& star = StarRotation();
    // Quaternion products do not commute, so spin and equator orientation must keep this order.
    // The conjugate then reverses the combined turn before the conversion.
    const QuaternionD turn = star.ComputeSpin(jd) * star.ComputeEquatorOrientation(jd);
    return QuaternionD::Rh2Lh2(QuaternionD::Conjugate(turn));
}

// The orbit segment keeps ownership. Another date can select another segment, so ask again instead
// of storing the pointer.
Astronomy::IBodyMath* GetBodyMath(SkyObject* object) {
    const Sky::SolarOrbit* orbit = TrajectoryOrbit(object, Sky::ShownJD());
    return orbit ? orbit->bodyMath.get() : nullptr;
}

SolarObject* GetParent(SkyObject* object, double jd) {
    SolarObject* body = AsBody(object);
    // Until `SkyCore::solar` is set nothing has a parent, and the chains built from this hold just
    // the object itself.
    return body && SkyCore::solar ? SkyCore::solar->GetParentSolarObject(body, jd) : nullptr;
}

SkyObject* GetCommonParent(SkyObject* a, SkyObject* b) {
    return GetCommonParentWithDifferentJD(a, b, Sky::ShownJD(), Sky::ShownJD());
}

// Walking the chain of `a` makes the match nearest to `a` win. Moon, Earth, Sun against Mars, Sun
// gives the Sun; against Earth, Sun it gives the Earth.
SkyObject* GetCommonParentWithDifferentJD(SkyObject* a, SkyObject* b, double jdA, double jdB) {
    const std::vector<SkyObject*> ofB = WithParents(b, jdB);
    for (SkyObject* object : WithParents(a, jdA))
        if (std::find(ofB.begin(), ofB.end(), object) != ofB.end())
            return object;
    return nullptr;
}

bool PreflightRequired(SkyObject* object, double jd, bool directFlight) {
    // These states demand a preflight even when a direct flight is asked for, so they come before
    // `directFlight` is looked at. Null passes all three as false.
    if (IsStationarSolarObject(object, jd) || IsSolarObjectAtLaunch(object, jd) ||
        IsNearGround(object, jd))
        return true;
    if (directFlight || !object)
        return false;
    // A mission on an ellipse around a planet needs a preflight, one on an ellipse around the Sun
    // does not. Without a motion the ellipse test is false.
    if (object->type() == SkyObjectType::Mission)
        return IsOnEllipse(GetBodyMath(object)) && GetParent(object, jd) != Sky::Objects::sun();
    return object->type() == SkyObjectType::Satellite;
}

std::string GetIconName(SkyObject& object) {
    const auto ofMission = Sky::MissionDataProvider::Instance().GetIcon(object);
    // An empty icon name from the mission data counts as none.
    return ofMission && !ofMission->empty() ? *ofMission : object.IconName();
}

std::string Log(SkyObject* object) {
    return object ? object->Title() : "null";
}

// The origin cancels out in the difference, provided that both positions count from the same one.
Vector3D Direction(const SkyObject& from, const SkyObject& to) {
    return (to.position - from.position).normalized();
}

Vector3D GetPositionForZeroPoint(const SkyObject& object) {
    return IsBeyondPlanets(&object) ? object.realPosition : object.position;
}

// `UpdateZeroPoint` takes the scene's origin from here. A body's place is computed for the clock's
// date, while other objects supply their stored real position.
Vector3D GetScaledRealPosition(SkyObject& object) {
    SolarObject* body = AsBody(&object);
    return body ? body->baseObject->GetHeliocentricEclipticPosition(Sky::ShownJD(), true)
                : object.realPosition;
}

}  // namespace Corvane::Kelvara2::SkyObjectExtensions
