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
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    const DateLimits limits(object);
    const double jd = TargetJD(object);
    // Setting a date ends now mode, but a clock that follows the present and is sent there goes on.
    const bool isPresent = clock.NowMode() && (mode_ == SelectionMode::Now || jd == clock.JD());
    clock.SetJDAndLimits(jd, limits.from, limits.to);
    if (isPresent && clock.JD() == jd)
        clock.SetNowMode(true);
}

std::string SelectTime::Log() const {
    constexpr std::array Names = {"Nothing", "Exact", "Now", "ExactOrNothing"};
    return fmt::format("{}, jd = {}", Names[static_cast<size_t>(mode_)], jd1_);
}

size_t SelectTime::GetHashCode() const {
    return std::hash<int>()(static_cast<int>(mode_)) ^ std::hash<double>()(jd1_);
}

}  // namespace Corvane::Kelvara2
