/*
 * Finds what stands in the way of names in the sky and answers, for one object or one text box,
 * whether it is hidden or crossed. Find must run before the questions in a frame: it stores the
 * viewer and rebuilds the ellipsoids, the zenith and the day flag that they read. Solid bodies go
 * into one list; rings, the followed object and bright air go into another. Hide asks just the
 * first list, Touch asks both. Apart from the horizon, both answers come from Cover::Meets, which
 * tests a line of sight against one ellipsoid.
 */
#include "app/screens/captions/NameCovers.h"

#include <algorithm>
#include <cmath>

#include "app/core/camera/CameraLimits.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/viewer/Projection.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "sky/render/bodies/BaseSurface.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "sky/render/surfaces/AtmosphereSurface.h"
#include "sky/render/surfaces/RingSurface.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;
using Sky::SolarObject;

namespace {

/// As the scene draws it; null when it doesn't.
const Sky::BaseBody* BodyOf(const SkyObject* object) {
    // A null object stays null through the cast, so FindDay may ask for the air of no world at
    // all.
    const auto* body = dynamic_cast<const SolarObject*>(object);
    const auto* shown =
        body && SkyCore::solar ? SkyCore::solar->GetSolarSceneObject(body) : nullptr;
    return shown ? shown->surfaceBody.Get() : nullptr;
}

template <class Surface>
const Surface* SurfaceOf(const SkyObject* object) {
    if (const Sky::BaseBody* body = BodyOf(object))
        for (const auto& surface : body->surfacesList)
            if (const auto* found = dynamic_cast<const Surface*>(surface.Get()))
                return found;
    return nullptr;
}

}  // namespace

void NameCovers::Find(SkyViewerScript& viewer) {
    viewer_ = &viewer;
    // The order matters: FindThinThings looks for rings on the bodies just found and empties the
    // list to which FindDay may add the air, and FindDay reads the horizon flag.
    FindBodies();
    FindThinThings();
    FindHorizon();
    FindDay();
}

void NameCovers::FindBodies() {
    bodies_.clear();
    for (SolarObject* body : Sky::Objects::Instance().solarObjects)
        if (viewer_->PixelSize(*body) > body->MinAllowablePixelSize() &&
            (body->IsSelectable || body->IsMoon) && viewer_->IsVisible(*body))
            bodies_.push_back(CoverOf(*body));
    // What is followed may have failed the tests above, so it is tried again with a bound of one
    // pixel. The search keeps it from being listed twice.
    SkyObject* followed = viewer_->FollowObject();
    // Spacecraft are full of holes, and small beside any name.
    if (followed && !SkyObjectExtensions::IsSpacecraft(followed) &&
        viewer_->PixelSize(*followed) > 1 &&
        std::ranges::find(bodies_, followed, &Cover::object) == bodies_.end())
        bodies_.push_back(CoverOf(*followed));
}

void NameCovers::FindThinThings() {
    thin_.clear();
    for (const Cover& body : bodies_)
        if (const std::optional<Cover> rings = RingsOf(body))
            thin_.push_back(*rings);
    SkyObject* followed = viewer_->FollowObject();
    if (!followed || viewer_->PixelSize(*followed) <= 1)
        return;
    // Spacecraft come in here although FindBodies leaves them out: text keeps off them, but they
    // hide no object behind them.
    const double radius = CameraLimits::VisibleRadius(*followed);
    thin_.push_back({followed, followed->position, Vector3D(1, 1, 1) * radius, {}});
}

std::optional<NameCovers::Cover> NameCovers::RingsOf(const Cover& body) const {
    // Rings are a very flat ellipsoid. The thickness can't be zero, because Meets divides by each
    // half axis.
    constexpr double Thickness = 0.01;
    const auto* rings = SurfaceOf<Sky::RingSurface>(body.object);
    const double reach = rings ? rings->Shape().extents.x : 0;
    if (!(reach > 0))
        return {};
    return Cover{body.object, body.object->position,
                 Vector3D(reach, Thickness, reach) * viewer_->SurfaceRadius(*body.object),
                 rings->baseBody->bodyObject->Rotation().Inverse()};
}

void NameCovers::FindHorizon() {
    SkyObject* followed = viewer_->FollowObject();
    const double jd = Sky::ShownJD();
    hasHorizon_ = followed && SkyObjectExtensions::IsStationarSolarObject(followed, jd) &&
                  viewer_->PixelSize(*followed) > 1;
    // Without a horizon the old zenith stays, so hasHorizon_ has to be checked before it is read.
    if (hasHorizon_)
        zenith_ = SkyObjectExtensions::GetLocalRotation(followed, jd) * Vector3D::up;
}

void NameCovers::FindDay() {
    constexpr double LowSun = 0.2;  // sine of the height up to which the sky stays dark
    SkyObject* followed = viewer_->FollowObject();
    SolarObject* world = SkyObjectExtensions::IsSpacecraft(followed)
                             ? SkyObjectExtensions::GetParent(followed, Sky::ShownJD())
                             : nullptr;
    const auto* air = SurfaceOf<Sky::AtmosphereSurface>(world);
    isDay_ = false;
    if (!air)
        return;
    const Vector3D up = viewer_->Position() - world->position;
    const Vector3D toSun = Sky::Objects::sun()->position - world->position;
    // Both directions have length 1, so their product is the sine of the sun's height over the
    // camera's place: 0.2 is about 11.5 degrees.
    if (Vector3D::Dot(toSun.normalized(), up.normalized()) <= LowSun)
        return;
    constexpr double Bright = 0.75;  // share of the air's height
    // With air a tenth as high as the inner mesh radius, this gives 1 + 0.75 * 0.1 = 1.075 surface
    // radii.
    const double reach =
        viewer_->SurfaceRadius(*world) * (1 + Bright * air->Height / air->InnerMeshRadius);
    isDay_ = hasHorizon_ || up.magnitude() < reach;
    // Who flies above it sees a bright strip beyond the ground.
    if (!isDay_)
        thin_.push_back({world, world->position, Vector3D(1, 1, 1) * reach, {}});
}

