#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "sky/model/CometReturns.h"
#include "tools/calendar/Ephemeris.h"
#include "tools/missions/Conics.h"

namespace Corvane::Calendar {

/// Where the planets are at any date, from places at even steps: comets ask for them all the time.
class PlanetTracks {
public:
    PlanetTracks(double from, double to);

    /// What they do to a body at a place, in AU a day².
    Vector3D Pull(const Vector3D& place, double jd) const;

private:
    struct Track {
        double mass, step;
        std::vector<Vector3D> places;  // AU, ecliptic of J2000
        Vector3D At(double steps) const;
    };

    double from_;
    std::vector<Track> tracks_;
};

/// Follows a comet from return to return under the pull of the Sun and the planets, and the push of
/// its own gas.
class CometPath {
public:
    /// The push along its way at 1 AU from the Sun, in AU a day².
    CometPath(const PlanetTracks& planets, double push) : planets_(planets), push_(push) {}

    Sky::CometReturn Next(const Sky::CometReturn& from) const { return Neighbour(from, 1); }
    Sky::CometReturn Previous(const Sky::CometReturn& from) const { return Neighbour(from, -1); }

private:
    using State = Missions::State;  // here in AU and AU a day

    Sky::CometReturn Neighbour(const Sky::CometReturn& from, int direction) const;
    Vector3D Acceleration(const State& state, double jd) const;
    State Step(const State& state, double jd, double days) const;

    const PlanetTracks& planets_;
    double push_;
};

/// The text of sky/model/CometReturns.inc, out of content/catalog/comets.tsv.
std::string CometReturnsFile(const std::filesystem::path& content);

}  // namespace Corvane::Calendar
