/*
 * Builds a globular cluster from single stars and a few wide glows. MakeGlobular turns the class
 * into the size of a core, KingSphere turns chance into distances from the middle, and AddStar
 * picks colour and size. The class is part of the seed, so classes differ in more than their core.
 */
#include <algorithm>
#include <cmath>

#include "tools/deepsky/Models.h"

namespace Corvane::DeepSky {

namespace {

constexpr int Stars = 3200;

/// Stars in a sphere after I. King (1962): crowded within a core, none beyond an edge.
class KingSphere {
public:
    explicit KingSphere(float core) : core_(core) {
        float sum = 0;
        for (int i = 0; i < Steps; ++i) {
            const float r = (float(i) + 0.5f) / Steps;
            // A shell holds stars in proportion to its surface, hence r * r.
            sum += r * r * Density(r);
            within_[i] = sum;
        }
    }

    float Density(float r) const {
        const auto fall = [&](float x) { return std::pow(1 + x * x / (core_ * core_), -1.5f); };
        // Taking off the value at 1 brings the density to 0 at the edge.
        return fall(r) - fall(1);
    }
    float Radius(Dice& dice) const {
        // Picks a share of all stars and finds the shell where the running sum reaches it. The
        // search needs sums that never fall, which holds as the density isn't negative up to 1.
        const float chosen = dice.Between(0, within_[Steps - 1]);
        const auto place = std::ranges::lower_bound(within_, chosen) - within_;
        return (float(place) + dice.Between(0, 1)) / Steps;
    }

private:
    static constexpr int Steps = 1000;
    float core_;
    float within_[Steps];
};

/// Most are faint; the brightest are red giants, and some blue ones stand below them.
void AddStar(const Vector3& at, Dice& dice, CloudModel& model) {
    const float kind = dice.Between(0, 1);
    const float light = dice.Between(1.1f, 1.8f);
    if (kind < 0.03f)
        model.AddStar(at, dice.Between(0.13f, 0.2f), Vector3(1.5f, 1, 0.58f) * light);
    else if (kind < 0.12f)
        model.AddStar(at, dice.Between(0.09f, 0.13f), Vector3(1.2f, 0.95f, 0.68f) * light);
    else if (kind < 0.2f)
        model.AddStar(at, dice.Between(0.08f, 0.11f), Vector3(0.6f, 0.78f, 1.1f) * light);
    else
        model.AddStar(at, dice.Between(0.045f, 0.085f), Vector3(0.75f, 0.68f, 0.58f) * light);
}

}  // namespace

CloudModel MakeGlobular(int concentrationClass) {
    // 0 for class 1 and 1 for class 12; class 5 gives 0.36 and a core of about 0.15.
    const float loose = float(concentrationClass - 1) / 11;
    const float core = std::lerp(0.06f, 0.3f, loose);
    const KingSphere sphere(core);
    Dice dice(100 + concentrationClass);
    CloudModel model;
    for (int i = 0; i < Stars; ++i)
        AddStar(dice.Direction() * sphere.Radius(dice), dice, model);
    // The light of the hundred thousands that nobody sees singly
    const Vector3 warm(1, 0.87f, 0.68f);
    for (const auto& [radius, light] :
         {std::pair(1.4f, 0.3f), {3.f, 0.2f}, {6.f, 0.1f}, {11.f, 0.04f}}) {
        // In cores, but not beyond the cluster: for class 12 the widest would be 3.3 and becomes
        // 1.
        const float size = std::min(radius * core, 1.f);
        model.Add({{}, size, size, warm * (light * std::lerp(1.3f, 0.5f, loose))});
    }
    return model;
}

}  // namespace Corvane::DeepSky
