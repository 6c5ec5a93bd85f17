/*
 * Declares a star layer that gets its model through a template loader and follows the main
 * surface's view and the sorting of transparent bodies.
 */
#pragma once

#include "resources/loader/TemplateResourceLoaderObject.h"
#include "sky/render/effects/ProManager.h"
#include "sky/render/surfaces/FadingSurface.h"

namespace Corvane::Sky {

/// Loops of fire on the edge of a star: a model full of emitters.
class ProminencesSurface : public FadingSurface {
    ENGINE_CLASS(ProminencesSurface)
public:
    int RenderQueueOffset = 0;
    Engine::Ref<TemplateResourceLoaderObject> templateLoader;
    // Null until a model has loaded, and also after that if no ProManager is found on it.
    Engine::Ref<ProManager> pro;

    void LoadingComplete(int lod);

    void UpdateMaterial() override;
    void ConfigureLoader() override;
    void LoadResources() override { templateLoader->LoadResources(); }
    void UnloadResources() override { templateLoader->UnloadResources(); }
    void UpdateFadeColor(const Engine::Color& color) override;
    // The loader may still be missing here, whereas LoadResources and UnloadResources need it.
    bool IsReady() const override { return templateLoader && templateLoader->IsReady(); }
    void OnFrame() override;
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) override;
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) override;

protected:
    bool CanFade() const override { return IsReady(); }

private:
    Engine::Material* SharedMaterial() const;

    // Starts as false, so OnFrame keeps a loaded model off until the main surface has reported its
    // size.
    bool prominenceShouldBeActive = false;
};

}  // namespace Corvane::Sky
