#pragma once

#include <optional>
#include <vector>

#include "tools/missions/Bodies.h"

namespace Corvane::Missions {

/// How a craft gets from one stop to the next.
struct LegPlan {
    enum Kind {
        Direct,    // the conic through both places
        Return,    // one revolution, back to where the moon was
        Resonant,  // back to the planet after whole revolutions
        Tilted,    // back to the planet after half revolutions, above its plane
        Spiral     // under electric propulsion
    };
    Kind kind = Direct;
    bool inwards = false;  // of two resonant orbits the one that first falls towards the Sun
    // km, where more than one conic fits; else 0
    double nearest = 0, farthest = 0;
    double startSpeed = 0;  // km/s, of a spiral: how much faster than the body it leaves ahead
};

/// Which conics may lead from one moon of a planet to the next; km from the planet's centre.
struct Corridor {
    double lowest, highest;  // of the nearest point
    double farthest;
};

/// A body that is met, or a place far away.
struct Stop {
    std::optional<Body> body;
    Vector3D place;  // without a body, from the centre
    double jd;
    double distance = 0;   // km from the body's centre at the closest approach
    bool isSunlit = true;  // whether a small body is passed on that side
    LegPlan leg;           // that ends here
};

/// A flight around the Sun from body to body, or around a planet from moon to moon: conics between
/// them, bent at each.
class Tour {
public:
    /// At the last stop it arrives in the body's centre. The first one may have a distance, too:
    /// then it leaves from there, away from the body.
    explicit Tour(std::vector<Stop> stops, std::optional<Body> planet = {},
                  std::optional<Corridor> corridor = {});

    /// From the Sun.
    Vector3D At(double jd) const;

    /// Speed at a stop relative to its body: of the leg before it and of the one after.
    Vector3D Incoming(size_t stop) const;
    Vector3D Outgoing(size_t stop) const;
    /// Where it is at the closest approach when its way isn't bent: beside the body, in km from it.
    Vector3D Beside(size_t stop) const;
    /// The closest distance in km that both legs imply by themselves.
    double ImpliedDistance(size_t stop) const;
    const std::vector<Stop>& Stops() const { return stops_; }

private:
    struct Leg {
        State start;
        Vector3D rest;  // missing at the end, spread over the leg
        std::optional<State> spiralEnd;
    };
    /// A conic past a body that replaces the legs near it.
    struct Pass {
        size_t stop;
        State nearest;   // relative to the body
        double gravity;  // 0: the legs stay as they are, but beside the body
        double reach;    // days before and after it
    };

    double Gravity() const { return planet_ ? planet_->Gravity() : SunGravity; }
    /// From the centre that rules the tour
    Vector3D Around(const Vector3D& fromSun, double jd) const;
    Vector3D Place(const Stop& stop) const;
    State StateOfBody(const Stop& stop) const;
    /// With what a spiral that begins here is faster than the body
    State SpiralState(size_t stop) const;
    void SolveDirect(size_t leg);
    void SolveReturn(size_t leg);
    void SolveResonant(size_t leg);
    void SolveTilted(size_t leg);
    double NeighbourSpeed(size_t leg) const;
    void AddPass(size_t stop);
    /// The hyperbola away from a stop with this speed far away, or with sign −1 towards it.
    Pass Escape(size_t stop, const Vector3D& speed, double sign) const;
    void AddDeparture();
    void AddArrival(const Vector3D& speed);
    Vector3D OnLeg(size_t leg, double jd) const;

    std::vector<Stop> stops_;
    std::optional<Body> planet_;
    std::optional<Corridor> corridor_;
    std::vector<Leg> legs_;  // leg i leads from stop i to stop i + 1
    std::vector<Pass> passes_;
};

}  // namespace Corvane::Missions
