/*
 * Builds spacecraft as solar bodies whose flight is a chain of timed segments, and answers
 * questions about them by date. There are two ways in: CreateFromMissionData lets a builder make
 * the whole chain and hands it to SetFlight, while the Create overloads make one segment from a
 * database row and let BuildOrbits put launch and merge in front. Both end in the orbits of
 * baseObject, which the dates, icon name, height and figures below read. The chain must therefore
 * have a segment before the launch and stop dates are asked for or set.
 */
#include "sky/model/missions/MissionSolarObject.h"

#include <fmt/format.h>

#include <algorithm>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/MergeEllipseBodyMath.h"
#include "astronomy/motion/SatelliteBodyMath.h"
#include "astronomy/motion/StationaryBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "engine/core/Errors.h"
#include "engine/render/Texture2D.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/Objects.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/LaunchSitesProvider.h"
#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

namespace {

enum Craft {
    NearShoemaker = 199600801,
    Rosetta = 200400601,
    Philae = 200400603,
    Hayabusa2 = 201407601,
    OsirisRex = 201605501,
};

double BodyRadiusKm(int32_t id) {
    switch (id) {
        case NearShoemaker:
        case Rosetta:
            return 0.5;
        case Philae:
            return 0.09;
        case OsirisRex:
        case Hayabusa2:
            return 5;
        default:
            return 10;
    }
}

}  // namespace

MissionSolarObject::MissionSolarObject(int32_t id, const std::string& name,
                                       std::shared_ptr<BaseSolarObject> baseObject)
    : SolarObject(id, SkyObjectType::Mission, name, std::move(baseObject), false) {
    if (id == OsirisRex || id == Hayabusa2)
        modelRadius = 0.01f;
}

MissionSolarObject::MissionSolarObject(int32_t id, const std::string& name,
                                       std::shared_ptr<BaseSolarObject> baseObject,
                                       int32_t launchSiteID, double launchTimeJD)
    : MissionSolarObject(id, name, std::move(baseObject)) {
    // BuildOrbits reads the launch site and time, so they are set first. It also needs a segment
    // in baseObject and throws without one.
    LaunchSiteID = launchSiteID;
    LaunchTimeJD = launchTimeJD;
    BuildOrbits();
}

std::unique_ptr<MissionSolarObject> MissionSolarObject::CreateFromMissionData(
    MissionData& mission) {
    if (!mission.OrbitData)
        throw Engine::ArgumentError(mission.name + " has no orbit");
    const auto builder = SkyCoreBase::Instance().GetOrbitBuilder(mission);

    // The craft starts without segments, because the builder needs the object to make them. Until
    // SetFlight has run, LaunchJD and StopJD have nothing to read.
    auto object = std::make_unique<MissionSolarObject>(
        mission.id, mission.name,
        std::make_shared<BaseSolarObject>(mission.name, BodyRadiusKm(mission.id)));
    SolarObject* parent = Objects::Instance().FindSolarObjectById(mission.OrbitData->ParentID);
    if (!parent)
        throw Engine::ArgumentError(
            fmt::format("the body {} that it flies to is missing", mission.OrbitData->ParentID));
    // The builder may change the record's end, which is read afterwards.
    auto segments = builder->CreateOrbits(*object, mission, parent);
    object->SetFlight(std::move(segments), mission);
    return object;
}

void MissionSolarObject::SetFlight(Flight segments, const MissionData& mission) {
    // Found before the segments are moved away, since the vector can't be searched afterwards.
    // Moving the smart pointers leaves the orbits themselves in place, so the raw pointer stays
    // good.
    const auto resting = std::find_if(segments.begin(), segments.end(), [](const auto& orbit) {
        return orbit->orbitType == SolarOrbit::Stationary;
    });
    StationaryOrbit = resting == segments.end() ? nullptr : resting->get();
    baseObject->SetOrbits(std::move(segments));
    // The dates are limits on segments that must already be in baseObject. The record's end is
    // used only when the last segment and its model are both open: a model valid to 2451000 keeps
    // that date.
    SetLaunchJD(mission.launchJD);
    // An end that the builder set stays.
    if (std::isinf(StopJD()))
        SetStopJD(mission.stopJD);
}

