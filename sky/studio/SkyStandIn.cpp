/*
 * Takes the place of the live scene's viewer, by default at a spot on the Earth's surface that
 * turns with it. The constructor registers the viewer with the core's hooks, whose answers are
 * computed at the moment of asking. `Show` sets the date and moves the objects, with the viewer's
 * centre as the origin. Position and view derive from the Earth's rotation, and sizes and
 * visibility from the position and the field of view.
 */
#include "sky/studio/SkyStandIn.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Screen.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/render/lines/SolarTrajectoryObject.h"

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

SkyStandIn::SkyStandIn(double latitude, double longitude)
    : SkyStandIn(MathEx::LonLatDegToDecart(longitude, latitude)) {}

SkyStandIn::SkyStandIn(const Vector3D& place) : place_(place) {
    InstallTrajectoryHooks();
    SkyCoreBase& core = SkyCoreBase::Instance();
    // The functions hold `this`, so the viewer must keep its address while they are registered.
    // They call virtual methods, so a derived viewer answers with its own place and centre.
    hooks_.push_back(core.GetNavigatorPosition.Add([this] { return Position(ShownJD()); }));
    hooks_.push_back(core.GetNavigatorCenter.Add([this] { return Center(ShownJD()); }));
    hooks_.push_back(core.GetNavigatorLookRotation.Add([this] { return LookRotation(ShownJD()); }));
    hooks_.push_back(core.GetViewer.Add([this] { return this; }));
    hooks_.push_back(core.GetSelectedObject.Add([this] { return selected; }));
    hooks_.push_back(core.GetProjectionHighQuality.Add([] { return false; }));
}

// The order matters: the date and the real positions come first, then the positions relative to
// `Center`. As that is virtual, `BodyViewer` gets its own body as the origin here.
void SkyStandIn::Show(double JD) {
    TimeManager::Instance().SetJD(JD);
    Objects& objects = Objects::Instance();
    const bool withArtificialObjects = objects.FakeSizeProgress() != 1;
    objects.UpdateRealPositions(JD, withArtificialObjects);
    objects.UpdatePositions(Center(JD), JD, withArtificialObjects);
}

Vector3D SkyStandIn::Position(double JD) {
    // Measured from the Earth's centre; `place_` is a direction of length 1.
    return PlanetLocalRotation(JD) * place_ * Objects::earth()->baseObject->Radius;
}

Vector3D SkyStandIn::Center(double JD) {
    return Objects::earth()->baseObject->GetHeliocentricEclipticPosition(JD, false);
}

Vector3D SkyStandIn::Forward(double JD) {
    return LookRotation(JD) * Vector3D::forward;
}

// Straight up from the ground, which is also the direction of the place itself.
Vector3D SkyStandIn::Up(double JD) {
    return PlanetLocalRotation(JD) * place_;
}

QuaternionD SkyStandIn::LookRotation(double JD) {
    const Vector3D up = Up(JD);
    const Vector3D pole = PlanetLocalRotation(JD) * Vector3D::up;
    // Takes the vertical part off the pole's direction, which leaves north along the horizon. At
    // 60 degrees of latitude the product is 0.866 and the rest has length 0.5, so it needs
    // normalizing. At a pole nothing would be left, so the place must lie elsewhere.
    const Vector3D north = (pole - up * Vector3D::Dot(pole, up)).normalized();
    return QuaternionD::LookRotation(north, up);
}

QuaternionD SkyStandIn::PlanetLocalRotation(double JD) {
    return Objects::earth()->baseObject->GetLocalRotation(JD);
}

Vector3D SkyStandIn::Position() {
    return Position(ShownJD());
}

Vector3D SkyStandIn::ZeroPoint() {
    return Center(ShownJD());
}

float SkyStandIn::Height() {
    return static_cast<float>(Engine::Screen::Height());
}

double SkyStandIn::Tan() {
    // Half the field of view: 60 degrees give tan(30) = 0.577.
    return std::tan(fieldOfView / 2 * MathEx::Deg2Rad);
}

double SkyStandIn::UniversalCos() {
    return std::cos(fieldOfView / 2 * MathEx::Deg2Rad);
}

Vector3D SkyStandIn::WorldToScreenCenteredPoint(const Vector3D& world) {
    return MathEx::WorldToScreenCenteredPoint(world, rotation_, Tan());
}

bool SkyStandIn::IsVisible(SkyObject& object) {
    // The size counts as well as the direction, so an object whose middle is just outside can
    // still be judged by its extent.
    return SkyUtils::IsVisible(object.GetDirection(Position()), rotation_, Tan(),
                               PixelSize(object));
}

float SkyStandIn::PixelSize(SkyObject& object) {
    const float size = SkyUtils::PixelSizeByRadius(Height(), Tan(), SurfaceRadius(object),
                                                   Vector3D::Distance(object.position, Position()));
    const auto* deepSky = dynamic_cast<const DeepSpaceObject*>(&object);
    // Deep sky objects don't shrink below their least size, however far away they are.
    return deepSky ? std::max(size, deepSky->LeastShownPixelSize()) : size;
}

double SkyStandIn::SurfaceRadius(SkyObject& object) {
    if (const auto* deepSky = dynamic_cast<const DeepSpaceObject*>(&object))
        return deepSky->RadiusInScene();
    const auto* body = dynamic_cast<SolarObject*>(&object);
    // The scale is the one in use now, so sizes follow it when it changes. What is neither a deep
    // sky object nor a solar one counts as having a radius of 1.
    return body ? body->baseObject->Radius * body->currentRadiusScale : 1;
}

double SkyStandIn::TargetFov(SkyObject& object) {
    return object.TargetFov(Position(), ShownJD());
}

}  // namespace Corvane::Sky
