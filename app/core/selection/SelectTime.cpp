#include "app/core/selection/SelectTime.h"

#include <fmt/format.h>

#include <array>

#include "app/core/time/DateLimits.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "astronomy/time/TimeUtils.h"

namespace Corvane::Kelvara2 {

using Sky::SkyObject;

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
    const DateLimits limits(object);
    KelvaraTimeManager::Instance().SetJDAndLimits(TargetJD(object), limits.from, limits.to);
}

std::string SelectTime::Log() const {
    constexpr std::array Names = {"Nothing", "Exact", "Now", "ExactOrNothing"};
    return fmt::format("{}, jd = {}", Names[static_cast<size_t>(mode_)], jd1_);
}

size_t SelectTime::GetHashCode() const {
    return std::hash<int>()(static_cast<int>(mode_)) ^ std::hash<double>()(jd1_);
}

}  // namespace Corvane::Kelvara2
