#pragma once

#include <set>
#include <string>
#include <vector>

#include "sky/render/effects/BeltGroup.h"

namespace Corvane::Sky::Vexa {

enum class RenderQueue {
    Background = 1000,
    Geometry = 2000,
    AlphaTest = 2450,
    Transparent = 3000,
    Overlay = 4000
};

/// A ring of asteroids in the plane of its node. The same seed always gives the same ones; the
/// shader moves them by the belt's age.
class Belt : public Engine::Component {
    ENGINE_CLASS(Belt)
public:
    Engine::Color Color = Engine::Color::White;
    float Brightness = 1;
    Vexa::RenderQueue RenderQueue = Vexa::RenderQueue::Geometry;
    int RenderQueueOffset = 0;
    float Age = 0;  // seconds
    float TimeScale = 1;
    bool AutoRegenerate = true;  // each time the settings have changed, else only at first
    int Seed = 0;
    float Thickness = 0;  // from the plane to either side
    // Speeds in radians a second
    float InnerRadius = 1, InnerSpeed = 0.1f;
    float OuterRadius = 2, OuterSpeed = 0.05f;
    int AsteroidCount = 1000;
    float AsteroidSpin = 1;
    float AsteroidRadiusMin = 0.025f, AsteroidRadiusMax = 0.05f;
    std::vector<BeltAsteroidVariant> AsteroidVariants;

    std::vector<Engine::Ref<BeltGroup>> groups;
    std::set<std::string> keywords;  // of all groups' materials

    /// After a change of the settings.
    void MarkMeshAsDirty() { meshDirty = true; }
    void UpdateState();
    void UpdateDirty();

    void Regenerate();
    void RegenerateMeshes();
    std::vector<BeltAsteroid> CalculateAsteroids() const;
    BeltGroup* GetGroup(const Engine::Sprite* diffuse, const Engine::Sprite* depth);
    void UpdateGroups();
    virtual void UpdateGroupMaterial(BeltGroup& group);

    void OnFrame() override;

private:
    const BeltAsteroidVariant* GetRandomAsteroidVariant() const;
    void BuildMeshes(BeltGroup& group);

    bool meshDirty = true;
    bool meshGenerated = false;
};

}  // namespace Corvane::Sky::Vexa
