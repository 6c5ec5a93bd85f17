/*
 * Gives loaded assets back when their handles end, each kind by its own route: the built-in
 * loader, the bundle loader, the texture manager, the engine or the counts of the cache. An
 * explicit Dispose and the destructor meet in Dispose(bool), where the subclasses guard against a
 * second run, post their release and then let the base clear the asset. The posted action holds
 * its own copies, because the handle may be gone when the next frame runs it.
 */
#include "resources/loader/LodHandles.h"

#include <utility>

#include "foundation/threads/Dispatcher.h"
#include "resources/loader/AssetBundleLoader.h"
#include "resources/loader/EngineResourcesLoader.h"
#include "resources/loader/LodResourceCache.h"
#include "resources/textures/TextureManager.h"

namespace Corvane {

LodResourceBase::LodResourceBase(ResourceKind kind, Engine::Ref<Engine::Asset> asset,
                                 std::string name, std::optional<int> lod)
    : kind_(kind), asset_(std::move(asset)), name_(std::move(name)), lod_(lod) {}

LodResourceBase::~LodResourceBase() = default;

// Clears only the asset. Name, level and kind stay, so the cache id of a disposed handle can still
// be worked out.
void LodResourceBase::Dispose(bool) {
    asset_ = nullptr;
}

void PostRelease(std::function<void()> action) {
    if (Dispatcher::HasInstance())
        Dispatcher::Add(std::move(action));
}

template <class T>
void LodSimpleResource<T>::Dispose(bool disposing) {
    if (std::exchange(disposed_, true))
        return;
    switch (source_) {
        case ResourceSourceType::BuiltInResource:
            PostRelease([asset = this->AnyAsset()] { EngineResourcesLoader::Unload(asset); });
            break;
        case ResourceSourceType::StreamingAssetsAssetBundle:
        case ResourceSourceType::DownloadableAssetBundle:
        case ResourceSourceType::LocalAssetBundle:
            PostRelease([asset = this->AnyAsset()] { AssetBundleLoader::UnloadAsset(asset); });
            break;
        // Raw files have nothing to unload here; LodFileTexture tells the texture manager instead.
        default:
            break;
    }
    LodResource<T>::Dispose(disposing);
}

LodFileTexture::LodFileTexture(const Engine::Ref<Engine::Texture>& texture, std::string name,
                               std::optional<int> lod, ResourceSourceType source,
                               std::string nameForTextureManager, int desiredSize)
    : LodSimpleResource(texture, std::move(name), lod, source),
      nameForTextureManager_(std::move(nameForTextureManager)),
      desiredSize_(desiredSize) {
    // Counted at once but given back only in a later frame, with the same name and size so that
    // the two calls match.
    TextureManager::AddRef(nameForTextureManager_, desiredSize_, texture);
}

LodFileTexture::~LodFileTexture() {
    LodFileTexture::Dispose(false);
}

void LodFileTexture::Dispose(bool disposing) {
    // This flag is separate from the base's. One shared flag, set here, would make the base's
    // Dispose return at once.
    if (std::exchange(disposed_, true))
        return;
    PostRelease([name = nameForTextureManager_, size = desiredSize_] {
        TextureManager::RemoveRef(name, size);
    });
    LodSimpleResource::Dispose(disposing);
}

LodMaterial::LodMaterial(const Engine::Ref<Engine::Material>& material, std::string name,
                         std::optional<int> lod, std::vector<TextureHandle> children,
                         bool doNotDestroyMaterial)
    : LodResource(material, std::move(name), lod),
      children_(std::move(children)),
      doNotDestroyMaterial_(doNotDestroyMaterial) {}

LodMaterial::~LodMaterial() {
    LodMaterial::Dispose(false);
}

void LodMaterial::Dispose(bool disposing) {
    if (std::exchange(disposed_, true))
        return;
    if (!doNotDestroyMaterial_)
        PostRelease([material = AnyAsset()] { Engine::Destroy(material.Get()); });
    // In the destructor they look after themselves: others may hold them too.
    if (disposing)
        for (const TextureHandle& child : children_)
            child->Dispose();
    LodResource::Dispose(disposing);
}

template <class T>
RefCountedLodResource<T>::RefCountedLodResource(std::shared_ptr<LodResourceBase> target,
                                                std::optional<int> lod)
    : LodResource<T>(target->AnyAsset(), target->Name(), lod), original_(std::move(target)) {
    // Counts under the target's own level, whatever level this handle reports.
    LodResourceCache::IncrementRefCount(original_);
}

template <class T>
void RefCountedLodResource<T>::Dispose(bool disposing) {
    if (!original_)
        return;
    // Taking the target out marks this handle as disposed. With two handles on one mesh, the first
    // release leaves a count of 1 and the mesh stays. The second leaves none, and unless the mesh
    // is also persistent the target is disposed, which posts its own unload for a further frame.
    PostRelease([target = std::exchange(original_, nullptr)] {
        const LodResourceCache::CacheId id = LodResourceCache::IdOf(*target);
        LodResourceCache::DecrementRefCount(id);
        if (!LodResourceCache::HasResource(id))
            target->Dispose();
    });
    LodResource<T>::Dispose(disposing);
}

// The members above are defined only in this file, so a new asset type needs its line here to
// link.
template class LodSimpleResource<Engine::Mesh>;
template class LodSimpleResource<Engine::Texture>;
template class LodSimpleResource<Engine::Template>;
template class RefCountedLodResource<Engine::Mesh>;
template class RefCountedLodResource<Engine::Texture>;
template class RefCountedLodResource<Engine::Template>;

}  // namespace Corvane
