/*
 * Finds a body's place and orientation at a date from its chain of segments. Each query first
 * picks a segment; positions then add up through the parents as far as the body that has none, and
 * a frame without a turn of its own is derived from two nearby positions. The segment found last
 * and the last position are remembered, so even queries change the object, and whatever alters the
 * chain must drop what no longer holds.
 */
#include "sky/model/BaseSolarObject.h"

#include <fmt/format.h>

#include <cmath>
#include <limits>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/SatelliteBodyMath.h"
#include "astronomy/motion/StationaryBodyMath.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

// NaN differs from every date, itself included, so the comparison with the remembered date fails
// and the position is computed anew.
constexpr double NoDate = std::numeric_limits<double>::quiet_NaN();

/// Whether the frame of a flight keeps its "up" away from the parent.
bool FixedRotationOrbit(const SolarOrbit& orbit) {
    Astronomy::IBodyMath* body = orbit.bodyMath.get();
    return dynamic_cast<Astronomy::StationaryBodyMath*>(body) ||
           dynamic_cast<Astronomy::SatelliteBodyMath*>(body) ||
           dynamic_cast<Astronomy::DynamicEllipseBodyMath*>(body);
}

/// How a body moves against another one: directions of its flight and away from the other.
struct Flight {
    // Uses unscaled positions, so the display multipliers can't bend the directions. `from` and
    // `to` must differ, or there is no direction of flight; without a parent the offset is the
    // position itself.
    Flight(BaseSolarObject& body, BaseSolarObject* parent, double from, double to) {
        const auto offset = [&](double JD) {
            const Vector3D p = body.GetHeliocentricEclipticPosition(JD, false);
            return parent ? p - parent->GetHeliocentricEclipticPosition(JD, false) : p;
        };
        const Vector3D r = offset(from);
        forward = (offset(to) - r).normalized();
        up = r.normalized();
    }
    /// Looks along the flight; up is away from the parent as far as that allows.
    QuaternionD AlongFlight() const {
        // Taking away the part of `up` that lies along the flight makes the two perpendicular,
        // while `forward` stays exact.
        const double share = Vector3D::Dot(forward, up);
        return QuaternionD::LookRotation(forward, (up - share * forward).normalized());
    }
    /// Up is exactly away from the parent.
    QuaternionD Upright() const {
        const double share = Vector3D::Dot(forward, up);
        return QuaternionD::LookRotation((forward - share * up).normalized(), up);
    }
    Vector3D forward, up;
};

}  // namespace

BaseSolarObject::BaseSolarObject(std::string name, double radiusKm)
    : Name(std::move(name)),
      Radius(radiusKm * Astronomy::AstroConstants::EarthRadiusKMInverse),
      lastPositionJD_(NoDate) {}

BaseSolarObject::BaseSolarObject(std::string name, std::vector<OrbitPtr> orbits, double radiusKm)
    : BaseSolarObject(std::move(name), radiusKm) {
    orbits_ = std::move(orbits);
}

BaseSolarObject::BaseSolarObject(std::string name, OrbitPtr orbit, double radiusKm)
    : BaseSolarObject(std::move(name), std::vector{std::move(orbit)}, radiusKm) {}

BaseSolarObject::BaseSolarObject(std::string name, SolarOrbit::BodyPtr body,
                                 BaseSolarObject* parent, double radiusKm, bool isRegular,
                                 double accuracy)
    : BaseSolarObject(
          name, std::make_shared<SolarOrbit>(name, parent, std::move(body), isRegular, accuracy),
          radiusKm) {}

void BaseSolarObject::SetOrbits(std::vector<OrbitPtr> orbits) {
    orbits_ = std::move(orbits);
    // A raw pointer into the old chain, whose segments may just have been destroyed.
    currentOrbit_ = nullptr;
    ForgetPosition();
}

void BaseSolarObject::InsertOrbit(OrbitPtr orbit) {
    // The existing segments stay alive, so currentOrbit_ remains valid here; only the position is
    // dropped.
    orbits_.insert(orbits_.begin(), std::move(orbit));
    ForgetPosition();
}

// Keeps nothing of the later segments, and throws when there is no first one. The event comes
// last, so that listeners already see the new chain.
void BaseSolarObject::ChangeBody(SolarOrbit::BodyPtr body) {
    const OrbitPtr old = orbits_.at(0);
    SetOrbits({std::make_shared<SolarOrbit>(old->name, old->parent, std::move(body),
                                            old->regularOrbit, old->orbit->Accuracy())});
    OrbitsNeedToUpdate.Raise();
}

