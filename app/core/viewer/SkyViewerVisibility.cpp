// How large and visible objects are; the rest of the class stands in SkyViewerScript.cpp.

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/core/camera/CameraManager.h"
#include "app/core/quality/FeatureAvailability.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/MergeEllipseBodyMath.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/BodyId.h"
#include "sky/model/Constellation.h"
#include "sky/model/Objects.h"
#include "sky/model/Santa.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/render/lines/SolarTrajectoryObject.h"
#include "sky/render/stars/BaseStarSize.h"

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;
namespace MathEx = MathLib::MathEx;

namespace {

// Small bodies and the spacecraft that stand or stood on them
constexpr int Churyumov = 1000012, Philae = 200400603;
constexpr int Eros = 2000433, Shoemaker = 199600801;
constexpr int Bennu = 2101955, Osiris = 201605501;

constexpr double PhilaeHidesComet = 0.0002;  // Earth radii from the camera to the lander
constexpr float LeastAlpha = 0.2f;           // of a spacecraft that is still shown
constexpr double RoomAroundOrbit = 1.2;
constexpr float AlphaPerSecond = 5;

SkyObject* Selected() {
    return SkyCore::selection ? SkyCore::selection->SelectedObject() : nullptr;
}

bool IsSelectedOrWas(const SkyObject& object) {
    return &object == Selected() ||
           (SkyCore::selection && &object == SkyCore::selection->PreviousSelectedObject());
}

bool Is(const SkyObject* object, SkyObjectType type, int id) {
    return object && object->id == id && object->type() == type;
}

bool IsSpacecraft(const SkyObject& object) {
    return object.type() == SkyObjectType::Mission || object.type() == SkyObjectType::Satellite;
}

/// 0 at `from`, 1 at `to`.
double Share(double value, double from, double to) {
    return MathEx::clamp01((value - from) / (to - from));
}

}  // namespace

void SkyViewerScript::InvalidateCaches() {
    pixelSizes_.Invalidate();
    pixelOrbitSizes_.Invalidate();
    surfaceRadii_.Invalidate();
    visible_.Invalidate();
}

float SkyViewerScript::PixelSize(SkyObject& object) {
    return pixelSizes_.Get(object, [&] { return ComputePixelSize(object); });
}

float SkyViewerScript::PixelOrbitSize(SkyObject& object) {
    return pixelOrbitSizes_.Get(object, [&] { return ComputePixelOrbitSize(object); });
}

double SkyViewerScript::SurfaceRadius(SkyObject& object) {
    return surfaceRadii_.Get(object, [&] { return GetSurfaceRadius(&object); });
}

bool SkyViewerScript::IsVisible(SkyObject& object) {
    return visible_.Get(object, [&] { return GetVisibility(object, true); });
}

float SkyViewerScript::PixelsOf(double radius, double distance) {
    return Sky::SkyUtils::PixelSizeByRadius(Height(), tan_, radius, distance);
}

double SkyViewerScript::DistanceTo(const SkyObject& object) const {
    return Vector3D::Distance(object.position, position_);
}

Vector3D SkyViewerScript::DirectionTo(SkyObject& object) {
    // Bodies remember a direction for the whole frame, but the camera moves in its middle.
    return dynamic_cast<SolarObject*>(&object) ? (object.position - position_).normalized()
                                               : object.GetDirection(*this);
}

// Sizes

double SkyViewerScript::GetSurfaceRadius(SkyObject* object) const {
    if (const auto* body = dynamic_cast<SolarObject*>(object))
        return body->SurfaceRadiusAtMaximalZoom() * body->currentRadiusScale;
    if (const auto* santa = dynamic_cast<Sky::Santa*>(object))
        return santa->SurfaceRadius();
    if (const auto* constellation = dynamic_cast<Sky::Constellation*>(object))
        return constellation->RadiusInScene();
    return Sky::BaseStarSize;
}

