#pragma once

#include "resources/loader/TemplateResourceLoaderObject.h"
#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

/// A layer that shows a whole tree of nodes instead of one mesh: the model of a spacecraft, a comet
/// or an asteroid. All its materials get what a globe's material gets.
class TemplateSurface : public SolidSurface {
    ENGINE_CLASS(TemplateSurface)
public:
    using SolidSurface::UpdateShadowIntensity;
    using SolidSurface::UpdateTransformation;

    Engine::Ref<TemplateResourceLoaderObject> templateLoader;

    Engine::Bounds Shape() const override;
    void UpdateMaterial() override;
    void ConfigureLoader() override;
    void LoadResources() override;
    void UnloadResources() override;
    void UpdateTransformation() override;
    void UpdateFadeColor(const Engine::Color& color) override;
    bool IsReady() const override;
    void LoadingComplete(int lod) override;
    void UpdateShadowIntensity(BaseSolarObject& obj, const MathLib::Vector3D& observer) override;
    void UpdateColors(const Engine::Color& color) override;

protected:
    /// Tells the materials where the Sun stands in the layer's own frame.
    void UpdateLightDirection() const;
    void ForEachMaterial(const std::function<void(Engine::Material&)>& action) const;
};

}  // namespace Corvane::Sky
