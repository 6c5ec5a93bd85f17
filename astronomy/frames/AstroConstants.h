#pragma once

#include "engine/math/Quaternion.h"
#include "foundation/numbers/QuaternionD.h"

/// Units and fixed rotations of the whole system. The unit of length is the Earth radius, 6371 km.
namespace Corvane::Astronomy::AstroConstants {

// Julian dates
constexpr double J2000 = 2451545.0;
constexpr double J0001 = 1721423.77016;
constexpr double J2001 = 2451910.5;
constexpr double P03LpValidCenturies = 5000.0;

constexpr double EarthAxisConstantObliquity = 23.439281;  // degrees

constexpr double G = 6.672e-11;  // m³ kg⁻¹ s⁻²
constexpr double SolarMass = 1.989e30;
constexpr double EarthMass = 5.976e24;
constexpr double LunarMass = 7.354e22;

constexpr double EarthRadiusKM = 6371.0;
constexpr double EarthRadiusKMInverse = 0.0001569612305760477;
constexpr double KmPerAu = 149597870.7;
constexpr double AU = 23481.065876628472;      // Earth radii
constexpr double kAU = 0.0001569612305760477;  // Earth radii per km
constexpr double AuPerLy = 63239.7263;
constexpr double AuPerParsec = 206264.806;

constexpr float J2000ObliquityDeg = 23.439291f;

// Turns between the J2000 equator, the J2000 ecliptic and the frame of the planetary theory
inline const MathLib::QuaternionD J2000EquatorFrameRotD =
    MathLib::QuaternionD::AngleAxis(0.4090928022894658, MathLib::Vector3D::right);
inline const MathLib::QuaternionD J2000EclipticFrameRotD = MathLib::QuaternionD::identity;
inline const Engine::Quaternion J2000EquatorFrameRot =
    Engine::Quaternion::AngleAxis(J2000ObliquityDeg, Engine::Vector3::Right);
inline const Engine::Quaternion J2000EclipticFrameRot = Engine::Quaternion::Identity;
inline const MathLib::QuaternionD J2000ToVsop87Rot =
    MathLib::QuaternionD::XRotation(-0.409092615629807) *
    MathLib::QuaternionD::ZRotation(4.799655442984406e-7);
inline const MathLib::QuaternionD Vsop87ToJ2000Rot =
    MathLib::QuaternionD::Inverse(J2000ToVsop87Rot);

inline const Engine::Quaternion GalaxyRotation =
    Engine::Quaternion::AngleAxis(44.47f, Engine::Vector3::Up) *
    Engine::Quaternion::AngleAxis(45.16f, Engine::Vector3::Right) *
    Engine::Quaternion::AngleAxis(120.9f, Engine::Vector3::Forward);
inline const Engine::Quaternion GalaToScreen =
    GalaxyRotation * Engine::Quaternion::AngleAxis(180, Engine::Vector3::Up) *
    Engine::Quaternion::AngleAxis(-90, Engine::Vector3::Right);

// Sizes in the scene, Earth radii
constexpr float StarDistance = 2.3455e8f;
constexpr float AsteroidBeltRadius = 70000;
constexpr float KuiperBeltRadius = 1000000;
constexpr float KuiperBeltRadiusForScale = 1400000;
constexpr float GalaStarToScreenCoef = 0.6f * StarDistance;
constexpr float GalaLabelToScreenCoef = GalaStarToScreenCoef;

/// Julian date of 1 January 00:00; year 0 is 1 BC.
double YearToJD(int year);

float AUtoKilometers(float au);

/// In km, from a semi-major axis in AU.
constexpr double Pericenter(double semiMajorAxis, double eccentricity) {
    return (1 - eccentricity) * semiMajorAxis * KmPerAu;
}

}  // namespace Corvane::Astronomy::AstroConstants
