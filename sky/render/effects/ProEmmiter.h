#pragma once

#include "engine/assets/Template.h"
#include "engine/core/Classes.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

class ProItem;
class ProManager;

/// A place from which prominences rise: makes copies of one item, each with a size, a direction and
/// times of its own. Times are seconds, angles degrees; both ends of a range can be drawn.
class ProEmmiter : public Engine::Component {
    ENGINE_CLASS(ProEmmiter)
public:
    int count = 1;
    Engine::Ref<Engine::Template> itemTemplate;
    float durationMin = 6, durationMax = 10;
    Engine::Vector3 rotationMin{180, 0, 0}, rotationMax{360, 360, 0};
    Engine::Vector3 scaleMin{0.45f, 0.45f, 0.45f}, scaleMax{0.8f, 0.8f, 1};
    float delayMin = 6, delayMax = 10;
    float lifeTimeMin = 15, lifeTimeMax = 30;
    float currentLifeTime = 20;
    Engine::Ref<ProManager> manager;

    // Drawn anew at each call.
    float generateDuration() const;
    Engine::Quaternion generateRotation() const;
    Engine::Vector3 generateScale() const;
    float delayTime() const;
    float lifeTime() const;

    ProItem* CreateItem();
    void CreateItems();

    void OnCreate() override { CreateItems(); }

private:
    /// Sizes the copy's mesh and writes when each of its vertices shines.
    void PrepareMesh(Engine::Node& copy, const Engine::Vector3& scale, float duration);
};

}  // namespace Corvane::Sky
