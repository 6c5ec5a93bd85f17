#pragma once

#include "app/core/scene/EventViewParts.h"

namespace Corvane::Sky {
class SolarObject;
}

namespace Corvane::Kelvara2::EventViews {

/// The body that a craft meets, unless the event names more or fewer than the two.
Sky::SolarObject* WorldOf(IShownEvent& event);
/// Of a craft on the ground, or where its way ends.
View ViewOfEnd(Sky::SkyObject* mission, double jd);
/// None for events of other kinds. Landings also stop the clock.
std::optional<View> ViewOfSpacecraft(IShownEvent& event, Sky::SkyObject* object, double jd);

}  // namespace Corvane::Kelvara2::EventViews
