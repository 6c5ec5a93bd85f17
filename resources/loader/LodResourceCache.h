#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "resources/loader/LodResource.h"

/// What is loaded, so that all users of a resource share it. Counts are the numbers of handles that
/// users hold. Main thread.
namespace Corvane::LodResourceCache {

struct CacheId {
    std::string Name;
    std::optional<int> Lod;
    ResourceKind Type = ResourceKind::None;

    auto operator<=>(const CacheId&) const = default;
};
/// "[CacheId: Name=Planets/Earth, Lod=2, Type=Mesh]"
std::string TextOf(const CacheId& id);

using Resource = std::shared_ptr<LodResourceBase>;

CacheId IdOf(const LodResourceBase& resource);

/// Whether it is in use or persistent.
bool HasResource(const CacheId& id);
Resource GetResource(const CacheId& id);
/// The new count; the smallest integer for none.
int32_t IncrementRefCount(const Resource& resource);
int32_t DecrementRefCount(const CacheId& id);

/// Keeps a resource loaded though nobody uses it. False when one with its id is kept already.
bool AddPersistentResource(const Resource& resource);
/// Neither disposes anything. False when it wasn't kept.
bool RemovePersistentResource(const CacheId& id);
/// Gives up all that is kept. What others use stays loaded.
void RemoveAndDisposeUnusedPersistentResources();

}  // namespace Corvane::LodResourceCache