void MissionSolarObject::FollowElementsOf(BaseSolarObject& body, const MissionData& mission,
                                          std::function<Flight()> build) {
    // Nothing is built yet; each notice runs `build` and fits the result through SetFlight. The
    // lambda has its own copy of the record, so later changes in the catalogue don't reach it.
    newElements_ = body.OrbitsNeedToUpdate.Add(
        [this, mission, build = std::move(build)] { SetFlight(build(), mission); });
}

namespace {

// Shared by landings and passings, which differ in segment type, regularity and distance. The
// distance counts in radii of the parent from its centre, so 1.5 means half a radius above the
// ground. The constructor called at the end adds launch and merge.
std::unique_ptr<MissionSolarObject> MakeResting(const MissionObject& row, SolarObject& parent,
                                                SolarOrbit::OrbitType type, bool isRegular,
                                                double latitude, double longitude,
                                                double distance) {
    BaseSolarObject& body = *parent.baseObject;
    auto orbit = std::make_shared<SolarOrbit>(
        row.name, &body, type,
        std::make_shared<Astronomy::StationaryBodyMath>(body.OrbitByJD(0).bodyMath, latitude,
                                                        longitude, body.Radius * distance),
        isRegular, 1);
    return std::make_unique<MissionSolarObject>(
        row.id, row.name, std::make_shared<BaseSolarObject>(row.name, std::move(orbit), 10),
        row.launchSiteID, row.launchTime);
}

}  // namespace

std::unique_ptr<MissionSolarObject> MissionSolarObject::Create(const OrbitMissionObject& row,
                                                               SolarObject& parent) {
    using namespace Astronomy;
    BaseSolarObject& body = *parent.baseObject;
    auto ellipse = std::make_shared<Planets::Theories::EllipticalOrbit>(
        AstroConstants::Pericenter(row.semiMajorAxis, row.eccentricity), row.eccentricity,
        row.inclination, row.ascendingNode, row.argOfPericenter, row.meanAnomaly, row.period,
        row.epoch);
    auto model = std::make_shared<BodyMath>(std::move(ellipse), nullptr, BodyMath::EquatorFrame,
                                            body.OrbitByJD(0).bodyMath);
    return std::make_unique<MissionSolarObject>(
        row.id, row.name,
        std::make_shared<BaseSolarObject>(row.name, std::move(model), &body, 10, false, 0),
        row.launchSiteID, row.launchTime);
}

std::unique_ptr<MissionSolarObject> MissionSolarObject::Create(const LandingMissionObject& row,
                                                               SolarObject& parent) {
    // The lift above the surface is the one that HeightAboveGround takes off again.
    return MakeResting(row, parent, SolarOrbit::Stationary, true, row.latitude, row.longitude,
                       OrbitBuilder::MagicStationaryLift);
}

std::unique_ptr<MissionSolarObject> MissionSolarObject::Create(const PassingMissionObject& row,
                                                               SolarObject& parent) {
    return MakeResting(row, parent, SolarOrbit::Passing, false, row.latitude, row.longitude,
                       row.orbit);
}

