#pragma once

#include "tools/calendar/Event.h"

namespace Corvane::Calendar {

// Each function computes one group of events, from the first to the last that the calendar has.
// They share nothing and may run side by side.

Events MoonPhases();
Events MoonDistances();
Events Seasons();
Events LunarEclipses();
Events SolarEclipses();
Events Oppositions();
Events Elongations();
/// Meetings of planets, and Mercury and Venus before the Sun.
Events Conjunctions();
/// To the Earth: Venus and Mars.
Events ClosestApproaches();
/// Earth and Mars. Comets belong to the scene's catalogue: see `FlightEvents.h`.
Events Perihelia();

/// The moment (TT) near a date at which the Moon's longitude is this much ahead of the Sun's, in
/// quarters of a turn.
double PhaseNear(double tt, int quarter);
/// Mean new Moons, counted from January 2000.
double MeanNewMoon(int number);

}  // namespace Corvane::Calendar
