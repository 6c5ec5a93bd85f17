#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/Ref.h"
#include "resources/loader/ResourceKind.h"

namespace Corvane {

/// What a load work may deliver.
class LoadResult {
public:
    virtual ~LoadResult() = default;
};

/// The part of all handles that doesn't depend on the kind of resource.
///
/// A subclass that releases something overrides `Dispose(bool)` and calls its own with false in its
/// destructor, where virtual calls no longer reach it.
class LodResourceBase : public LoadResult {
public:
    ~LodResourceBase() override;
    LodResourceBase(const LodResourceBase&) = delete;
    LodResourceBase& operator=(const LodResourceBase&) = delete;

    const std::string& Name() const { return name_; }
    /// The level that was found, which may be lower than the one that was asked for.
    const std::optional<int>& Lod() const { return lod_; }
    ResourceKind Kind() const { return kind_; }
    /// Null once disposed.
    const Engine::Ref<Engine::Asset>& AnyAsset() const { return asset_; }

    /// Gives the resource back, which leaves memory some frames after its last holder did so. The
    /// destructor does the same. Any thread; a second call does nothing.
    void Dispose() { Dispose(true); }

protected:
    LodResourceBase(ResourceKind kind, Engine::Ref<Engine::Asset> asset, std::string name,
                    std::optional<int> lod);
    /// `disposing` is false in the destructor.
    virtual void Dispose(bool disposing);

private:
    ResourceKind kind_;
    Engine::Ref<Engine::Asset> asset_;
    std::string name_;
    std::optional<int> lod_;
};

/// What callers hold: a mesh, texture, material or component template that stays loaded meanwhile.
template <class T>
class LodResource : public LodResourceBase {
public:
    /// Null once disposed.
    Engine::Ref<T> Asset() const { return AnyAsset().template As<T>(); }

protected:
    LodResource(Engine::Ref<Engine::Asset> asset, std::string name, std::optional<int> lod)
        : LodResourceBase(KindOf<T>, std::move(asset), std::move(name), lod) {}
};

using MeshHandle = std::shared_ptr<LodResource<Engine::Mesh>>;
using TextureHandle = std::shared_ptr<LodResource<Engine::Texture>>;
using MaterialHandle = std::shared_ptr<LodResource<Engine::Material>>;
using SceneObjectHandle = std::shared_ptr<LodResource<Engine::Template>>;

/// The result of a pair load. The receiver disposes both.
struct LodMeshAndMaterial : LoadResult {
    LodMeshAndMaterial(MeshHandle mesh, MaterialHandle material)
        : LodMesh(std::move(mesh)), LodMaterial(std::move(material)) {}

    MeshHandle LodMesh;
    MaterialHandle LodMaterial;
};

}  // namespace Corvane
