/*
 * Keeps the path of objects that the camera follows, from the selected one at the front to wider
 * surroundings at the back. The followed entry is the last one: a step outwards appends, a step
 * inwards removes. Each change goes through `SetFollowed`, which remembers the entry before, and
 * most are told through `followedChanged_`. For a spacecraft, the second entry is exchanged when
 * it passes from one body to another.
 */
#include "app/core/viewer/FollowStages.h"

#include <algorithm>
#include <utility>

#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "sky/model/BodyId.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;

namespace {

// How near a spacecraft belongs to a body, in radii of that where it was until now
constexpr double ReachOnLeaving = 10, ReachOnArrival = 20;
// A margin of a fifth, so that a spacecraft near the edge of the reach doesn't count as gone.
constexpr double LeavingFactor = 1.2;

double RealDistance(const SkyObject& a, const SkyObject& b) {
    return Vector3D::Distance(a.realPosition, b.realPosition);
}

/// As far as a body's moons, at least `radius`.
double Reach(const SolarObject& body, double radius) {
    // Takes the last moon as the outermost, and so relies on the order of `GetMoons`.
    const std::vector<SolarObject*>& moons = SkyCore::solar->GetMoons(&body);
    return moons.empty() ? radius : std::max(radius, RealDistance(*moons.back(), body));
}

/// The next body outwards; null for the Sun.
SolarObject* OuterBody(SolarObject& body) {
    const SolarScript& solar = *SkyCore::solar;
    SolarObject* parent = solar.GetParentSolarObject(&body, -1);
    // Only members of the Pluto system need special steps. Pluto skips the system and goes to what
    // lies around it, Charon goes to the first body in the system's list, and the others go to the
    // system itself.
    if (!parent || parent->type() != SkyObjectType::Planet ||
        parent->id != Sky::BodyId::PlutoSystem)
        return parent;
    if (body.id == Sky::BodyId::Pluto)
        return solar.GetParentSolarObject(parent, -1);
    if (body.id == Sky::BodyId::Charon) {
        const std::vector<SolarObject*>& moons = solar.GetMoons(parent);
        return moons.empty() ? nullptr : moons.front();
    }
    return parent;
}

}  // namespace

int FollowStages::StageOf(const FollowEntry& entry) const {
    // Entries are compared as pointers: another entry with the same object and tag isn't found and
    // gives -1.
    const auto found = std::find(entries_.begin(), entries_.end(), entry);
    return found == entries_.end() ? -1 : static_cast<int>(found - entries_.begin());
}

void FollowStages::SetFollowed(FollowEntry entry) {
    previous_ = std::exchange(followed_, std::move(entry));
}

void FollowStages::Add(SkyObject* object, const std::string& tag, bool onSelection) {
    // A new selection begins a new path; otherwise the entry goes on at the outer end.
    if (onSelection)
        entries_.clear();
    SetFollowed(std::make_shared<TaggedSkyObject>(object, tag));
    entries_.push_back(followed_);
    followedChanged_(onSelection);
}

void FollowStages::Reset() {
    if (entries_.empty())
        return;
    entries_.resize(1);
    // Unlike the other steps, this one doesn't call `followedChanged_`.
    SetFollowed(entries_.front());
}

void FollowStages::StageInwards() {
    if (entries_.size() < 2)
        return;
    SetFollowed(entries_[entries_.size() - 2]);
    // Told before the entry is removed, so that `StageOf` still finds the stage being left. Going
    // from stage 2 to 1, the listener can see both numbers; afterwards the old one would give -1.
    followedChanged_(false);
    entries_.pop_back();
}

void FollowStages::StageOutwards() {
    auto* body = dynamic_cast<SolarObject*>(FollowedObject());
    const std::string tag = followed_ ? followed_->Tag : "";
    // Nothing followed, or an object that isn't a `SolarObject`, leads straight to the Sun with
    // the tag Star.
    if (!body) {
        Add(Objects::sun(), TaggedSkyObject::Star, false);
    } else if (SolarObject* parent = OuterBody(*body)) {
        // As long as there is an outer body, it comes next. After that the Sun is added again
        // under other tags, Solar and then Star, where the path ends. Solar is left out when the
        // Sun itself is selected.
        Add(parent, TaggedSkyObject::Base, false);
    } else if (tag == TaggedSkyObject::Star) {
        return;
    } else if (tag != TaggedSkyObject::Solar && body->type() == SkyObjectType::Planet &&
               SkyCore::selection->SelectedObject() != Objects::sun()) {
        Add(Objects::sun(), TaggedSkyObject::Solar, false);
    } else {
        Add(Objects::sun(), TaggedSkyObject::Star, false);
    }
}

void FollowStages::FollowParentOfMission() {
    auto* mission = dynamic_cast<SolarObject*>(SkyCore::selection->SelectedObject());
    // Index 1 holds the body around the mission, so there must be at least one step outwards.
    if (!mission || mission->type() != SkyObjectType::Mission || entries_.size() < 2)
        return;
    auto* old = dynamic_cast<SolarObject*>(entries_[1]->SkyObj);
    SolarObject* parent = SkyCore::solar->GetParentSolarObject(mission, -1);
    if (!old || !parent || old == parent)
        return;

    const double radius = old->SurfaceRadiusAtMaximalZoom();
    // For a body of radius 1000 without moons, the mission has left beyond 1.2 × 10 × 1000 =
    // 12000. It arrives at the new parent within 20 × 1000 = 20000.
    const bool hasLeft =
        RealDistance(*mission, *old) > LeavingFactor * Reach(*old, ReachOnLeaving * radius);
    if (hasLeft && SkyCore::solar->GetParentSolarObject(old, -1) == parent) {
        // With two entries the old body is the followed one, so its parent has to take over before
        // it is erased. In a longer path the followed entry lies further out and stays.
        if (entries_.size() == 2)
            Add(parent, TaggedSkyObject::Auto, false);
        // The entry at 1 is about to go; `previous_` moves to the mission, so that it still names
        // a stage of the path.
        if (previous_ == entries_[1])
            previous_ = entries_[0];
        entries_.erase(entries_.begin() + 1);
    } else if (RealDistance(*mission, *parent) < Reach(*parent, ReachOnArrival * radius)) {
        // The new body goes in before the old one is erased, so during the report `StageOf` finds
        // both, the old one at 2.
        entries_.insert(entries_.begin() + 1,
                        std::make_shared<TaggedSkyObject>(parent, TaggedSkyObject::Base));
        if (entries_.size() == 3) {
            SetFollowed(entries_[1]);
            followedChanged_(false);
        }
        entries_.erase(entries_.begin() + 2);
    }
}

}  // namespace Corvane::Kelvara2
