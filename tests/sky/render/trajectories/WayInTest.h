/*
 * Gives tests a path computed by a formula, a motion with adjustable date limits and an eye at a
 * settable place. A new path creates one motion and passes it to its first segment, while the
 * path's own member still points to the same object. Positions come from the formula alone; the
 * segments serve the lookup of an orbit by date.
 */
#pragma once

#include <cmath>
#include <functional>
#include <limits>
#include <memory>
#include <numbers>
#include <vector>

#include "astronomy/motion/IBodyMath.h"
#include "sky/model/ITrajectoryObject.h"
#include "sky/model/SolarOrbit.h"
#include "sky/studio/SkyStandIn.h"

namespace Corvane::Sky {

/// A motion that is only asked for its limits.
class MotionInTest : public Astronomy::IBodyMath {
public:
    bool HasRotation() const override { return false; }
    MathLib::QuaternionD GetSpin(double) override { return {}; }
    MathLib::QuaternionD GetEquatorOrientation(double) override { return {}; }
    MathLib::Vector3D GetPosition(double) override { return {}; }
    double OrbitPeriod(double) override { return 1; }
    double OrbitSize(double) override { return 1; }
    double Curvature() const override { return 1; }
    bool Validate(double) const override { return true; }
    void SetCache(Astronomy::OrbitCache*) override {}
    Astronomy::OrbitCache* Cache() const override { return nullptr; }
    double RotationPeriod() const override { return std::numeric_limits<double>::infinity(); }
    double MaxValidDate() const override { return last; }
    double MinValidDate() const override { return first; }

    // Without a change both ends are open. Validate doesn't look at these two dates.
    double first = -std::numeric_limits<double>::infinity();
    double last = std::numeric_limits<double>::infinity();
};

/// A way that a test draws with a formula, around the scene's origin.
class WayInTest : public ITrajectoryObject {
public:
    std::function<MathLib::Vector3D(double JD)> place;
    double period = 365, size = 1000;
    std::shared_ptr<MotionInTest> motion = std::make_shared<MotionInTest>();
    std::vector<std::unique_ptr<SolarOrbit>> segments;

    // The member initialisers run before this body, so motion already exists when the first
    // segment receives it.
    explicit WayInTest(std::function<MathLib::Vector3D(double JD)> way) : place(std::move(way)) {
        segments.push_back(std::make_unique<SolarOrbit>("way", nullptr, motion, true, 0));
    }
    /// Round the origin, seen from above.
    static WayInTest Circle(double radius, double period) {
        WayInTest way([=](double JD) {
            // The remainder keeps the angle within one turn, as dates can be large numbers. With a
            // period of 365, day 91.25 gives a quarter turn and the place {0, 0, -radius}.
            const double angle = 2 * std::numbers::pi * std::fmod(JD, period) / period;
            return MathLib::Vector3D{radius * std::cos(angle), 0, -radius * std::sin(angle)};
        });
        // The formula holds its own copies of radius and period, so changing these fields later
        // alters the reported numbers but not the path.
        way.period = period;
        way.size = radius;
        return way;
    }

    SolarOrbit* TrajectoryOrbit(double JD) override {
        // The first segment that contains the date wins, so order matters where segments overlap.
        // A date in a gap gives null.
        for (const auto& segment : segments)
            if (segment->IsInside(JD))
                return segment.get();
        return nullptr;
    }
    void SetTrajectoryParent(BaseSolarObject* value) override { parent = value; }
    BaseSolarObject* TrajectoryParent() override { return parent; }
    MathLib::Vector3D TrajectoryPosition(double JD, bool) override {
        // Counts the samples taken through this method; calling place directly leaves the number
        // as it is.
        ++calls;
        return place(JD);
    }
    MathLib::Vector3D TrajectoryFocus(double, IViewer&, bool) override { return {}; }
    double TrajectoryPeriod(double) override { return period; }
    double TrajectorySize(double, bool) override { return size; }
    double TrajectoryObjectSize(bool) override { return 1; }
    double TrajectoryTimeShift() override { return 0; }
    void TrajectoryLocalNearFar(const MathLib::Vector3D&, double, IViewer&, double&,
                                double&) override {}

    BaseSolarObject* parent = nullptr;
    int calls = 0;
};

/// Above the origin.
class EyeInTest : public SkyStandIn {
public:
    MathLib::Vector3D place{0, 5000, 0};
    using SkyStandIn::Position;
    MathLib::Vector3D Position() override { return place; }
};

}  // namespace Corvane::Sky