float SkyViewerScript::ComputePixelSize(SkyObject& object) {
    const double distance = DistanceTo(object);
    if (object.type() == SkyObjectType::Star)
        return PixelsOf(Sky::BaseStarSize, distance);
    auto* body = dynamic_cast<SolarObject*>(&object);
    if (!body)
        return 0;
    const SkyObject* selected = Selected();
    const bool isMissionSelected = selected && selected->type() == SkyObjectType::Mission;
    if (body->IsElliptical() && !isMissionSelected && !IsNeeded(object))
        return 0;

    const float size = PixelsOf(SurfaceRadius(object) * body->modelRadius, distance);
    const float least = body->MinAllowablePixelSize;
    if (IsSpacecraft(object))
        return size >= least && IsSelectedOrWas(object) ? size : least;
    if (size >= least)
        return size;
    const bool hasTail = object.type() == SkyObjectType::Comet &&
                         object.realPosition.magnitude() < SolarObject::MaxCometTailDistance;
    if (object.type() == SkyObjectType::Planet || hasTail || &object == trackedObject_ ||
        IsNeeded(object))
        return least;
    return least * std::clamp(10 * scale_ - 1, 0.f, 1.f);
}

float SkyViewerScript::ComputePixelOrbitSize(SkyObject& object) {
    const double radius = OrbitRadius(object);
    return radius == 0 ? 0 : PixelsOf(radius, DistanceTo(object));
}

double SkyViewerScript::OrbitRadius(SkyObject& object) {
    if (!object.TrajectoryObject)
        return 0;
    auto* mission = dynamic_cast<MissionSolarObject*>(&object);
    if (mission && mission == Selected())
        return MissionOrbitRadius(*mission);
    const double jd = Sky::ShownJD();
    Sky::ITrajectoryObject& way = *object.TrajectoryObject;
    return way.TrajectoryPeriod(jd) == 0 ? 0 : way.TrajectorySize(jd, true);
}

double SkyViewerScript::MissionOrbitRadius(MissionSolarObject& mission) {
    const double jd = Sky::ShownJD();
    auto* followed = dynamic_cast<SolarObject*>(FollowObject());
    const Sky::BaseSolarObject* centre = followed ? followed->baseObject.get() : nullptr;
    const auto circles = [&](const Sky::SolarOrbit& orbit) {
        return orbit.parent == centre && IsFixedRadiusOrbit(orbit);
    };
    const Sky::SolarOrbit& now = mission.baseObject->OrbitByJD(jd);
    Sky::ITrajectoryObject& way = *mission.TrajectoryObject;
    if (circles(now))
        return way.TrajectoryPeriod(jd) == 0 ? 0 : RoomAroundOrbit * way.TrajectorySize(jd, true);

    Vector3D position = mission.baseObject->GetHeliocentricEclipticPosition(jd, false);
    if (followed && followed != &mission)
        position -= followed->baseObject->GetHeliocentricEclipticPosition(jd, false);
    double radius = position.magnitude();
    // Room for the orbit that it will reach there
    const auto& orbits = mission.baseObject->orbits();
    auto next = std::find_if(orbits.begin(), orbits.end(),
                             [&](const auto& orbit) { return orbit.get() == &now; });
    next = std::find_if(next, orbits.end(), [&](const auto& orbit) { return circles(*orbit); });
    if (next != orbits.end())
        radius = std::max(radius, (*next)->orbit->OrbitSize(jd));
    return RoomAroundOrbit * radius;
}

bool SkyViewerScript::IsFixedRadiusOrbit(const Sky::SolarOrbit& orbit) {
    Astronomy::IBodyMath* body = orbit.bodyMath.get();
    return dynamic_cast<Astronomy::MultiEllipseBodyMath*>(body) ||
           dynamic_cast<Astronomy::DynamicEllipseBodyMath*>(body) ||
           dynamic_cast<Astronomy::MergeEllipseBodyMath*>(body);
}

// Visibility

bool SkyViewerScript::IsNeeded(SkyObject& object) {
    SkyObject* selected = Selected();
    return &object == selected || &object == FollowObject() ||
           (Is(selected, SkyObjectType::Mission, Osiris) &&
            Is(&object, SkyObjectType::Asteroid, Bennu));
}

bool SkyViewerScript::GetVisibility(SkyObject& object, bool useSelection) {
    if (useSelection && IsNeeded(object))
        return true;
    if (Objects::Instance().FakeSizeProgress() != 0 && object.type() != SkyObjectType::Planet &&
        object.type() != SkyObjectType::Star)
        return false;
    auto* mission = dynamic_cast<MissionSolarObject*>(&object);
    return mission ? IsMissionVisible(*mission) : IsBodyVisible(object);
}

