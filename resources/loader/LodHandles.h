#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "resources/loader/LodLoadParams.h"
#include "resources/loader/LodResource.h"

/// The kinds of handles that the loader makes. Callers see them as `LodResource`.
namespace Corvane {

/// Runs the action in the next frame; without a Dispatcher it is dropped. Any thread.
void PostRelease(std::function<void()> action);

/// A mesh, texture or template as it came from its source, not yet shared.
template <class T>
class LodSimpleResource : public LodResource<T> {
public:
    LodSimpleResource(const Engine::Ref<T>& asset, std::string name, std::optional<int> lod,
                      ResourceSourceType source)
        : LodResource<T>(asset, std::move(name), lod), source_(source) {}
    ~LodSimpleResource() override { LodSimpleResource::Dispose(false); }

protected:
    void Dispose(bool disposing) override;

private:
    ResourceSourceType source_;
    bool disposed_ = false;
};

/// A texture out of a raw file, which the texture manager shares.
class LodFileTexture : public LodSimpleResource<Engine::Texture> {
public:
    LodFileTexture(const Engine::Ref<Engine::Texture>& texture, std::string name,
                   std::optional<int> lod, ResourceSourceType source,
                   std::string nameForTextureManager, int desiredSize);
    ~LodFileTexture() override;

protected:
    void Dispose(bool disposing) override;

private:
    std::string nameForTextureManager_;
    int desiredSize_;
    bool disposed_ = false;
};

/// Owns its material, unless that is the caller's, and the handles of its textures.
class LodMaterial : public LodResource<Engine::Material> {
public:
    LodMaterial(const Engine::Ref<Engine::Material>& material, std::string name,
                std::optional<int> lod, std::vector<TextureHandle> children,
                bool doNotDestroyMaterial);
    ~LodMaterial() override;

protected:
    void Dispose(bool disposing) override;

private:
    std::vector<TextureHandle> children_;
    bool doNotDestroyMaterial_;
    bool disposed_ = false;
};

/// One user's share in a resource of the cache.
template <class T>
class RefCountedLodResource : public LodResource<T> {
public:
    RefCountedLodResource(std::shared_ptr<LodResourceBase> target, std::optional<int> lod);
    ~RefCountedLodResource() override { RefCountedLodResource::Dispose(false); }

protected:
    void Dispose(bool disposing) override;

private:
    std::shared_ptr<LodResourceBase> original_;  // null once disposed
};

/// Calls the function with the type that belongs to the kind; other kinds give a default result.
template <class F>
auto WithTypeOf(ResourceKind kind, F function) {
    switch (kind) {
        case ResourceKind::Mesh:
            return function(std::type_identity<Engine::Mesh>());
        case ResourceKind::Texture:
            return function(std::type_identity<Engine::Texture>());
        case ResourceKind::SceneObject:
            return function(std::type_identity<Engine::Template>());
        default:
            return decltype(function(std::type_identity<Engine::Mesh>()))();
    }
}

}  // namespace Corvane
