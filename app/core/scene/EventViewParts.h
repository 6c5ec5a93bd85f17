#pragma once

#include <initializer_list>
#include <optional>

#include "app/calendar/IShownEvent.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
}

/// What the views of all events are made of. Dates are Julian ones.
namespace Corvane::Kelvara2::EventViews {

constexpr double SecondsOfEvent = 10;  // in which an event passes

/// Where the camera goes for an event. What is missing stays as it is.
struct View {
    std::optional<double> distance{};
    std::optional<MathLib::QuaternionD> rotation{};
    std::optional<double> speed{};  // of time, in days a second
};

bool IsAny(IShownEvent& event, std::initializer_list<EventType> kinds);

/// Heliocentric; zero for all but bodies of the solar system.
MathLib::Vector3D PositionOf(Sky::SkyObject* object, double jd);
MathLib::Vector3D Direction(Sky::SkyObject* from, Sky::SkyObject* to, double jd);
/// The distance at which a radius fills that share of the screen.
double Fill(double radius, double share);

void SetOrreryMode(bool on);
void Select(Sky::SkyObject* object);
/// Follows what the followed object circles.
void GoOutwards();

/// From the side that the Sun lights; 35 degrees are enough to see the border of the night.
MathLib::QuaternionD FromDaySide(Sky::SkyObject* object, double jd, double asideDegrees = 35);
/// For kinds that only name an object: the last view would fit to another one, and an orrery that
/// the last event left behind puts planets side by side.
View ViewOfBody(Sky::SkyObject* object, double jd);

}  // namespace Corvane::Kelvara2::EventViews
