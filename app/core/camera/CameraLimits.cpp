/*
 * Turns the sizes of bodies and orbits into the nearest and farthest distances the camera may
 * take. Bodies and orbits go through Fill, while the solar system, the star view and
 * constellations have set distances. The zoom stage decides what is measured: at a stage above 0
 * it is the orbit of the object one stage further in, otherwise the body itself. The calculating
 * methods leave the stored limits alone; CarryOver reads them, so it has to run before Set
 * replaces them.
 */
#include "app/core/camera/CameraLimits.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/BodyId.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"

ENGINE_REGISTER(Corvane::Kelvara2::CameraLimits, "CameraLimits")

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;

namespace {

// The whole solar system: nearest and farthest
constexpr double SolarMin = 5e6, SolarMinFromPluto = 9e6, SolarMax = 2e7;
constexpr double OrreryShrinks = 1000;
constexpr double SunInRadii = 1.5;  // with room for the camera

// Share of the screen's shorter side that an object fills on arrival
constexpr double ArrivalSize = 0.7, LandedSize = 0.5;

// Where the camera turns, beside the free place from which it looks at a constellation
constexpr double FreeDistance = 1;
// From a galaxy: the Sun stays far behind it.
constexpr double DeepSkyMax = 2.5e7;

SkyViewerScript& Viewer() {
    return *SkyCore::skyViewer;
}

}  // namespace

void CameraLimits::Describe(Engine::ClassBuilder<CameraLimits>& c) {
    using L = CameraLimits;
    c.Field("maxObjectSizeCoefForPlanetStage0", &L::maxObjectSizeCoefForPlanetStage0_);
    c.Field("maxObjectSizeCoefForMoonStage0", &L::maxObjectSizeCoefForMoonStage0_);
    c.Field("maxObjectSizeCoefForStage0", &L::maxObjectSizeCoefForStage0_);
    c.Field("minObjectSizeCoefForStage0", &L::minObjectSizeCoefForStage0_);
    c.Field("minObjectSizeCoefForStage0Stationar", &L::minObjectSizeCoefForStage0Stationar_);
    c.Field("maxObjectSizeCoef", &L::maxObjectSizeCoef_);
    c.Field("minObjectSizeCoef", &L::minObjectSizeCoef_);
    c.Field("maxOrbitSizeCoef", &L::maxOrbitSizeCoef_);
    c.Field("minOrbitSizeCoef", &L::minOrbitSizeCoef_);
}

// The larger the share, the shorter the distance, so a nearest limit needs a larger share than its
// farthest one. With a ShorterTan of 0.5, a radius of 1 fills a share of 0.5 at distance 4.
double CameraLimits::Fill(double radius, double share) {
    return radius / (Viewer().ShorterTan() * share);
}

double CameraLimits::VisibleRadius(SkyObject& object) {
    const auto* body = dynamic_cast<SolarObject*>(&object);
    return (body ? body->modelRadius : 1) * Viewer().SurfaceRadius(object);
}

double CameraLimits::ViewingDistance(SkyObject& object) {
    if (SkyObjectExtensions::IsConstellation(&object))
        return FreeDistance;
    const bool isLanded = SkyObjectExtensions::IsStationarSolarObject(&object, Sky::ShownJD());
    return Fill(VisibleRadius(object), isLanded ? LandedSize : ArrivalSize);
}

double CameraLimits::SunRadius() {
    return SunInRadii * Viewer().SurfaceRadius(*Sky::Objects::sun());
}

// The room for the name is added to a comet only. With an orbit of 1000 and the comet at 10 from
// the Sun, this gives 12.
double CameraLimits::WayRadius(SkyObject& object) {
    const double orbit = Viewer().OrbitRadius(object);
    const auto* body = dynamic_cast<const SolarObject*>(&object);
    if (object.type() != SkyObjectType::Comet || !body)
        return orbit;
    constexpr double RoomForName = 1.2;
    // Not by its place in the scene, which may still be that of another date.
    const Vector3D place = body->baseObject->GetHeliocentricEclipticPosition(Sky::ShownJD(), false);
    return RoomForName * std::min(orbit, place.magnitude());
}

double CameraLimits::CalculateMinDistance(const FollowEntry& entry) const {
    SkyObject& object = *entry->SkyObj;
    if (SkyObjectExtensions::IsConstellation(&object))
        return FreeDistance;
    const int stage = Viewer().ZoomStage(entry);
    if (stage > 0) {
        SkyObject& inner = *Viewer().GetObjectForStage(stage - 1)->SkyObj;
        if (entry->Tag == TaggedSkyObject::Solar)
            return (inner.id == Sky::BodyId::Pluto ? SolarMinFromPluto : SolarMin) /
                   (States::isOrreryMode ? OrreryShrinks : 1);
        if (entry->Tag == TaggedSkyObject::Star)
            return DISTANCE_SUN_STAR_MIN;
        // The share is 0.8 * 1.3 = 1.04, so the inner orbit may just outgrow the screen's shorter
        // side. Without an orbit the followed body is measured instead.
        const double orbit = WayRadius(inner);
        return orbit != 0 ? Fill(orbit, maxOrbitSizeCoef_ * 1.3f)
                          : Fill(Viewer().SurfaceRadius(object), maxObjectSizeCoef_ * 0.7f);
    }
    auto* body = dynamic_cast<SolarObject*>(&object);
    // The Moon is asked for before the planets, so that its larger share wins whatever its type.
    const float share = body && body->IsStationaryMission()      ? maxObjectSizeCoef_
                        : &object == Sky::Objects::moon()        ? maxObjectSizeCoefForMoonStage0_
                        : object.type() == SkyObjectType::Planet ? maxObjectSizeCoefForPlanetStage0_
                                                                 : maxObjectSizeCoefForStage0_;
    return Fill(VisibleRadius(object), share);
}

