#pragma once

#include "engine/core/Event.h"
#include "foundation/numbers/Vector3D.h"
#include "resources/loader/LodResourceLoaderObject.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseLoadingSurface.h"

namespace Corvane::Sky {

class BaseSolarObject;

/// A lit globe: mesh and maps of the body's level of detail, its colour, light from the Sun. Base
/// of all layers that load what they show.
class SolidSurface : public BaseLoadingSurface {
    ENGINE_CLASS(SolidSurface)
public:
    /// Within the ten queue numbers of the body.
    int RenderQueueOffset = 0;

    /// Null when the node's loader is of another kind.
    LodResourceLoaderObject* lodLoader() const;
    /// How deep shadows are: 0.2 while the body is small on the screen, 0.5 when it fills it.
    float Shadow() const { return _shadow; }

    void UpdateMaterial() override;
    void ConfigureLoader() override;
    void LoadingComplete(int lod) override;

    virtual void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info);
    virtual void UpdateShadowIntensity(BaseSolarObject& obj, const MathLib::Vector3D& observer);
    virtual void UpdateColors(const Engine::Color& color);
    virtual void UpdateShadowIntensity(float shadow);
    /// A direction of the scene.
    virtual void UpdateLightDir(const MathLib::Vector3D& light);

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// In the slot, whoever it belongs to; null while nothing is loaded.
    Engine::Material* SharedMaterial() const;
    Engine::Material* OwnMaterial() const;
    /// The body's colour, as far as it is to be seen.
    Engine::Color ColorInUse() const;
    float ExternalAlphaInUse() const;
    /// Computes and keeps `Shadow`.
    float CalculateShadow(BaseSolarObject& obj, const MathLib::Vector3D& observer);
    /// What it draws hides the Sun's glare, also where it isn't round.
    void FitHitSphere();

private:
    float _shadow = 0.2f;
    Engine::Subscription sorted_;
};

}  // namespace Corvane::Sky
