#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane::Sky {

/// How a spacecraft flies. Files name the members.
enum class OrbitKind {
    Sputnik,
    Vostok,
    Geocentric,
    Orbiting,
    Stationary,
    Passing,
    LRO,
    Apollo,
    MoonLander,
    Artemis,
    VenusExpress,
    VenusPassing,
    VenusOrbiter,
    Vega,
    Akatsuki,
    Viking,
    MarsLander,
    MarsOrbiter,
    Mangalyaan,
    Pathfinder,
    Probe,
    PlanetExpress,
    PlanetOrbiter,
    PlanetLander,
    SplineLander,
    Far,
    Mariner,
    Ulysses,
    Cassini,
    Galileo,
    Heliocentric,
    Lagrange,
    ICE,
    Genesis,
    Dawn,
    Rosetta,
    Philae,
    Hayabusa,
    Osiris,
    Shoemaker,
    Santa,
};

/// In the order of the members.
inline constexpr std::array<std::string_view, 41> OrbitKindNames{
    "Sputnik",      "Vostok",     "Geocentric", "Orbiting",      "Stationary",    "Passing",
    "LRO",          "Apollo",     "MoonLander", "Artemis",       "VenusExpress",  "VenusPassing",
    "VenusOrbiter", "Vega",       "Akatsuki",   "Viking",        "MarsLander",    "MarsOrbiter",
    "Mangalyaan",   "Pathfinder", "Probe",      "PlanetExpress", "PlanetOrbiter", "PlanetLander",
    "SplineLander", "Far",        "Mariner",    "Ulysses",       "Cassini",       "Galileo",
    "Heliocentric", "Lagrange",   "ICE",        "Genesis",       "Dawn",          "Rosetta",
    "Philae",       "Hayabusa",   "Osiris",     "Shoemaker",     "Santa"};

/// The elements of a spacecraft's orbit: Julian dates, days, AU, degrees.
struct OrbitData {
    OrbitKind Kind{};
    int32_t ParentID = 0;
    double Epoch = 0;
    double Period = 0;
    double SemiMajorAxis = 0;
    double Eccentricity = 0;
    double Inclination = 0;
    double AscendingNode = 0;
    double ArgOfPericenter = 0;
    double MeanAnomaly = 0;
    double Latitude = 0;  // of a place on the parent
    double Longitude = 0;
    double Orbit = 0;  // radii of the parent, from its centre
};

/// That a spacecraft belongs to a body from one date to another.
struct ObjectLink {
    static constexpr double NoEnd = 10000000;

    std::string objID;  // the body's `objString`
    double startJD = 0;
    double endJD = 0;
};

/// One record of the mission catalogue: a spacecraft or an Earth satellite.
struct MissionData {
    int32_t noradID = 0;
    int32_t id = 0;  // the international designator as one number
    std::string name;
    std::string type;  // "Satellite" for an Earth satellite
    std::string model;
    int32_t launchSiteID = 0;
    double launchJD = 0;
    double stopJD = 0;
    std::vector<ObjectLink> tagLinks;
    std::optional<Sky::OrbitData> OrbitData;

    /// Its key in the catalogue.
    int32_t RealID() const { return type == "Satellite" ? noradID : id; }
    std::string Tag() const { return std::to_string(RealID()); }
    /// Below "Textures/Interface/Search/".
    std::string Icon() const;
};

}  // namespace Corvane::Sky
