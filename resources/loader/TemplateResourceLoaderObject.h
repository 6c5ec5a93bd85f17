#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/scene/Node.h"
#include "foundation/threads/ICancelable.h"
#include "resources/loader/BaseResourceLoaderObject.h"
#include "resources/loader/LodLoadParams.h"
#include "resources/loader/LodResource.h"

namespace Corvane {

/// Shows one copy of a component template as a child of its node.
class TemplateResourceLoaderObject : public BaseResourceLoaderObject {
    ENGINE_CLASS(TemplateResourceLoaderObject)

public:
    ResourceSourceType sourceType = ResourceSourceType::BuiltInResource;
    std::string sourcePath;

    /// A load that is running goes on, but its result is thrown away; until a later load replaces
    /// it, the copy on display stays then.
    void UnloadResources() override;
    bool IsReady() const override { return lodObject_ && lodSceneObject_; }
    void ClearLodCache() override { lodCache_.clear(); }

    /// The copy on display; null when there is none.
    Engine::Node* LodSceneObject() const { return lodSceneObject_.Get(); }

protected:
    void LoadTargetLOD() override;

private:
    void LoadCompletion(const SceneObjectHandle& loaded);

    SceneObjectHandle lodObject_;
    Engine::Ref<Engine::Node> lodSceneObject_;
    std::map<int, SceneObjectHandle> lodCache_;  // holds level 0 only
    std::shared_ptr<ICancelable> loadWork_;
    bool cancelLoading_ = false;
};

}  // namespace Corvane
