#pragma once

#include "resources/loader/BaseResourceLoaderObject.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// A layer whose mesh and maps come through the resource loader on the same node.
class BaseLoadingSurface : public BaseSurface {
    ENGINE_CLASS(BaseLoadingSurface)
public:
    /// Looked up once; null when the node has none.
    BaseResourceLoaderObject* loader() const;

    void LoadResources() override;
    void UnloadResources() override;
    bool IsReady() const override;
    void OnFrame() override;
    /// Subclasses install it as a callback of the loader.
    virtual void LoadingComplete(int lod);

private:
    mutable Engine::Ref<BaseResourceLoaderObject> _loader;
};

}  // namespace Corvane::Sky
