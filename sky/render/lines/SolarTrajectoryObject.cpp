/*
 * Answers what a trajectory line needs to know about a solar system object: where it is relative
 * to the line's parent, where that parent stands for the viewer, and how long and large the orbit
 * is. The parent is the chosen one or else the object's own at the shown date, and positions,
 * focus and reference body all follow from it. Period and size are taken from the reference body,
 * whose last answer is kept for one date. The hooks at the end give such a source to objects that
 * have none.
 */
#include "sky/render/lines/SolarTrajectoryObject.h"

#include <algorithm>

#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/trajectories/OrbitTrajectoryObject.h"
#include "sky/render/trajectories/TrajectoryManager.h"

namespace Corvane::Sky {

using MathLib::Vector3D;

namespace {

constexpr double NearestShare = 0.01;  // of the way to the object, for the near plane
constexpr double FarthestNear = 50;

double OrbitScale(const BaseSolarObject& body) {
    return body.OrbitLocalMultiplier * body.OrbitGlobalMultiplier;
}

bool IsSatellite(const SolarObject& object) {
    return object.type() == SkyObjectType::Satellite;
}

}  // namespace

// Lines are looked up by the address of their source, so the manager has to drop this one before
// the address becomes invalid.
SolarTrajectoryObject::~SolarTrajectoryObject() {
    TrajectoryManager::Forget(*this);
}

SolarOrbit* SolarTrajectoryObject::TrajectoryOrbit(double JD) {
    return &solar->baseObject->OrbitByJD(JD);
}

// Both remembered answers depend on the chosen parent, so a new choice makes them stale even for
// the same date.
void SolarTrajectoryObject::SetTrajectoryParent(BaseSolarObject* parent) {
    userParent_ = parent;
    Forget();
}

void SolarTrajectoryObject::Forget() {
    reference_ = {};
    period_ = {};
}

BaseSolarObject* SolarTrajectoryObject::TrajectoryParent() {
    return userParent_ ? userParent_ : solar->baseObject->Parent(ShownJD());
}

// The body's position is relative to its own parent at JD. If the line has another parent, the way
// leads through the Sun's frame: add the own parent's heliocentric position, then subtract that of
// the line's parent. A null parent on either side stands for the origin of that frame, and its
// step is left out.
Vector3D SolarTrajectoryObject::TrajectoryPosition(double JD, bool scaled) {
    BaseSolarObject& body = *solar->baseObject;
    Vector3D position = body.GetEclipticPosition(JD);
    // Only the body's own orbit is stretched here; the parents' positions below get the flag and
    // come back scaled themselves.
    if (scaled)
        position *= OrbitScale(body);
    BaseSolarObject* own = body.Parent(JD);
    BaseSolarObject* parent = TrajectoryParent();
    if (own == parent)
        return position;
    if (own)
        position += own->GetHeliocentricEclipticPosition(JD, scaled);
    if (parent)
        position -= parent->GetHeliocentricEclipticPosition(JD, scaled);
    return position;
}

// The result is relative to the viewer's zero point. In the scaled view with a tracked solar
// object, that object's scaled position at the shown date takes its place, whatever JD is asked
// for. Without a parent the focus is the heliocentric origin, hence -zero.
Vector3D SolarTrajectoryObject::TrajectoryFocus(double JD, IViewer& viewer, bool scaled) {
    Vector3D zero = viewer.ZeroPoint();
    const auto* tracked = scaled ? dynamic_cast<SolarObject*>(viewer.TrackedObject()) : nullptr;
    if (tracked)
        zero = tracked->baseObject->GetHeliocentricEclipticPosition(ShownJD(), true);
    BaseSolarObject* parent = TrajectoryParent();
    return parent ? parent->GetHeliocentricEclipticPosition(JD, scaled) - zero : -zero;
}

BaseSolarObject* SolarTrajectoryObject::ReferenceObject(double JD) {
    BaseSolarObject* body = solar->baseObject.get();
    if (IsSatellite(*solar) || (solar->type() != SkyObjectType::Mission && !userParent_))
        return body;
    // The null check matters, as an empty memory also has a date, 0.
    if (reference_.value && reference_.JD == JD)
        return reference_.value;
    const BaseSolarObject* lineParent = TrajectoryParent();
    const SolarObject* sun = Objects::sun();
    // Climbs until the next parent is the line's parent or the Sun. For a moon whose line is drawn
    // around the Sun, the first parent is its planet, so the climb goes on to the planet and stops
    // there: the line has the planet's period and size. If the ancestors run out first, the
    // topmost one is the answer.
    while (BaseSolarObject* parent = body->Parent(JD)) {
        if (parent == lineParent || (sun && parent == sun->baseObject.get()))
            break;
        body = parent;
    }
    reference_ = {JD, body};
    return body;
}

double SolarTrajectoryObject::TrajectoryPeriod(double JD) {
    BaseSolarObject& body = *solar->baseObject;
    // With a single orbit and no chosen parent the orbit itself knows the period, so neither the
    // reference body nor the memory is needed.
    if (body.orbits().size() == 1 && !userParent_)
        return std::min(body.orbits().front()->orbit->OrbitPeriod(JD), Trajectory::MaxPeriod);
    if (period_.JD != JD)
        period_ = {JD, std::min(ReferenceObject(JD)->Period(JD), Trajectory::MaxPeriod)};
    return period_.value;
}

double SolarTrajectoryObject::TrajectorySize(double JD, bool scaled) {
    BaseSolarObject& body = *ReferenceObject(JD);
    // The multipliers must be those of the reference body, as it is that body's orbit which is
    // measured.
    const double size = body.OrbitSize(JD) * (scaled ? OrbitScale(body) : 1);
    return std::min(size, Trajectory::MaxSize);
}

double SolarTrajectoryObject::TrajectoryObjectSize(bool scaled) {
    return solar->SurfaceRadiusAtMaximalZoom() * (scaled ? solar->currentRadiusScale : 1);
}

void SolarTrajectoryObject::TrajectoryLocalNearFar(const Vector3D& objectPos, double JD,
                                                   IViewer& viewer, double& near,
                                                   double& farmnear) {
    // In these cases the planes come from the object itself and not from the extent of its orbit.
    if (InfoState::Current().infoFade < 0.5f || SkyCoreBase::ProjectionHighQuality() ||
        solar->type() == SkyObjectType::Mission || solar->IsMoon || solar->tag() == "Moon") {
        solar->GetLocalNearFar(JD, viewer, near, farmnear, true);
        return;
    }
    const double toObject = Vector3D::Distance(objectPos, viewer.Position());
    const double toFocus =
        Vector3D::Distance(TrajectoryFocus(JD, viewer, false), viewer.Position());
    const double size = TrajectorySize(JD, false);
    // Outside the orbit's sphere the nearest part of the line is toFocus - size away; inside it
    // the line may pass close by, so the viewer's own near plane counts. With toObject 1000,
    // toFocus 300 and size 260, near is the larger of 10 and 40, so 40, and farmnear, the depth
    // beyond near, is at most 300 + 260 - 40 = 520.
    const double nearest = toFocus > size ? toFocus - size : viewer.Near();
    near = std::min(std::max(toObject * NearestShare, nearest), FarthestNear);
    farmnear = std::min(viewer.FarMNear(), toFocus + size - near);
}

void InstallTrajectoryHooks() {
    const auto make = [](SolarObject& object) {
        return std::make_unique<SolarTrajectoryObject>(object);
    };
    SkyCoreBase& hooks = SkyCoreBase::Instance();
    hooks.MakeTrajectoryObject = make;
    hooks.MakeOrbitTrajectoryObject = [](Astronomy::OrbitCache& orbit, double radius) {
        return std::make_unique<OrbitTrajectoryObject>(orbit, radius);
    };
    // A source without a line for this viewer is passed over.
    hooks.SetTrajectoryScale = [](ITrajectoryObject& source, IViewer& viewer, float scale) {
        if (Trajectory* line = TrajectoryManager::Instance().GetTrajectory(&source, &viewer))
            line->SetTransformScale(scale);
    };
    // Objects that already have a source keep it, along with its chosen parent, when the hooks are
    // installed again.
    const auto addTo = [&](auto& objects) {
        for (auto* object : objects)
            if (object && !object->TrajectoryObject)
                object->TrajectoryObject = make(*object);
    };
    Objects& all = Objects::Instance();
    addTo(all.solarObjects);
    addTo(all.missionObjects);
    addTo(all.satellitesObj);
}

}  // namespace Corvane::Sky
