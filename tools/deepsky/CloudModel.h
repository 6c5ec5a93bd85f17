#pragma once

#include <random>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Vector3.h"
#include "engine/render/Mesh.h"

namespace Corvane::DeepSky {

using Engine::Vector3;

/// The same numbers on every machine.
class Dice {
public:
    explicit Dice(uint32_t seed) : engine_(seed) {}

    float Between(float least, float most) {
        return least + (most - least) * float(engine_()) / float(std::mt19937::max());
    }
    /// Around 0, with a deviation of 1.
    float Bell();
    /// On a sphere of radius 1.
    Vector3 Direction();

private:
    std::mt19937 engine_;
};

/// A soft cloud, flattened along y.
struct Puff {
    Vector3 at;
    float radius, height;
    Vector3 light;          // of its middle, seen from above
    float hides = 0;        // of what is behind it, seen from above
    bool isMiddle = false;  // of a spiral: as bright from its edge
};

/// A galaxy or cluster of soft clouds and stars, as `Sky/DsoModel` draws it.
class CloudModel {
public:
    /// Puffs above the thin disc get a mirror image below it, and share their light with it.
    void Add(const Puff& puff);
    /// `size` is a share of that of the largest stars.
    void AddStar(const Vector3& at, float size, const Vector3& light);

    int Size() const { return int(sprites_.size()); }
    Engine::Ref<Engine::Mesh> ToMesh(float scale) const;

private:
    struct Sprite {
        Vector3 at, shape;
        Engine::Color color;
    };
    std::vector<Sprite> sprites_;
};

}  // namespace Corvane::DeepSky
