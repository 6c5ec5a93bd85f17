/*
 * Compares the wanted level with the last one asked for and has the subclass load only when they
 * differ. Without `NeededLOD` level 0 is wanted.
 */
#include "resources/loader/BaseResourceLoaderObject.h"

namespace Corvane {

ENGINE_REGISTER(BaseResourceLoaderObject, "Corvane.BaseResourceLoaderObject")

void BaseResourceLoaderObject::Describe(Engine::ClassBuilder<BaseResourceLoaderObject>& c) {
    c.Field("isAutoLoad", &BaseResourceLoaderObject::isAutoLoad)
        .Field("_cacheZeroLodIsEnabled", &BaseResourceLoaderObject::cacheZeroLodIsEnabled_);
}

void BaseResourceLoaderObject::LoadResources() {
    const int wanted = NeededLOD ? NeededLOD() : 0;
    if (wanted == targetLOD_)
        return;
    targetLOD_ = wanted;
    // Set first, so that a subclass that finishes inside `LoadTargetLOD` can clear it.
    isLoading_ = true;
    LoadTargetLOD();
}

void BaseResourceLoaderObject::UnloadResources() {
    // With the level forgotten, the next `LoadResources` loads again, even for the same level.
    targetLOD_ = NoLod;
}

std::optional<int> BaseResourceLoaderObject::Lod() const {
    return NeededLOD ? std::optional(targetLOD_) : std::nullopt;
}

void BaseResourceLoaderObject::SetCacheZeroLodIsEnabled(bool enabled) {
    cacheZeroLodIsEnabled_ = enabled;
    if (!enabled)
        ClearLodCache();
}

void BaseResourceLoaderObject::OnFrame() {
    if (isAutoLoad)
        LoadResources();
}

}  // namespace Corvane