double CameraLimits::CalculateMaxDistance(const FollowEntry& entry) const {
    SkyObject& object = *entry->SkyObj;
    if (SkyObjectExtensions::IsConstellation(&object))
        return FreeDistance;
    const int stage = Viewer().ZoomStage(entry);
    if (stage > 0) {
        if (entry->Tag == TaggedSkyObject::Solar)
            return SolarMax / (States::isOrreryMode ? OrreryShrinks : 1);
        if (entry->Tag == TaggedSkyObject::Star)
            return DISTANCE_SUN_STAR_MAX;
        // Here a comet's full orbit counts, not WayRadius, so zooming out can still show all of
        // it. The share is 0.8 * 0.7 = 0.56.
        const double orbit = Viewer().OrbitRadius(*Viewer().GetObjectForStage(stage - 1)->SkyObj);
        return orbit != 0 ? Fill(orbit, maxOrbitSizeCoef_ * 0.7f)
                          : Fill(Viewer().SurfaceRadius(object), maxObjectSizeCoef_ * 0.3f);
    }
    auto* body = dynamic_cast<SolarObject*>(&object);
    // Moons decide before the type does, so the cases below are reached only when no moon has an
    // orbit to show.
    if (const double moons = OutermostMoon(body); moons != 0)
        return std::min(Fill(moons, minOrbitSizeCoef_), RoomBeforeSun(object));
    const double radius = Viewer().SurfaceRadius(object);
    if (object.type() == SkyObjectType::DeepSpace)
        return std::min(Fill(radius, minObjectSizeCoefForStage0_), DeepSkyMax);
    if (object.type() == SkyObjectType::Planet && object.id == Sky::BodyId::Pluto)
        return 8 * Fill(radius, minObjectSizeCoefForStage0_);
    // A null body takes the first case, because casting null gives null; the later cases may
    // therefore read it. The smallest share, 0.1, lets the camera go farthest.
    const float share = !dynamic_cast<Sky::MissionSolarObject*>(body) ? minObjectSizeCoefForStage0_
                        : body->IsStationaryMission() ? minObjectSizeCoefForStage0Stationar_
                                                      : minObjectSizeCoef_;
    return std::min(Fill(VisibleRadius(object), share), RoomBeforeSun(object));
}

// With a planet 10 from the Sun and a SunRadius of 3, the room is 7. If the planet is viewed from
// 5, the limit is 7; if it is viewed from 8, the limit would keep the camera from its arrival
// place, so none is set. Infinity lets the other side of the callers' std::min win.
double CameraLimits::RoomBeforeSun(SkyObject& object) {
    constexpr double Unlimited = std::numeric_limits<double>::infinity();
    SolarObject* sun = Sky::Objects::sun();
    // Only the orrery brings planets so near to it.
    if (!States::isOrreryMode || &object == sun || object.type() != SkyObjectType::Planet)
        return Unlimited;
    const double room = Vector3D::Distance(object.position, sun->position) - SunRadius();
    return room > ViewingDistance(object) ? room : Unlimited;
}

double CameraLimits::OutermostMoon(const SolarObject* body) {
    double farthest = 0;
    for (SolarObject* moon : SkyCore::solar->GetMoons(body)) {
        const double orbit =
            moon->type() == SkyObjectType::Planet ? Viewer().OrbitRadius(*moon) : 0;
        // A radius that is not finite is left out, or it would swamp those of the other moons.
        if (std::isfinite(orbit))
            farthest = std::max(farthest, orbit);
    }
    return farthest;
}

std::optional<CameraLimits::Range> CameraLimits::AroundSpacecraft(const FollowEntry& entry) const {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    if (!entry || !selected || selected->type() != SkyObjectType::Mission ||
        entry->Tag == TaggedSkyObject::Solar || entry->Tag == TaggedSkyObject::Star ||
        Viewer().ZoomStage(entry) == 0)
        return {};
    const double orbit = Viewer().OrbitRadius(*selected);
    // The same shares as for an inner orbit, 1.04 and 0.56, but measured on the selected
    // spacecraft.
    return Range{Fill(orbit, maxOrbitSizeCoef_ * 1.3f), Fill(orbit, maxOrbitSizeCoef_ * 0.7f)};
}

// From limits 10 to 100 into 20 to 400, the midpoint 55 becomes 210. Outside, the ratio to the
// crossed limit is kept: 200 becomes 800 and 5 becomes 10. Both rules meet at the limits, so
// nothing jumps there.
double CameraLimits::CarryOver(double distance, const Range& to) const {
    if (distance > MaxDistance)
        return to.max * distance / MaxDistance;
    if (distance < MinDistance)
        return to.min * distance / MinDistance;
    return MathLib::MathEx::RemapToRange(distance, MinDistance, MaxDistance, to.min, to.max);
}

}  // namespace Corvane::Kelvara2
