/*
 * Reads the list of resources on creation and asks the main loader for each of them. LoadConfig
 * turns the file into items, PrepareResources starts the loads, and each outcome ends in
 * ResourceLoaded, which marks the item and checks anew whether all are there. One failed item
 * keeps the whole from being complete.
 */
#include "app/core/content/ResourceCacheLoader.h"

#include <algorithm>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Ref.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "resources/loader/LodResourceLoaderExtensions.h"
#include "sky/model/PathManager.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::ResourceCacheLoader, "Corvane.Kelvara2.ResourceCacheLoader")

using ResourceType = ResourceCacheLoader::CacheItem::ResourceType;
namespace Persistent = LodResourceLoaderExtensions;

void ResourceCacheLoader::Describe(Engine::ClassBuilder<ResourceCacheLoader>&) {}

void ResourceCacheLoader::OnCreate() {
    LoadConfig((Engine::Application::PackagedDataPath() / "CachedObjects.json").string());
    // Comes before the loads, because it throws out persistent resources that nobody uses.
    Clear();
    PrepareResources();
}

void ResourceCacheLoader::LoadConfig(const std::string& path) {
    // Without a readable list there are no items and no loads, so IsComplete stays false.
    const std::optional<std::string> text = Utils::LoadTextFromStreamingAssets(path);
    if (!text)
        return;
    const Json data = Engine::ParseJson(*text);
    if (!data.is_object())
        return;
    ParseItems(data, "meshes", ResourceType::Mesh);
    ParseItems(data, "textures", ResourceType::Texture);
    ParseItems(data, "templates", ResourceType::Template);
}

void ResourceCacheLoader::ParseItems(const Json& data, const char* listKey,
                                     ResourceType resourceType) {
    const auto list = data.find(listKey);
    if (list == data.end() || !list->is_array())
        return;
    for (const Json& entry : *list) {
        // Each entry has its own try, so a missing key or a wrong type costs that entry alone.
        // Only the prefix may be left out.
        try {
            // A negative number means that no level is asked for: -1 becomes none, while 0 and 2
            // stay.
            const int lod = entry.at("lod").get<int>();
            items_.push_back(std::make_shared<CacheItem>(CacheItem{
                .lod = lod < 0 ? std::nullopt : std::optional(lod),
                .type = ResourceSourceType(entry.at("type").get<int>()),
                .path = entry.at("path").get<std::string>(),
                .resourceType = resourceType,
                .prefix = entry.value("prefix", ""),
            }));
        } catch (const Json::exception&) {
            Engine::Log::Warning("SelectionPanelCache: can't parse item: " + entry.dump());
        }
    }
}

void ResourceCacheLoader::Clear() {
    for (const auto& item : items_)
        item->isLoaded.reset();
    LodResourceCache::RemoveAndDisposeUnusedPersistentResources();
    isComplete_ = false;
}

void ResourceCacheLoader::PrepareResources() {
    for (const auto& item : items_) {
        // Items without an outcome and failed ones are both loaded; only a success is skipped.
        if (!item->isLoaded.value_or(false))
            Load(item);
    }
}

void ResourceCacheLoader::Load(const std::shared_ptr<CacheItem>& item) {
    LodResourceLoader& loader = LodResourceLoader::MainLoader();
    const Engine::Ref<ResourceCacheLoader> self(this);
    // The load may end when this component is gone, hence the test of self. The item is shared
    // with the callback, so it is still there.
    const auto loaded = [self, item](const auto& handle) {
        if (self)
            self->ResourceLoaded(*item, handle != nullptr);
    };
    // One that was known at once isn't reported.
    const auto begin = [&](const auto& work) {
        if (work->IsCompleted())
            loaded(work->LoadedResource());
    };
    switch (item->resourceType) {
        case ResourceType::Mesh:
            return begin(Persistent::EnqueueLoadMeshAsync(loader, item->path, item->lod, loaded,
                                                          item->type, nullptr, true));
        case ResourceType::Texture:
            return begin(Persistent::EnqueueLoadTextureAsync(loader, item->path, item->lod, loaded,
                                                             item->type, nullptr, true));
        case ResourceType::Template: {
            std::string path = item->path;
            // The folder comes from the function that PathManagerTune::Init sets, so Init has to
            // run earlier. The item keeps its short path.
            if (item->prefix == "satellite")
                path = Sky::PathManager::Current().SatelliteModelPathPrefix() + "/" + path;
            return begin(Persistent::EnqueueLoadSceneObjectAsync(loader, path, item->lod, loaded,
                                                                 item->type, nullptr, true));
        }
    }
}

void ResourceCacheLoader::ResourceLoaded(CacheItem& item, bool success) {
    item.isLoaded = success;
    // An item still under way counts as not loaded: with two of three done this is false, and the
    // third success makes it true.
    isComplete_ = std::ranges::all_of(
        items_, [](const auto& each) { return each->isLoaded.value_or(false); });
}

}  // namespace Corvane::Kelvara2
