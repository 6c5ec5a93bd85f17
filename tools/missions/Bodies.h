#pragma once

#include <functional>
#include <string>

#include "tools/missions/Conics.h"

namespace Corvane::Sky {
class SolarObject;
}

namespace Corvane::Missions {

/// A way through the solar system: positions from the Sun's centre at Julian dates.
using Path = std::function<Vector3D(double jd)>;

/// A body of the registry with what its neighbourhood does to a craft.
class Body {
public:
    /// By tag or number. Throws when there is none.
    explicit Body(const std::string& name);

    const std::string& Name() const;
    double Radius() const;   // km
    double Gravity() const;  // km³/s²; 0 for small bodies
    /// Where it rules over the Sun, or a moon over its planet; km.
    double Sphere(double jd) const;

    Vector3D At(double jd) const;
    State StateAt(double jd) const;
    /// Its north pole.
    Vector3D Pole(double jd) const;
    /// A direction that is fixed on the ground, from east longitude and latitude in degrees.
    Vector3D Direction(double jd, double longitude, double latitude) const;

    Sky::SolarObject& Object() const { return *object_; }

private:
    Sky::SolarObject* object_;
};

constexpr double SunGravity = 1.32712440018e11;

/// With the speed over a few steps (days) around the date.
State StateOn(const Path& path, double jd, double step = 0.002);

/// From the scene's axes in Earth radii, and back.
Vector3D FromScene(const Vector3D& position);
Vector3D ToScene(const Vector3D& position);

/// 0 before `from`, 1 after `to`, with gentle ends.
double Ease(double jd, double from, double to);

}  // namespace Corvane::Missions