void BaseSolarObject::ForgetPosition() {
    lastPositionJD_ = NoDate;
}

// In a gap the answer depends on earlier calls. With segments 0 to 10 and 20 to 30, the date 14
// gives the second one if 25 was asked for before, but the first one on a fresh object, as it is 4
// days away and not 6.
SolarOrbit& BaseSolarObject::OrbitByJD(double JD) {
    if (orbits_.empty())
        throw Engine::IndexError("BaseSolarObject " + Name + " has no segments");
    if (const SolarOrbit* found = FindOrbit(JD))
        currentOrbit_ = const_cast<SolarOrbit*>(found);
    else if (!currentOrbit_)
        currentOrbit_ = &NearestOrbit(JD);
    return *currentOrbit_;
}

// The first segment also covers all dates before it and the last one all dates after it, so a
// chain of one never has a gap. Needs a chain that isn't empty; the callers check that.
const SolarOrbit* BaseSolarObject::FindOrbit(double JD) const {
    if (JD < orbits_.front()->finishJD)
        return orbits_.front().get();
    if (JD >= orbits_.back()->startJD)
        return orbits_.back().get();
    for (const OrbitPtr& orbit : orbits_)
        if (orbit->IsInside(JD))
            return orbit.get();
    return nullptr;
}

SolarOrbit& BaseSolarObject::NearestOrbit(double JD) const {
    // Days to the nearer end of the segment, negative inside it. On a tie the earlier segment
    // wins.
    const auto gap = [&](const OrbitPtr& orbit) {
        return std::max(orbit->startJD - JD, JD - orbit->finishJD);
    };
    return **std::min_element(orbits_.begin(), orbits_.end(),
                              [&](const auto& a, const auto& b) { return gap(a) < gap(b); });
}

// Unlike `OrbitByJD` it neither throws on an empty chain nor changes the segment found last.
int BaseSolarObject::OrbitIndexByJD(double JD) const {
    const SolarOrbit* found = orbits_.empty() ? nullptr : FindOrbit(JD);
    for (size_t i = 0; i < orbits_.size(); ++i)
        if (orbits_[i].get() == found)
            return static_cast<int>(i);
    Engine::Log::Error(
        fmt::format("BaseSolarObject.OrbitIndexByJD error for {}, jd = {}", Name, JD));
    return -1;
}

std::string BaseSolarObject::ParentName(double JD) {
    const BaseSolarObject* parent = Parent(JD);
    return parent ? parent->Name : std::string();
}

std::vector<BaseSolarObject*> BaseSolarObject::AllParents() const {
    std::vector<BaseSolarObject*> parents;
    for (const OrbitPtr& orbit : orbits_)
        parents.push_back(orbit->parent);
    return parents;
}

double BaseSolarObject::Period(double JD) {
    return OrbitByJD(JD).orbit->OrbitPeriod(JD);
}

double BaseSolarObject::OrbitSize(double JD) {
    return OrbitByJD(JD).orbit->OrbitSize(JD);
}

double BaseSolarObject::SpinPeriod(double JD) {
    const SolarOrbit& orbit = OrbitByJD(JD);
    const double period = orbit.bodyMath->RotationPeriod();
    // An infinite or NaN rotation period counts as no rotation, too.
    return orbit.bodyMath->HasRotation() && std::isfinite(period) ? period
                                                                  : orbit.orbit->OrbitPeriod(JD);
}

Vector3D BaseSolarObject::GetEclipticPosition(double JD) {
    return OrbitByJD(JD).orbit->GetPositionFromCache(JD);
}

Vector3D BaseSolarObject::GetHeliocentricEclipticPosition(double JD, bool scaled) {
    const SolarOrbit& orbit = OrbitByJD(JD);
    // A flight rests where it ended, and in a gap where its segment ends.
    if (JD > orbit.finishJD)
        JD = orbit.finishJD;
    else if (JD < orbit.startJD && &orbit != orbits_.front().get())
        JD = orbit.startJD;

    // The key is the date after it was held to the segment, so all dates after the end of a flight
    // share one result. A change inside a segment doesn't alter the key; hence `ForgetPosition`.
    if (JD != lastPositionJD_) {
        const Vector3D local = orbit.orbit->GetPositionFromCache(JD);
        lastLocalPosition_ = lastPosition_ = local;
        // The parent is asked for the held date as well, so a finished flight doesn't drift along
        // with it.
        if (orbit.parent)
            lastPosition_ += orbit.parent->GetHeliocentricEclipticPosition(JD, false);
        lastPositionJD_ = JD;
    }
    if (!scaled)
        return lastPosition_;
    // Only the offset from the parent is scaled here; the parent applies its own multipliers. With
    // 0.5 and 1, a moon 60 radii away is shown at 30.
    const Vector3D local = lastLocalPosition_ * OrbitLocalMultiplier * OrbitGlobalMultiplier;
    return orbit.parent ? local + orbit.parent->GetHeliocentricEclipticPosition(JD, true) : local;
}

