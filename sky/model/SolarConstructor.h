#pragma once

#include <memory>
#include <vector>

#include "sky/model/PlanetSolarObject.h"
#include "sky/model/database/Rows.h"
#include "sky/model/missions/MissionSolarObject.h"

/// Makes live bodies of catalogue rows: it knows which motion model belongs to which planet or
/// moon, and how elements become orbits around the Sun. Main thread.
namespace Corvane::Sky::SolarConstructor {

using BodyPtr = SolarOrbit::BodyPtr;

/// The parent of small bodies. `Objects` sets the scene's Sun here.
void SetBaseSun(std::shared_ptr<BaseSolarObject> sun);
/// Makes a Sun of its own when none was set.
std::shared_ptr<BaseSolarObject> CreateBaseSun();

/// Sun, planets and moons in the order of their table. A row whose id has no motion model is left
/// out, with an error line.
std::vector<std::unique_ptr<PlanetSolarObject>> CreateSolar();

/// For asteroids, dwarf planets and the ninth planet.
BodyPtr CreateBodyMathFromElliptical(const EllipticalObject& row);
BodyPtr CreateCometBodyMath(const EllipticalObject& row);

/// An asteroid, dwarf planet or comet; null for a row of another type.
std::unique_ptr<SolarObject> CreateEllipticalObject(const EllipticalObject& row);
/// Gives the body the row's elements; it stays the same object.
void ResetEllipticalObject(SolarObject& object, const EllipticalObject& row);
/// All rows of the database.
std::vector<std::unique_ptr<SolarObject>> CreateEllipticals();
/// The spacecraft at a body, of those rows that tell how they move there.
std::vector<std::unique_ptr<MissionSolarObject>> CreateMissions(SolarObject& parent);

}  // namespace Corvane::Sky::SolarConstructor
