/*
 * Ties a planet's layer to a template loader: loading and unloading go straight to it, and fading
 * waits until CanFade finds it ready.
 */
#pragma once

#include "resources/loader/TemplateResourceLoaderObject.h"
#include "sky/render/surfaces/FadingSurface.h"

namespace Corvane::Sky {

/// Polar lights: a model around the planet, hidden while the planet is small on the screen.
class AuroraSurface : public FadingSurface {
    ENGINE_CLASS(AuroraSurface)
public:
    Engine::Ref<TemplateResourceLoaderObject> templateLoader;

    void LoadingComplete(int lod);

    void UpdateMaterial() override;
    void ConfigureLoader() override;
    void LoadResources() override { templateLoader->LoadResources(); }
    void UnloadResources() override { templateLoader->UnloadResources(); }
    void UpdateFadeColor(const Engine::Color&) override {}
    bool IsReady() const override { return true; }
    void OnFrame() override;
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) override;
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) override;

protected:
    // Checks the pointer first, so it also answers while no loader is set.
    bool CanFade() const override { return templateLoader && templateLoader->IsReady(); }

private:
    void ForEachMaterial(const std::function<void(Engine::Material&)>& action) const;

    // Written before a render, applied in OnFrame. It starts false, so a loaded model stays off
    // until the planet is seen large enough.
    bool lodSceneObjectShouldBeActive = false;
};

}  // namespace Corvane::Sky
