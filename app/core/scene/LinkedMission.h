#pragma once

#include "app/core/selection/SelectTime.h"

namespace Corvane::Sky {
class MissionSolarObject;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// A spacecraft, the body from which people come to it, and the date at which it was there.
struct LinkedMission {
    Sky::MissionSolarObject* Mission;
    Sky::SolarObject* LinkedObject;
    Kelvara2::SelectTime SelectTime;
};

}  // namespace Corvane::Kelvara2
