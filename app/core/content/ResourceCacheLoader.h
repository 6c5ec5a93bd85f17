#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/core/JsonForward.h"
#include "engine/scene/Component.h"
#include "resources/loader/LodLoadParams.h"

namespace Corvane::Kelvara2 {

/// Loads the meshes, textures and templates that the packaged file CachedObjects.json lists, and
/// keeps them loaded, so that they are there when they are first shown.
class ResourceCacheLoader : public Engine::Component {
    ENGINE_CLASS(ResourceCacheLoader)
public:
    struct CacheItem {
        enum class ResourceType { Mesh, Texture, Template };

        std::optional<int> lod;
        ResourceSourceType type;
        std::string path;
        ResourceType resourceType;
        std::string prefix;              // "satellite": the path lies in the folder of their models
        std::optional<bool> isLoaded{};  // none until the load has ended
    };

    /// Everything that is listed has been loaded.
    bool IsComplete() const { return isComplete_; }
    const std::vector<std::shared_ptr<CacheItem>>& Items() const { return items_; }

    void OnCreate() override;

private:
    void LoadConfig(const std::string& path);
    void ParseItems(const Json& data, const char* listKey, CacheItem::ResourceType resourceType);
    void Clear();
    void PrepareResources();
    void Load(const std::shared_ptr<CacheItem>& item);
    void ResourceLoaded(CacheItem& item, bool success);

    std::vector<std::shared_ptr<CacheItem>> items_;
    bool isComplete_ = false;
};

}  // namespace Corvane::Kelvara2
