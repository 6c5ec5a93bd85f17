#include "sky/missions/MissionSolarObject.h"

#include <algorithm>

#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/MergeEllipseBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/Utils.h"
#include "sky/missions/OrbitBuilder.h"
#include "sky/model/Objects.h"

namespace Corvane::Sky {

namespace {

// Longitude and latitude in degrees, Earth radii from the centre
constexpr MathLib::Vector3D DefaultLaunchSite{-80.5, 28.5, 1};
constexpr int PlesetskLike = 1;  // the launch site whose rockets fly into steep orbits
constexpr double SteepInclination = 56.1;

double BodyRadiusKm(int32_t id) {
    switch (id) {
        case 199600801:
        case 200400601:
            return 0.5;
        case 200400603:
            return 0.09;
        case 201605501:
        case 201407601:
            return 5;
        default:
            return 10;
    }
}

}  // namespace

MissionSolarObject::MissionSolarObject(int32_t id, const std::string& name,
                                       std::shared_ptr<BaseSolarObject> baseObject)
    : SolarObject(id, SkyObjectType::Mission, name, std::move(baseObject), false) {
    MinAllowablePixelSize = 8 * Utils::PixelScale();
    if (id == 201605501 || id == 201407601)
        modelRadius = 0.01f;
}

MissionSolarObject::MissionSolarObject(int32_t id, const std::string& name,
                                       std::shared_ptr<BaseSolarObject> baseObject,
                                       int32_t launchSiteID, double launchTimeJD)
    : MissionSolarObject(id, name, std::move(baseObject)) {
    LaunchSiteID = launchSiteID;
    LaunchTimeJD = launchTimeJD;
    BuildOrbits();
}

std::unique_ptr<MissionSolarObject> MissionSolarObject::CreateFromMissionData(
    const MissionData& mission) {
    if (!mission.OrbitData)
        throw Engine::ArgumentError(mission.name + " has no orbit");
    const auto maker = OrbitBuilder::Makers().find(mission.OrbitData->Kind);
    if (maker == OrbitBuilder::Makers().end())
        throw Engine::ArgumentError("No orbit builder for " + mission.name);

    auto object = std::make_unique<MissionSolarObject>(
        mission.id, mission.name,
        std::make_shared<BaseSolarObject>(mission.name, BodyRadiusKm(mission.id)));
    SolarObject* parent = Objects::Instance().FindSolarObjectById(mission.OrbitData->ParentID);
    object->baseObject->SetOrbits(maker->second()->CreateOrbits(*object, mission, parent));
    const auto& orbits = object->baseObject->orbits();
    const auto resting = std::find_if(orbits.begin(), orbits.end(), [](const auto& orbit) {
        return orbit->orbitType == SolarOrbit::Stationary;
    });
    if (resting != orbits.end())
        object->StationaryOrbit = resting->get();

    object->SetLaunchJD(mission.launchJD);
    // An end that the builder set stays.
    if (std::isinf(object->StopJD()))
        object->SetStopJD(mission.stopJD);
    return object;
}

void MissionSolarObject::BuildOrbits() {
    using namespace Astronomy;
    BaseSolarObject& earth = *Objects::earth()->baseObject;
    const SolarOrbit::BodyPtr& earthBody = earth.orbits().at(0)->bodyMath;
    SolarOrbit& first = *baseObject->orbits().at(0);
    const double mergeJD = LaunchTimeJD + LaunchBodyMath::LT;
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
    const double inclination = LaunchSiteID == PlesetskLike ? SteepInclination : 0;
    const auto launch =
        segment(" launch",
                std::make_shared<LaunchBodyMath>(earthBody, nullptr, LaunchTimeJD, mergeJD,
                                                 DefaultLaunchSite, inclination),
                false, LaunchTimeJD, mergeJD);
    const auto merge = segment(" merge",
                               std::make_shared<MergeEllipseBodyMath>(
                                   earthBody, launch->bodyMath, first.bodyMath, mergeJD, finishJD),
                               first.regularOrbit, mergeJD, finishJD);
    baseObject->InsertOrbit(merge);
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

double MissionSolarObject::StopJD() const {
    const SolarOrbit& last = *baseObject->orbits().back();
    return std::min(last.finishJD, last.bodyMath->MaxValidDate());
}

void MissionSolarObject::SetStopJD(double JD) {
    SolarOrbit& last = *baseObject->orbits().back();
    last.finishJD = std::min(last.finishJD, JD);
}

std::string MissionSolarObject::tag() {
    return id == 0 ? "Santa" : idString;
}

bool MissionSolarObject::IsStationaryMission() {
    return StationaryOrbit && tag() != "199600801";
}

}  // namespace Corvane::Sky