NameCovers::Cover NameCovers::CoverOf(SkyObject& object) const {
    const double radius = viewer_->SurfaceRadius(object);
    Cover cover{&object, object.position, Vector3D(1, 1, 1) * radius, {}};
    const Sky::BaseBody* body = BodyOf(&object);
    if (!body || body->surfacesList.empty() || !body->surfacesList.front())
        return cover;
    const Engine::Bounds shape = body->surfacesList.front()->Shape();
    // An axis without length would make Meets divide by zero, so such a shape keeps the plain
    // ball.
    if (!(shape.extents.x > 0 && shape.extents.y > 0 && shape.extents.z > 0))
        return cover;
    const QuaternionD rotation = body->bodyObject->Rotation();
    // The shape is given in radii and in the body's own frame, hence the scaling and the turn into
    // the scene's frame before it is added.
    cover.middle += rotation * (Vector3D(shape.center) * radius);
    cover.halfAxes = Vector3D(shape.extents) * radius;
    cover.toBody = rotation.Inverse();
    return cover;
}

bool NameCovers::Cover::Meets(const Vector3D& eye, const Vector3D& way) const {
    // In a frame in which the ellipsoid is a ball of radius 1
    const auto straightened = [this](const Vector3D& v) {
        const Vector3D u = toBody * v;
        return Vector3D(u.x / halfAxes.x, u.y / halfAxes.y, u.z / halfAxes.z);
    };
    const Vector3D toEye = straightened(eye - middle), ahead = straightened(way);
    // The middle must lie ahead, the eye outside, and the line must pass the middle at less than
    // 1. The cross product is that distance times the length of `ahead`, so `way` needs no unit
    // length. For toEye (0.5, 0, -5) and ahead (0, 0, 3) it is 1.5, below 3: a hit.
    return Vector3D::Dot(ahead, toEye) < 0 && toEye.sqrMagnitude() > 1 &&
           Vector3D::Cross(ahead, toEye).sqrMagnitude() < ahead.sqrMagnitude();
}

bool NameCovers::Hide(const SkyObject& object) const {
    constexpr double LowestHeight = 0.02;  // sine of the angle above the horizon
    if (hasHorizon_ && Vector3D::Dot(object.position.normalized(), zenith_) < LowestHeight)
        return true;
    const Vector3D eye = viewer_->Position(), way = object.position - eye;
    // Meets knows a line without an end, so the distances must show that the body isn't farther
    // than the object. Squares compare the same way without roots. An object never hides itself.
    return std::ranges::any_of(bodies_, [&](const Cover& cover) {
        return cover.object != &object &&
               (cover.object->position - eye).sqrMagnitude() <= way.sqrMagnitude() &&
               cover.Meets(eye, way);
    });
}

Vector3D NameCovers::WayTo(double x, double y) const {
    // The way across one pixel at distance 1 before the camera. With a height of 1000 and a Tan of
    // 0.5 it is 0.001, so the upper edge lies 0.5 along Up. The result isn't normalized; its users
    // need just its direction.
    const double unit = 2 * viewer_->Tan() / Engine::Screen::Height();
    return viewer_->Forward() + (x - Engine::Screen::Width() / 2.0) * unit * viewer_->Right() +
           (y - Engine::Screen::Height() / 2.0) * unit * viewer_->Up();
}

bool NameCovers::Touch(Vector2 middle, Vector2 size) const {
    // Screen y grows upwards, so this is the middle of the name's lower edge, the first part to
    // sink into level ground.
    if (hasHorizon_ && Vector3D::Dot(WayTo(middle.x, middle.y - size.y / 2), zenith_) < 0)
        return true;
    const auto isTouched = [&](const Cover& cover) {
        return IsTouched(cover, middle - size / 2, middle + size / 2);
    };
    return std::ranges::any_of(bodies_, isTouched) || std::ranges::any_of(thin_, isTouched);
}

bool NameCovers::IsTouched(const Cover& cover, Vector2 low, Vector2 high) const {
    const Vector3D eye = viewer_->Position();
    const Vector3D middle =
        FastWorldToScreenPoint(cover.middle - eye, viewer_->Rotation(), viewer_->Tan());
    const auto meets = [&](double x, double y) { return cover.Meets(eye, WayTo(x, y)); };
    // A middle that isn't in front of the camera has no usable place on the screen for the
    // clamping below.
    if (middle.z <= 0)
        return false;
    // Clamping gives the point of the name nearest to the cover's middle, or the middle itself
    // when it lies inside the name. For a round cover this one is the likeliest to hit.
    if (meets(std::clamp<double>(middle.x, low.x, high.x),
              std::clamp<double>(middle.y, low.y, high.y)))
        return true;
    // What isn't round may lie elsewhere below the name.
    constexpr int Steps = 4;
    // Five points on each of the lower and upper edges: a name from x = 100 to 180 is tested at
    // 100, 120, 140, 160 and 180.
    for (int i = 0; i <= Steps; ++i) {
        const double x = std::lerp(low.x, high.x, float(i) / Steps);
        if (meets(x, low.y) || meets(x, high.y))
            return true;
    }
    return false;
}

}  // namespace Corvane::Kelvara2
