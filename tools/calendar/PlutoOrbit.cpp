#include "tools/calendar/PlutoOrbit.h"

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "tools/calendar/Masses.h"

namespace Corvane::Calendar {

using Astronomy::AstroConstants::J2000, Astronomy::AstroConstants::KmPerAu;

namespace {

constexpr double Step = 40;      // days; the error stays below a second of arc
constexpr double Range = 36600;  // days on both sides of J2000

// From the Sun on J2000, by the package astronomy-engine 2.1.19 (MIT), which has it from TOP2013.
constexpr Vector3D Start{-9.875369580774, -27.958859244141, 5.850444617063};
constexpr Vector3D StartVelocity{0.003028753324882, -0.001537801487231, -0.000712199865134};

/// With the inner planets.
constexpr double SunPull = SunGravity * (1 + 5.977e-6);

Vector3D Pull(const Vector3D& towards) {
    return towards * (SunPull / std::pow(towards.magnitude(), 3));
}

/// Sun and inner planets count as one body. The Sun's swing around its centre would add up to a
/// quarter of a minute of arc in a century.
Vector3D CalmStartVelocity(const PlutoOrbit::Position& planet) {
    Vector3D velocity = StartVelocity;
    for (const auto& [body, share] : InnerPlanets)
        velocity -= (planet(body, J2000 + 0.5) - planet(body, J2000 - 0.5)) * (share / KmPerAu);
    return velocity;
}

}  // namespace

PlutoOrbit::PlutoOrbit(const Position& planet)
    : past_(Follow(planet, -Step)), future_(Follow(planet, Step)) {}

std::vector<PlutoOrbit::State> PlutoOrbit::Follow(const Position& planet, double step) {
    const auto acceleration = [&](const Vector3D& pluto, double tt) {
        Vector3D sum = Pull(-pluto);
        for (const auto& [body, share] : Giants) {
            const Vector3D giant = planet(body, tt) / KmPerAu;
            sum += (Pull(giant - pluto) - Pull(giant)) * share;  // The Sun is pulled as well.
        }
        return sum;
    };
    std::vector<State> states{{Start, CalmStartVelocity(planet), acceleration(Start, J2000)}};
    for (double days = step; std::abs(days) <= Range; days += step) {
        const State& last = states.back();
        const Vector3D halfway = last.velocity + last.acceleration * (step / 2);
        const Vector3D position = last.position + halfway * step;
        const Vector3D pull = acceleration(position, J2000 + days);
        states.push_back({position, halfway + pull * (step / 2), pull});
    }
    return states;
}

Vector3D PlutoOrbit::PositionAt(double tt) const {
    const double steps = (tt - J2000) / Step;
    const std::vector<State>& states = steps < 0 ? past_ : future_;
    const double nearest = std::min(std::round(std::abs(steps)), states.size() - 1.0);
    const State& state = states[static_cast<size_t>(nearest)];
    const double days = (steps - std::copysign(nearest, steps)) * Step;
    return (state.position + (state.velocity + state.acceleration * (days / 2)) * days) * KmPerAu;
}

}  // namespace Corvane::Calendar