// Works on the segment that is first at the time of the call, so it must run once per chain: a
// second call would take the launch for the first segment and put another one ahead of it.
void MissionSolarObject::BuildOrbits() {
    using namespace Astronomy;
    BaseSolarObject& earth = *Objects::earth()->baseObject;
    const SolarOrbit::BodyPtr& earthBody = earth.orbits().at(0)->bodyMath;
    SolarOrbit& first = *baseObject->orbits().at(0);
    const double mergeJD = LaunchTimeJD + LaunchBodyMath::LT;
    // The merge lasts at least a day, and longer if the model of the first segment starts later.
    // With a merge date of 2450000.5, a model valid from 2450003 gives 2450003, one valid from
    // 2449990 gives 2450001.5.
    const double finishJD = std::max(mergeJD + 1, first.bodyMath->MinValidDate());
    first.startJD = finishJD;

    const auto segment = [&](const char* suffix, SolarOrbit::BodyPtr body, bool isRegular,
                             double startJD, double endJD) {
        auto orbit =
            std::make_shared<SolarOrbit>(name + suffix, &earth, std::move(body), isRegular, 0);
        orbit->startJD = startJD;
        orbit->finishJD = endJD;
        return orbit;
    };
    const auto launch =
        segment(" launch",
                std::make_shared<LaunchBodyMath>(earthBody, nullptr, LaunchTimeJD, mergeJD,
                                                 LaunchSitesProvider::LonLatAlt(LaunchSiteID),
                                                 OrbitBuilder::LaunchInclination(LaunchSiteID)),
                false, LaunchTimeJD, mergeJD);
    const auto merge = segment(" merge",
                               std::make_shared<MergeEllipseBodyMath>(
                                   earthBody, launch->bodyMath, first.bodyMath, mergeJD, finishJD),
                               first.regularOrbit, mergeJD, finishJD);
    baseObject->InsertOrbit(merge);
    // Launch has to stand ahead of merge, since LaunchJD reads the date from the first segment of
    // the chain.
    baseObject->InsertOrbit(launch);
}

double MissionSolarObject::LaunchJD() const {
    const SolarOrbit& first = *baseObject->orbits().at(0);
    return std::max(first.startJD, first.bodyMath->MinValidDate());
}

void MissionSolarObject::SetLaunchJD(double JD) {
    SolarOrbit& first = *baseObject->orbits().at(0);
    first.startJD = std::max(first.startJD, JD);
}

// Infinite when neither the last segment nor its model has an end, which SetFlight takes as the
// sign to use the record's date.
double MissionSolarObject::StopJD() const {
    const SolarOrbit& last = *baseObject->orbits().back();
    return std::min(last.finishJD, last.bodyMath->MaxValidDate());
}

void MissionSolarObject::SetStopJD(double JD) {
    SolarOrbit& last = *baseObject->orbits().back();
    last.finishJD = std::min(last.finishJD, JD);
}

// Texts

std::string MissionSolarObject::tag() {
    return id == 0 ? "Santa" : idString;
}

std::optional<std::string> MissionSolarObject::Comment() {
    return LaterServices::Current().Localize("MISSION_TYPE_TAG_VALUE_" + tag(), "comment");
}

std::vector<std::string> MissionSolarObject::Search() {
    if (search_.empty()) {
        search_ = {Title()};
        if (const std::string shortTitle = ShortTitle(); shortTitle != search_[0])
            search_.push_back(shortTitle);
        // Comment() wraps a plain string, so there is a value to take; empty texts are removed
        // below.
        search_.push_back(*Comment());
        std::erase(search_, "");
    }
    return search_;
}

Engine::Ref<Engine::Texture2D> MissionSolarObject::Icon() {
    return LoadSearchIcon("Missions/" + name);
}

std::string MissionSolarObject::IconName() {
    // The model is looked up for the segment flown at the shown date. Without one the name falls
    // back on tag(), giving "Missions/Santa" for id 0.
    const SolarOrbit& orbit = baseObject->OrbitByJD(ShownJD());
    const std::string model = ObjectsDB::MissionModelTag(id, orbit).value_or("");
    return "Missions/" + (model.empty() ? tag() : model);
}

float MissionSolarObject::MinAllowablePixelSize() const {
    return 8 * Utils::PixelScale();
}

bool MissionSolarObject::IsStationaryMission() const {
    return StationaryOrbit && id != NearShoemaker;
}

