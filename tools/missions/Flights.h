#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/Runtime.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class MissionSolarObject;
class SolarObject;
struct SolarOrbit;
}  // namespace Corvane::Sky

namespace Corvane::Missions {

/// A running layer with the bodies of the solar system, straight from the packaged database.
/// It is always Christmas, so that the seasonal craft is there.
class Registry {
public:
    /// `content` is the folder with data and resources.
    explicit Registry(const std::filesystem::path& content = "content");
    ~Registry();

private:
    std::filesystem::path data_;  // Its own, so that no installed database is in the way.
    std::unique_ptr<Engine::Runtime> runtime_;
};

/// All spacecraft, built as the program does at its start.
class Flights {
public:
    explicit Flights(const std::filesystem::path& content = "content");

    /// Throws when there is none.
    static Sky::MissionSolarObject& Find(const std::string& name);

    /// What the log said while they were built.
    std::vector<std::string> failures;

private:
    Registry registry_;
};

/// Where two pieces of a flight meet.
struct Join {
    double jd;
    double gapKm;
    double speed;  // km/s, of the earlier piece against its parent
};

std::vector<Join> JoinsOf(const Sky::MissionSolarObject& mission);

/// From the Sun, in Earth radii, by one piece of a flight.
MathLib::Vector3D PositionOn(const Sky::SolarOrbit& piece, double jd);

/// A closest approach to a body that the craft passes.
struct Approach {
    Sky::SolarObject* body;
    double jd;
    double km;     // from its centre
    double speed;  // km/s
};

/// The first nearest points below this many km, but for orbits around the body.
std::vector<Approach> ApproachesOf(const Sky::MissionSolarObject& mission, Sky::SolarObject& body,
                                   double reachKm, size_t atMost);

}  // namespace Corvane::Missions