bool SkyViewerScript::IsMissionVisible(MissionSolarObject& mission) {
    const double jd = Sky::ShownJD();
    const bool isSelected = &mission == Selected();
    if (!isSelected && !States::isArtificialObjects)
        return false;
    if (jd < mission.LaunchJD() || jd > mission.StopJD())
        return false;
    if (!isSelected && mission.ExternalAlpha() <= LeastAlpha)
        return false;

    SolarObject* parent = SkyCore::solar->GetSolarObjectFromBase(mission.baseObject->Parent(jd));
    if (parent && IsVisible(*parent)) {
        const Vector3D centre = parent->baseObject->GetPosition(jd, zeroPoint_);
        if (Vector3D::DistanceToSegment(centre, mission.position, position_) <
            parent->baseObject->Radius)
            return false;
    }
    if (mission.IsPoint() && IsOnPlanet(mission))
        return false;
    if (parent && PixelSize(*parent) > BIG_OBJECT_SIZE &&
        mission.baseObject->OrbitLocalMultiplier != 0)
        return true;
    const SkyObject* followed = FollowObject();
    const double fromFollowed =
        followed ? Vector3D::Distance(mission.position, followed->position) : 0;
    return std::max(PixelOrbitSize(mission),
                    PixelsOf(fromFollowed, cameraManager->CameraDistance())) > BIG_ORBIT_SIZE;
}

bool SkyViewerScript::IsOnPlanet(const SolarObject& mission) {
    for (SkyObject* object : Objects::Instance().planets()) {
        const auto* planet = dynamic_cast<SolarObject*>(object);
        if (planet && !planet->IsMoon &&
            PixelsOf(Vector3D::Distance(planet->position, mission.position), DistanceTo(*planet)) <
                2 * SMALL_ORBIT_SIZE)
            return true;
    }
    return false;
}

bool SkyViewerScript::IsBodyVisible(SkyObject& object) {
    SkyObject* selected = Selected();
    auto* body = dynamic_cast<SolarObject*>(&object);
    const bool isMissionSelected = dynamic_cast<MissionSolarObject*>(selected);
    const bool isParentOfMission = isMissionSelected && body &&
                                   SkyObjectExtensions::GetParent(selected, Sky::ShownJD()) == body;
    if (isParentOfMission && object.type() == SkyObjectType::Planet)
        return true;
    if (IsInsideBody(object))
        return false;
    if (Is(selected, SkyObjectType::Mission, Philae) &&
        Is(&object, SkyObjectType::Comet, Churyumov) &&
        SkyObjectExtensions::IsStationar(selected)) {
        if (cameraManager->CameraDistance() < PhilaeHidesComet)
            return false;
        if (!cameraManager->Flying() && selected == FollowObject())
            return false;
    }
    if (!body) {
        const float size = PixelSize(object);
        return size > 0 && GetVisibility(DirectionTo(object), size);
    }
    if (body->IsElliptical() && !isParentOfMission && !IsSelectedOrWas(object))
        return false;
    const float orbit = PixelOrbitSize(object);
    return orbit > SMALL_ORBIT_SIZE ||
           (orbit == 0 && body->baseObject->Period(Sky::ShownJD()) == 0);
}

bool SkyViewerScript::IsInsideBody(SkyObject& object) {
    SkyObject* selected = Selected();
    if (Is(&object, SkyObjectType::Planet, Sky::BodyId::Earth) ||
        (Is(&object, SkyObjectType::Comet, Churyumov) && selected && selected->id == Philae) ||
        (Is(&object, SkyObjectType::Asteroid, Eros) && selected && selected->id == Shoemaker))
        return false;
    double factor = &object == Objects::sun() ? 1.1 : 1.01;
    if (dynamic_cast<MissionSolarObject*>(selected))
        factor = 1.00005;
    return DistanceTo(object) - 0.1 <= factor * SurfaceRadius(object);
}

bool SkyViewerScript::GetVisibility(const Vector3D& direction, double pixelSize) {
    const Vector3D centre = WorldToScreenCenteredPoint(direction);
    return centre.z > 0 && 2 * std::abs(centre.x) - Engine::Screen::Width() < pixelSize &&
           2 * std::abs(centre.y) - Engine::Screen::Height() < pixelSize;
}

bool SkyViewerScript::GetScreenVisibility(SkyObject& object) {
    return GetVisibility(DirectionTo(object), PixelSize(object));
}

bool SkyViewerScript::GetFastVisibility(SkyObject& object) {
    return Vector3D::Dot(direction_, DirectionTo(object)) >= universalCos_;
}

