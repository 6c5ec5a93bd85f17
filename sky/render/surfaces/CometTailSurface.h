#pragma once

#include <map>

#include "foundation/numbers/Vector3D.h"
#include "sky/render/surfaces/SpriteSurface.h"
#include "sky/render/trajectories/PlainLineMesh.h"

namespace Corvane::Sky {

/// A comet as a point. Near the Sun it has a tail, which points away from it.
class CometTailSurface : public SpriteSurface {
    ENGINE_CLASS(CometTailSurface)
public:
    Engine::Ref<PlainLineMesh> tail;
    // Of the coma, after observations of many comets
    static constexpr float absMagnitude = 8.5f;
    static constexpr float slope = 4;
    float scaleDistanceKoef = 1000000;  // how many times longer than life; the template says less
    float fadeDistanceKoef = 0.8f;      // share of the farthest distance where it begins to fade
    std::map<int, MathLib::Vector3D> tailPath;  // made at the first use; the last one is the comet
    int tailSigmentLength = 8;

    /// In AU, for a comet at a distance from the Sun in Earth radii.
    static void CalculateComaParameters(double distance, float& diameter, float& tailLength);

    void OnFrame() override;

private:
    void UpdateTail(const MathLib::Vector3D& fromSun);
    /// Where the dust falls behind the straight tail.
    Engine::Vector4 Lag(const MathLib::Vector3D& fromSun) const;
    /// From 1 near the Sun to 0 where the tail ends.
    float Activity(double distance) const;
    /// In Earth radii.
    double TailLength(double distance) const;
};

}  // namespace Corvane::Sky
