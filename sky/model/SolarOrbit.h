#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <string>

#include "astronomy/motion/IBodyMath.h"
#include "astronomy/motion/OrbitCache.h"

namespace Corvane::Sky {

class BaseSolarObject;

/// A piece of a body's way: a motion model around a parent, valid from `startJD` up to `finishJD`.
struct SolarOrbit {
    enum OrbitType {
        Orbiting,
        Stationary,  // resting on the parent
        Passing
    };
    using BodyPtr = std::shared_ptr<Astronomy::IBodyMath>;

    /// Without a parent, positions count from the Sun. `accuracy` is that of the cache.
    SolarOrbit(std::string name, BaseSolarObject* parent, OrbitType orbitType, BodyPtr bodyMath,
               bool regularOrbit, double accuracy);
    SolarOrbit(std::string name, BaseSolarObject* parent, BodyPtr bodyMath, bool regularOrbit,
               double accuracy)
        : SolarOrbit(std::move(name), parent, Orbiting, std::move(bodyMath), regularOrbit,
                     accuracy) {}
    /// Shares model and cache with another one, but is valid for ever at first.
    SolarOrbit(std::string name, const SolarOrbit& other);
    SolarOrbit(const SolarOrbit&) = delete;
    SolarOrbit& operator=(const SolarOrbit&) = delete;

    double startJD = -std::numeric_limits<double>::infinity();
    double finishJD = std::numeric_limits<double>::infinity();
    OrbitType orbitType;
    bool regularOrbit;  // closed and repeating
    BodyPtr bodyMath;
    std::shared_ptr<Astronomy::OrbitCache> orbit;
    BaseSolarObject* parent;
    std::string name;
    /// How the body is turned; empty for a model without a rotation.
    std::function<MathLib::QuaternionD(double JD)> GetSelfRotation;

    MathLib::Vector3D GetRealParentPosition(double JD) const;
    bool IsInside(double JD) const { return startJD <= JD && JD < finishJD; }
    /// For logs.
    std::string LogString() const;
};

}  // namespace Corvane::Sky
