/*
 * Derives light and scale from the provider's fields and the local position of its node, so
 * lightPosition has to be given in the space of the node's parent.
 */
#include "app/screens/docks/InterfaceBodyProvider.h"

#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;

ENGINE_REGISTER(Corvane::Kelvara2::InterfaceBodyProvider, "InterfaceBodyProvider")
void InterfaceBodyProvider::Describe(Engine::ClassBuilder<InterfaceBodyProvider>&) {}

Vector3D InterfaceBodyProvider::Position() {
    return Vector3D(GetNode()->LocalPosition());
}

MathLib::QuaternionD InterfaceBodyProvider::Rotation() {
    return MathLib::QuaternionD(rotation);
}

Vector3D InterfaceBodyProvider::LightPosition() {
    return Vector3D(lightPosition);
}

Vector3D InterfaceBodyProvider::LightDirection() {
    // The light must not stand at the item's own position, as a zero vector has no direction.
    return (LightPosition() - Position()).normalized();
}

float InterfaceBodyProvider::CurrentRadiusScale() {
    constexpr float Saturn = 9;  // Earth radii: its rings are given in them
    // A radius of 90 pixels gives a scale of 10.
    return radius / Saturn;
}

}  // namespace Corvane::Kelvara2