// The motion model decides first. A resting piece has a model except for NearShoemaker, while a
// stationary mission is a dot on its other pieces unless they move by SatelliteBodyMath. Rosetta
// has no model on a spline, nor has a craft on its launch piece.
bool MissionSolarObject::HasModelOn(const SolarOrbit& piece) const {
    using namespace Astronomy;
    const IBodyMath* motion = piece.bodyMath.get();
    if (dynamic_cast<const SatelliteBodyMath*>(motion))
        return true;
    if (dynamic_cast<const StationaryBodyMath*>(motion))
        return id != NearShoemaker;
    const bool sinks = id == Rosetta && dynamic_cast<const TwoPointSplineBodyMath*>(motion);
    return !sinks && !IsStationaryMission() && !dynamic_cast<const LaunchBodyMath*>(motion);
}

namespace {

/// Earth radii. Landing places are drawn a little above the ground: a way that ends there has to
/// come down to nothing as well.
double HeightAboveGround(const SolarOrbit& orbit, double jd) {
    if (!orbit.parent)
        return orbit.bodyMath->GetPosition(jd).magnitude();
    const double ground = orbit.parent->Radius;
    const double lift = ground * (OrbitBuilder::MagicStationaryLift - 1);
    const auto heightAt = [&](double date) {
        return orbit.bodyMath->GetPosition(date).magnitude() - ground;
    };
    const double height = heightAt(jd);
    // An end within a tenth of the lift counts as a landing: with a lift of 0.01 that is an end
    // height between 0.009 and 0.011. The finite date is tested first, so no position is asked for
    // at an infinite one.
    const bool landsHere =
        std::isfinite(orbit.finishJD) && std::abs(heightAt(orbit.finishJD) - lift) < 0.1 * lift;
    // Returning here for heights up to the lift keeps `height - lift` below positive.
    if (orbit.orbitType == SolarOrbit::Stationary || (landsHere && height <= lift))
        return 0;
    if (!landsHere)
        return height;
    const double start = heightAt(orbit.startJD);
    // Stretches the way down so that the start keeps its height and the lift becomes 0. With a
    // lift of 0.01 and a start of 0.51, a height of 0.51 stays 0.51, 0.26 gives 0.25 * 0.51 / 0.5
    // = 0.255, and close to 0.01 the result nears 0.
    return (height - lift) * start / (start - lift);
}

}  // namespace

std::optional<std::string> MissionSolarObject::GetValueForKey(const std::string& key, double JD,
                                                              SkyObject&, INavigator&) {
    using namespace FormatUtils;
    // A written text for this craft goes before a computed figure. Localize gives back the key
    // when it has no text, hence the comparison; for id 0 the period is looked up as
    // "PERIOD_TAG_VALUE_Santa".
    const std::string textKey = key + "_TAG_VALUE_" + tag();
    if (const std::string text = LaterServices::Current().Localize(textKey, "info");
        text != textKey)
        return text;

    const SolarOrbit& orbit = baseObject->OrbitByJD(JD);
    if (key == "LAT" || key == "LON") {
        // Passing segments made from database rows use the same motion model, so the segment's
        // type is checked as well; they give no coordinates.
        const auto* place = dynamic_cast<Astronomy::StationaryBodyMath*>(orbit.bodyMath.get());
        if (orbit.orbitType != SolarOrbit::Stationary || !place)
            return std::nullopt;
        return key == "LAT" ? FormatLonLat(place->Latitude(), "N", "S", 3)
                            : FormatLonLat(place->Longitude(), "E", "W", 3);
    }
    if (key == "PERIOD")
        return FormatPeriod(baseObject->Period(JD));
    if (key == "ELEV")
        return FormatKM(HeightAboveGround(orbit, JD) * Astronomy::AstroConstants::EarthRadiusKM);
    return std::nullopt;
}

}  // namespace Corvane::Sky
