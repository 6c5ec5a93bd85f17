#include "engine/scene/HitSphere.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Engine {

ENGINE_REGISTER(HitSphere, "HitSphere")
void HitSphere::Describe(ClassBuilder<HitSphere>& c) {
    c.Field("center", &HitSphere::Center).Field("radius", &HitSphere::Radius);
}

namespace {

std::vector<HitSphere*> spheres;  // the active ones

}  // namespace

void HitSphere::OnEnable() {
    spheres.push_back(this);
}

void HitSphere::OnDisable() {
    std::erase(spheres, this);
}

Node* HitSphere::Cast(const DoubleVector& origin, const DoubleVector& direction,
                      double maxDistance) {
    const double length = std::hypot(direction.x, direction.y, direction.z);
    const DoubleVector unit{direction.x / length, direction.y / length, direction.z / length};
    Node* nearest = nullptr;
    for (const HitSphere* sphere : spheres) {
        const double distance = sphere->Hit(origin, unit);
        if (distance <= maxDistance && std::isfinite(distance)) {
            nearest = sphere->GetNode();
            maxDistance = distance;
        }
    }
    return nearest;
}

double HitSphere::Hit(const DoubleVector& origin, const DoubleVector& direction) const {
    const Node& node = *GetNode();
    const DoubleVector place = node.PrecisePosition();
    const Vector3 offset = node.LocalToWorld(place).TransformVector(Center);
    const Vector3 scale = node.LossyScale();
    const double radius =
        Radius * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});

    const double x = place.x + offset.x - origin.x;
    const double y = place.y + offset.y - origin.y;
    const double z = place.z + offset.z - origin.z;
    const double along = x * direction.x + y * direction.y + z * direction.z;
    // Not by subtracting squares: at 1e12 units nothing of a planet would be left of them.
    const double miss =
        std::hypot(x - along * direction.x, y - along * direction.y, z - along * direction.z);
    if (!(miss < radius) || !(along > 0) || std::hypot(x, y, z) < radius)
        return std::numeric_limits<double>::infinity();
    return along - std::sqrt(radius * radius - miss * miss);
}

}  // namespace Engine
