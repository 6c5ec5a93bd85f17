#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/core/JsonForward.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"

namespace Corvane::DeepSky {

/// A part of a nebula: gas that shines, or dust that swallows light. Places are x to the west, y to
/// the north and z away from us; the picture reaches from −1 to 1.
///
/// Its figure is a ball, the skin of one, or a path between points; noise tears it.
class Cloud {
public:
    /// Throws a FormatError that names the line.
    Cloud(const Json& description, uint32_t seed);

    /// Around 1 where it is dense.
    float DensityAt(const Engine::Vector3& place) const;

    Engine::Vector3 colour;  // of its own light; of dust: of the light that it throws back
    float strength = 1;
    float lit = 0;  // the share of its light that it owes to the stars

private:
    struct Point {
        Engine::Vector3 place;
        float width;
    };

    /// 0 outside; 1 in the middle of a ball, on a skin, on a path.
    float FigureAt(const Engine::Vector3& place) const;
    float DistanceFromPath(const Engine::Vector3& place) const;
    /// No part of it lies farther away.
    bool IsFarFrom(const Engine::Vector3& place) const;

    uint32_t seed_;
    std::vector<Point> path_;
    Engine::Vector3 middle_, size_{1, 1, 1};
    Engine::Quaternion turn_;
    float skin_ = 0, lining_ = 0;  // thickness outwards and inwards; 0: a ball
    float soft_ = 0.5f;
    float belt_ = 0;  // only so near to the plane across its own z; 0: all of it
    std::optional<Engine::Vector3> open_;  // towards there the skin is missing
    float ragged_ = 0, raggedGrain_ = 2;
    float contrast_ = 1, grain_ = 4;
    float threads_ = 0, threadGrain_ = 4;
    int octaves_ = 6;
    float reach_ = 0;
};

}  // namespace Corvane::DeepSky
