#pragma once

#include <functional>
#include <optional>

#include "engine/scene/Component.h"

namespace Corvane {

/// Keeps what a node shows at the level of detail that its owner wants. The owner installs
/// `NeededLOD` and calls `LoadResources` every frame, or leaves that to `isAutoLoad`.
class BaseResourceLoaderObject : public Engine::Component {
    ENGINE_CLASS(BaseResourceLoaderObject)

public:
    std::function<int()> NeededLOD;
    /// Called with the wanted level once all of it was accepted. What is on display may be of
    /// another level, when there is nothing better.
    std::function<void(int)> LoadingComplete;
    bool isAutoLoad = false;
    /// Somebody looks at it or flies there: it doesn't wait for its turn among the others.
    bool isAwaited = false;

    /// Begins a load when the wanted level has changed.
    void LoadResources();
    virtual void UnloadResources();
    /// Whether all that belongs to it is on display.
    virtual bool IsReady() const { return true; }
    virtual void ClearLodCache() {}

    bool IsLoading() const { return isLoading_; }
    /// The level last asked for; none without `NeededLOD`.
    std::optional<int> Lod() const;
    /// Whether levels that were shown once stay loaded.
    bool CacheZeroLodIsEnabled() const { return cacheZeroLodIsEnabled_; }
    void SetCacheZeroLodIsEnabled(bool enabled);

protected:
    static constexpr int NoLod = -1;

    virtual void LoadTargetLOD() {}
    void OnStart() override { isLoading_ = false; }
    void OnFrame() override;

    int targetLOD_ = NoLod;
    bool isLoading_ = false;

private:
    bool cacheZeroLodIsEnabled_ = false;
};

}  // namespace Corvane
