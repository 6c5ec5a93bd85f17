/*
 * Leaves loading, unloading and readiness of a surface to the loader on its node, and updates the
 * material while that loader is ready.
 */
#include "sky/render/bodies/BaseLoadingSurface.h"

#include "engine/scene/Node.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/render/bodies/BaseBody.h"

ENGINE_REGISTER(Corvane::Sky::BaseLoadingSurface, "Corvane.Sky.BaseLoadingSurface")

namespace Corvane::Sky {

void BaseLoadingSurface::Describe(Engine::ClassBuilder<BaseLoadingSurface>&) {}

BaseResourceLoaderObject* BaseLoadingSurface::loader() const {
    // A lookup that finds nothing is repeated at the next call.
    if (!_loader)
        _loader = GetNode()->Get<BaseResourceLoaderObject>();
    return _loader.Get();
}

void BaseLoadingSurface::LoadResources() {
    auto* resources = loader();
    if (!resources)
        return;
    constexpr int Large = 3;  // such as a world that a spacecraft passes
    resources->isAwaited = SkyCoreBase::IsBusy(solarObject()) || baseBody->LODNumber() >= Large;
    resources->LoadResources();
}

void BaseLoadingSurface::UnloadResources() {
    if (auto* resources = loader())
        resources->UnloadResources();
}

bool BaseLoadingSurface::IsReady() const {
    // Without a loader the surface never counts as ready, which also holds back its body's
    // IsReady.
    const auto* resources = loader();
    return resources && resources->IsReady();
}

void BaseLoadingSurface::OnFrame() {
    // The matrix goes first: it makes the renderer's own material, so UpdateMaterial then sets its
    // keywords on that copy.
    UpdateTransformation();
    if (IsReady())
        UpdateMaterial();
}

void BaseLoadingSurface::LoadingComplete(int) {
    UpdateTransformation();
    UpdateMaterial();
}

}  // namespace Corvane::Sky
