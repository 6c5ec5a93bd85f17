#pragma once

#include <optional>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/math/FloatCurve.h"
#include "engine/render/Material.h"
#include "engine/render/Texture2D.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

class ProEmmiter;
class ProItem;

/// Lies on the root of a model of prominences: all its loops share one material and one colour.
class ProManager : public Engine::Component {
    ENGINE_CLASS(ProManager)
public:
    Engine::Color color = Engine::Color::White;
    /// From its creation on a copy of the template's, so that two suns keep their colours.
    Engine::Ref<Engine::Material> material;
    Engine::Ref<Engine::Texture2D> texture;
    int textureWidth = 512;
    Engine::FloatCurve curveVisibility, alphaOverLifetime;
    std::vector<Engine::Ref<ProItem>> items;  // in order of creation
    std::vector<Engine::Ref<ProEmmiter>> emmiters;

    /// Of every emitter, also before they have come to life.
    void SetItemsScale(float scale);
    /// Reads both curves at the item's age, and does nothing with them.
    void UpdateItemProgress(const ProItem& item) const;

    void OnCreate() override;
    void OnFrame() override;

private:
    std::optional<float> itemsScale_;
};

}  // namespace Corvane::Sky
