/*
 * Ties a motion model to its parent body and to a cache of positions. The main constructor hands
 * the cache a function that looks up the parent's own position at the same date, where no parent
 * counts as zero. The second constructor lets another orbit use the same model and cache under a
 * new name.
 */
#include "sky/model/SolarOrbit.h"

#include <typeinfo>

#include "sky/model/BaseSolarObject.h"

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

Vector3D RealPosition(BaseSolarObject* body, double JD) {
    return body ? body->OrbitByJD(JD).orbit->GetRealPositionFromCache(JD) : Vector3D::zero;
}

/// "LaunchBodyMath" of the compiler's "N7Corvane9Astronomy14LaunchBodyMathE".
std::string ClassName(const Astronomy::IBodyMath& body) {
    const std::string name = typeid(body).name();
    // For the name above, 36 characters long, the last digit has index 20, so the result is the 14
    // characters from index 21 on, without the closing E.
    const size_t digits = name.find_last_of("0123456789");
    return digits == std::string::npos ? name : name.substr(digits + 1, name.size() - digits - 2);
}

}  // namespace

SolarOrbit::SolarOrbit(std::string name, BaseSolarObject* parent, OrbitType orbitType,
                       BodyPtr bodyMath, bool regularOrbit, double accuracy)
    : orbitType(orbitType),
      regularOrbit(regularOrbit),
      bodyMath(bodyMath),
      orbit(std::make_shared<Astronomy::OrbitCache>(
          name, bodyMath, [parent](double JD) { return RealPosition(parent, JD); }, regularOrbit,
          accuracy)),
      parent(parent),
      name(std::move(name)) {
    bodyMath->SetCache(orbit.get());
    // `bodyMath` is the parameter here, of which the member already holds a copy, so moving it
    // into the function leaves the member filled.
    if (bodyMath->HasRotation())
        GetSelfRotation = [body = std::move(bodyMath)](double JD) {
            return QuaternionD::Rh2Lh2(
                QuaternionD::Conjugate(body->GetSpin(JD) * body->GetEquatorOrientation(JD)));
        };
}

SolarOrbit::SolarOrbit(std::string name, const SolarOrbit& other)
    : orbitType(other.orbitType),
      regularOrbit(other.regularOrbit),
      bodyMath(other.bodyMath),
      orbit(other.orbit),
      parent(other.parent),
      name(std::move(name)),
      GetSelfRotation(other.GetSelfRotation) {}

Vector3D SolarOrbit::GetRealParentPosition(double JD) const {
    return RealPosition(parent, JD);
}

std::string SolarOrbit::LogString() const {
    static constexpr const char* Types[] = {"Orbiting", "Stationary", "Passing"};
    return (bodyMath ? ClassName(*bodyMath) : "") + "(" + (parent ? parent->Name : "") +
           "), type = " + Types[orbitType];
}

}  // namespace Corvane::Sky
