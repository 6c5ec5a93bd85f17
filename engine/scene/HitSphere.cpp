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

    // In the node's axes and in units in which it is a ball of radius 1
    const Quaternion turn = node.Rotation();
    const auto inside = [&](double x, double y, double z) {
        const auto along = [&](const Vector3& axis, float stretch) {
            const Vector3 a = turn * axis;
            return (a.x * x + a.y * y + a.z * z) / (radius * stretch);
        };
        return DoubleVector{along(Vector3::Right, Stretch.x), along(Vector3::Up, Stretch.y),
                            along(Vector3::Forward, Stretch.z)};
    };
    const auto [x, y, z] = inside(place.x + offset.x - origin.x, place.y + offset.y - origin.y,
                                  place.z + offset.z - origin.z);
    const DoubleVector way = inside(direction.x, direction.y, direction.z);
    const double pace = std::hypot(way.x, way.y, way.z);
    const double along = (x * way.x + y * way.y + z * way.z) / pace;
    // Not by subtracting squares: at 1e12 units nothing of a planet would be left of them.
    const double miss =
        std::hypot(x - along * way.x / pace, y - along * way.y / pace, z - along * way.z / pace);
    if (!(miss < 1) || !(along > 0) || std::hypot(x, y, z) < 1)
        return std::numeric_limits<double>::infinity();
    return (along - std::sqrt(1 - miss * miss)) / pace;
}

}  // namespace Engine
