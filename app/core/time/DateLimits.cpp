#include "app/core/time/DateLimits.h"

#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2 {

DateLimits::DateLimits(const Sky::SkyObject* object) {
    if (const auto* mission = dynamic_cast<const Sky::MissionSolarObject*>(object)) {
        from = mission->LaunchJD();
        to = mission->StopJD();
    }
}

}  // namespace Corvane::Kelvara2
