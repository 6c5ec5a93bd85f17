#pragma once

namespace Corvane::Sky {

/// The numbers stand in files and text keys.
enum class SkyObjectType {
    None = 0,
    Star = 1,
    Planet = 2,  // also the Sun and the moons
    Constellation = 3,
    DeepSpace = 4,
    MeteorShower = 5,
    Satellite = 6,  // of the Earth
    Asteroid = 7,
    Dwarf = 8,
    Comet = 9,
    Mission = 10,
    UFO = 11,
};

constexpr int LastSkyObjectType = 12;  // how many kinds there are

}  // namespace Corvane::Sky
