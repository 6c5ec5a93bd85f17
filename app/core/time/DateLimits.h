#pragma once

#include "sky/model/TimeManager.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

/// The Julian dates between which an object can be seen: those of its flight for a spacecraft, all
/// of the clock for anything else and for null.
struct DateLimits {
    explicit DateLimits(const Sky::SkyObject* object);

    double from = Sky::TimeManager::FromJD, to = Sky::TimeManager::ToJD;
};

}  // namespace Corvane::Kelvara2
