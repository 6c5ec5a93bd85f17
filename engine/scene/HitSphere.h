#pragma once

#include <limits>

#include "engine/core/Classes.h"
#include "engine/math/Ray.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Engine {

/// A ball that rays hit. It moves, turns and grows with its node.
class HitSphere : public Component {
    ENGINE_CLASS(HitSphere)

public:
    Vector3 Center;
    float Radius = 0.5f;
    /// Makes an ellipsoid of it: factors of the radius along the node's axes.
    Vector3 Stretch = Vector3::One;

    /// The node of the first sphere on the ray; null when there is none within the distance. A
    /// sphere in which the ray begins isn't hit. The direction may have any length.
    static Node* Cast(const DoubleVector& origin, const DoubleVector& direction,
                      double maxDistance = std::numeric_limits<double>::infinity());

    static Node* Cast(const Ray& ray) {
        return Cast(DoubleVector{ray.origin.x, ray.origin.y, ray.origin.z},
                    DoubleVector{ray.direction.x, ray.direction.y, ray.direction.z});
    }

    void OnEnable() override;
    void OnDisable() override;

private:
    /// How far along the ray it is hit; infinitely far when it isn't.
    double Hit(const DoubleVector& origin, const DoubleVector& direction) const;
};

}  // namespace Engine