// Detail

int SkyViewerScript::LODNumber(SolarObject& object) {
    if (dynamic_cast<MissionSolarObject*>(&object))
        return dynamic_cast<Sky::SatelliteSolarObject*>(&object) && IsSelectedOrWas(object) ? 2 : 0;
    constexpr float Steps[] = {32, 64, 384, 768, 1536};
    float size = PixelSize(object);
    // The goal of a flight is loaded on the way, as fine as it will be seen.
    if (const std::optional<double> distance = cameraManager->ArrivalDistance(object))
        size = std::max(size, PixelsOf(SurfaceRadius(object), *distance));
    const auto level = std::count_if(std::begin(Steps), std::end(Steps),
                                     [size](float step) { return size >= step; });
    return std::min(static_cast<int>(level), FeatureAvailability::TextureMaxLod());
}

float SkyViewerScript::LODCoef(SolarObject& object, int minLOD, int maxLOD) {
    const float size = Sky::SkyUtils::PixelSizeByRadius(
        UniversalHeight(), std::tan(FieldOfView() / 2 * MathEx::Deg2Rad), SurfaceRadius(object),
        SkyCore::InfoTargetDistance(object));
    const auto low = static_cast<float>(minLOD), high = static_cast<float>(maxLOD);
    return (std::clamp(std::log2(2 * size) - 6, low, high) - low) / (high - low);
}

// Lines

float SkyViewerScript::TrajectoryAlpha(Sky::ITrajectoryObject& source) {
    const SkyCore* core = SkyCore::Instance.Get();
    if (core && core->TrajectoryAlphaOneForInspector)
        return 1;
    auto* solarSource = dynamic_cast<Sky::SolarTrajectoryObject*>(&source);
    SolarObject* body = solarSource ? solarSource->solar : nullptr;
    const bool isNatural = body && !dynamic_cast<MissionSolarObject*>(body);

    const double jd = Sky::ShownJD() + source.TrajectoryTimeShift();
    const Vector3D focus = source.TrajectoryFocus(jd, *this, true) - position_;
    const double orbit = PixelsOf(source.TrajectorySize(jd, true), focus.magnitude());
    const double bySize = Share(orbit, SMALL_ORBIT_SIZE, BIG_ORBIT_SIZE);
    double byObject = 1, byAngle = 1, byScreen = 1;
    if (bySize > 0 && !(body && body->IsPoint())) {
        const double distance = (source.TrajectoryPosition(jd, true) + focus).magnitude();
        byObject = Share(PixelsOf(source.TrajectoryObjectSize(true), distance), BIG_OBJECT_SIZE,
                         SMALL_OBJECT_SIZE);
    }
    if (isNatural && bySize * byObject > 0)
        byAngle = AlphaByAngle(source, jd);
    if (isNatural && bySize * byObject * byAngle > 0 &&
        !(IsVisible(*body) && GetScreenVisibility(*body)) && FollowObject())
        byScreen = 1 - MathEx::RemapToRange(static_cast<double>(PixelSize(*FollowObject())) /
                                                Engine::Screen::Height(),
                                            0.1, 0.5, 0, 1);
    if (core && core->LogSelectedObjectTrajectoryAlphaForInspector && body && body == Selected())
        Engine::Log::Info(
            fmt::format("Trajectory alpha {} {} {} {}", bySize, byObject, byAngle, byScreen));

    float alpha = SceneLinks::Current().LineAlpha(source);
    MathEx::go_to(alpha, static_cast<float>(bySize * byObject * byAngle * byScreen),
                  AlphaPerSecond * Engine::Time::Delta());
    return alpha;
}

double SkyViewerScript::AlphaByAngle(Sky::ITrajectoryObject& source, double jd) const {
    const double step = source.TrajectoryPeriod(jd) / 1000;
    Vector3D from = source.TrajectoryPosition(jd, true);
    const Vector3D to = source.TrajectoryPosition(jd + step, true);
    if (from == to)
        from = source.TrajectoryPosition(jd - step, true);
    const Vector3D pole = Vector3D::Cross(from, to - from).normalized();
    const double angle = std::acos(std::min(std::abs(Vector3D::Dot(direction_, pole)), 1.0));
    return Share(angle, BIG_ORBIT_SCREEN_ANGLE, SMALL_ORBIT_SCREEN_ANGLE);
}

}  // namespace Corvane::Kelvara2
