/*
 * Finds loaded resources by name, level and kind in two tables: one counts the handles in use, the
 * other keeps resources loaded without users. Lookups ask the counted table first and the
 * persistent one after it. Both file a resource under the id made by IdOf, so it is found only
 * under the level that it reports itself.
 */
#include "resources/loader/LodResourceCache.h"

#include <fmt/format.h>

#include <map>
#include <utility>

#include "engine/runtime/Application.h"
#include "resources/loader/RefCounting.h"

namespace Corvane::LodResourceCache {

namespace {

struct State {
    IdentifiedRefCounting<CacheId, Resource> counted;
    std::map<CacheId, Resource> persistent;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

}  // namespace

std::string TextOf(const CacheId& id) {
    // Indexed by the number of the kind, so the order must follow ResourceKind.
    constexpr const char* Names[] = {"",         "Mesh",     "Texture",
                                     "Material", "Template", "MeshAndMaterial"};
    return fmt::format("[CacheId: Name={}, Lod={}, Type={}]", id.Name,
                       id.Lod ? std::to_string(*id.Lod) : "", Names[static_cast<int>(id.Type)]);
}

CacheId IdOf(const LodResourceBase& resource) {
    return {resource.Name(), resource.Lod(), resource.Kind()};
}

bool HasResource(const CacheId& id) {
    return GetResource(id) != nullptr;
}

Resource GetResource(const CacheId& id) {
    if (id.Name.empty())
        return nullptr;
    if (const Resource counted = Shared().counted.GetCachedObj(id))
        return counted;
    const auto kept = Shared().persistent.find(id);
    return kept == Shared().persistent.end() ? nullptr : kept->second;
}

int32_t IncrementRefCount(const Resource& resource) {
    return Shared().counted.IncrementRefCount(resource ? IdOf(*resource) : CacheId(), resource);
}

int32_t DecrementRefCount(const CacheId& id) {
    // An id without a name becomes the empty id, whatever its level and type, just as a null
    // resource does when counting up.
    return Shared().counted.DecrementRefCountOf(id.Name.empty() ? CacheId() : id);
}

bool AddPersistentResource(const Resource& resource) {
    return resource && Shared().persistent.emplace(IdOf(*resource), resource).second;
}

bool RemovePersistentResource(const CacheId& id) {
    return Shared().persistent.erase(id) > 0;
}

void RemoveAndDisposeUnusedPersistentResources() {
    // The table is emptied before the first Dispose, so a HasResource call made from then on goes
    // by the counts alone.
    for (const auto& [id, resource] : std::exchange(Shared().persistent, {}))
        resource->Dispose();
}

}  // namespace Corvane::LodResourceCache