Vector3D BaseSolarObject::GetPosition(double JD, const Vector3D& zeroPoint) {
    return GetHeliocentricEclipticPosition(JD, true) - zeroPoint;
}

QuaternionD BaseSolarObject::GetLocalRotation(double JD) {
    const SolarOrbit& orbit = OrbitByJD(JD);
    // At most 0.001 days, and less on short orbits: a period of 0.06 days gives 0.00006, about 5
    // seconds, so the chord stays close to the direction of flight.
    const double step = std::min(0.001, Period(JD) / 1000);
    double from = JD, to = JD + step;
    // Past the end the body rests and two equal positions would give no direction, so the last
    // step before the end is used.
    if (to > orbit.finishJD) {
        from = orbit.finishJD - step;
        to = orbit.finishJD;
    }
    // A rotation of the segment's own takes precedence over the derived frames and is not blended.
    if (orbit.GetSelfRotation)
        return orbit.GetSelfRotation(from);
    const Flight flight(*this, orbit.parent, from, to);
    if (FixedRotationOrbit(orbit))
        return flight.Upright();
    return BlendAtEnds(orbit, JD, flight.AlongFlight(), from, to);
}

// The neighbour's share is 1 at the boundary and falls to 0 at the edge of the window. A segment
// of 4 days has a window of 0.4, so 0.1 days after its start the weight is 0.75.
QuaternionD BaseSolarObject::BlendAtEnds(const SolarOrbit& orbit, double JD,
                                         const QuaternionD& rotation, double from, double to) {
    const auto at = std::find_if(orbits_.begin(), orbits_.end(),
                                 [&](const OrbitPtr& o) { return o.get() == &orbit; });
    const double window = std::min(1.0, 0.1 * std::min(orbit.finishJD - orbit.startJD, 365.0));
    const SolarOrbit* neighbour = nullptr;
    double boundary = 0, weight = 0;
    if (at != orbits_.end() && at != orbits_.begin() && JD - orbit.startJD < window) {
        neighbour = std::prev(at)->get();
        boundary = neighbour->finishJD;
        weight = 1 - (JD - orbit.startJD) / window;
    } else if (at != orbits_.end() && std::next(at) != orbits_.end() &&
               orbit.finishJD - JD < window) {
        neighbour = std::next(at)->get();
        boundary = neighbour->startJD;
        weight = 1 - (orbit.finishJD - JD) / window;
    }
    // With the same parent on both sides "up" keeps its meaning, so there is nothing to blend.
    if (!neighbour || !neighbour->parent || neighbour->parent == orbit.parent)
        return rotation;
    // In a gap the date lies outside the segment and the weight would exceed 1.
    weight = std::clamp(weight, 0.0, 1.0);

    // A neighbour that keeps its "up" doesn't blend on its own side, so this one must reach that
    // frame completely, taken at the boundary. Otherwise the weight is halved.
    QuaternionD other;
    if (!FixedRotationOrbit(*neighbour)) {
        // Both sides meet half-way.
        weight /= 2;
        other = Flight(*this, neighbour->parent, from, to).Upright();
    } else if (neighbour->GetSelfRotation) {
        other = neighbour->GetSelfRotation(boundary);
    } else {
        other = Flight(*this, neighbour->parent, boundary, boundary + 0.001).Upright();
    }
    return QuaternionD::SlerpAbs(rotation.normalized(), other.normalized(), weight);
}

// Goes up the chain of parents; the outermost turn is applied last.
QuaternionD BaseSolarObject::GetRotationEquatorialToVsop(double JD) {
    BaseSolarObject* parent = Parent(JD);
    const QuaternionD rotation = GetLocalRotation(JD);
    return parent ? parent->GetRotationEquatorialToVsop(JD) * rotation : rotation;
}

// Takes the model of the segment valid at J2000, whatever date is being shown, and throws without
// segments.
std::shared_ptr<Astronomy::BodyMeanEquatorFrame> BaseSolarObject::EquatorFrame() {
    return std::make_shared<Astronomy::BodyMeanEquatorFrame>(
        OrbitByJD(Astronomy::AstroConstants::J2000).bodyMath);
}

}  // namespace Corvane::Sky
