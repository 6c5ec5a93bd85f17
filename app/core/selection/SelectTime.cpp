#include "app/core/selection/SelectTime.h"

#include <fmt/format.h>

#include <array>

#include "app/core/time/KelvaraTimeManager.h"
#include "astronomy/time/TimeUtils.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2 {

using Sky::SkyObject;
using Sky::TimeManager;

double SelectTime::TargetJD(SkyObject*) const {
    const double jd = Sky::ShownJD();
    switch (mode_) {
        case SelectionMode::Exact:
            return jd1_;
        case SelectionMode::Now:
            return TimeUtils::GetNowJD();
        case SelectionMode::ExactOrNothing:
            return jd1_ <= jd && jd <= jd2_ ? jd : jd1_;
        default:
            return jd;
    }
}

void SelectTime::Select(SkyObject* object) const {
    const auto* mission = dynamic_cast<Sky::MissionSolarObject*>(object);
    KelvaraTimeManager::Instance().SetJDAndLimits(
        TargetJD(object), mission ? mission->LaunchJD() : TimeManager::FromJD,
        mission ? mission->StopJD() : TimeManager::ToJD);
}

std::string SelectTime::Log() const {
    constexpr std::array Names = {"Nothing", "Exact", "Now", "ExactOrNothing"};
    return fmt::format("{}, jd = {}", Names[static_cast<size_t>(mode_)], jd1_);
}

size_t SelectTime::GetHashCode() const {
    return std::hash<int>()(static_cast<int>(mode_)) ^ std::hash<double>()(jd1_);
}

}  // namespace Corvane::Kelvara2
