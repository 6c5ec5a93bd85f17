/*
 * Keeps the mesh, renderer, material and texture of a node in step with the fields of a sprite.
 * Setters either act at once or raise dirty flags that OnLayout works off; both ways, when they
 * succeed, end in UpdateMesh of the derived class and then UpdateColors. Loading picks a variant
 * for the pixel scale and notes its scale in uvScale, from which ScaledUVSize and the derived
 * meshes get their coordinates. CheckMesh has to run before code that uses meshRenderer_ directly.
 */
#include "ui/toolkit/drawing/SpriteBase.h"

#include <fmt/format.h>

#include <utility>

#include "engine/assets/Resources.h"
#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Material;
using Engine::Mesh;
using Engine::MeshFilter;
using Engine::MeshRenderer;
using Engine::Ref;
using Engine::Texture;
using Engine::Vector2;

ENGINE_REGISTER(SpriteBase, "Corvane.Interface.SpriteBase")

void SpriteBase::Describe(Engine::ClassBuilder<SpriteBase>& c) {
    c.Field("uv_left", &SpriteBase::uv_left)
        .Field("uv_top", &SpriteBase::uv_top)
        .Field("uv_width", &SpriteBase::uv_width)
        .Field("uv_height", &SpriteBase::uv_height)
        .Field("uv_size", &SpriteBase::uv_size)
        .Field("material", &SpriteBase::material)
        .Field("optionalTexture", &SpriteBase::optionalTexture)
        .Field("textureName", &SpriteBase::textureName)
        .Field("textureFolder", &SpriteBase::textureFolder);
}

namespace {

constexpr std::string_view FirstVariant = "@1";

// A search needs a pixel scale above 1 and a name that ends in "@1": "button@1" gives the prefix
// "button". A search that finds nothing gives back the origin, with scale set to 1.
template <class T>
Ref<T> VariantOf(const Ref<T>& origin, std::string_view folder, float pixelScale, float& scale) {
    if (!origin || pixelScale <= 1 || !origin->Name().ends_with(FirstVariant))
        return origin;
    std::string_view prefix = origin->Name();
    prefix.remove_suffix(FirstVariant.size());
    const Ref<T> found = SpriteBase::AppropriateResource<T>(prefix, folder, pixelScale, scale);
    return found ? found : origin;
}

}  // namespace

template <class T>
Ref<T> SpriteBase::AppropriateResource(std::string_view prefix, std::string_view folder,
                                       float currentPixelScale, float& scale) {
    if (prefix.empty())
        return nullptr;
    const auto load = [&](float variant) {
        return Engine::Resources::Load<T>(fmt::format("{}/{}@{}", folder, prefix, variant));
    };
    // The exact scale comes first because the steps of 0.5 below would miss one like 1.25.
    if (const Ref<T> exact = load(currentPixelScale)) {
        scale = currentPixelScale;
        return exact;
    }
    scale = 1;
    Ref<T> best;
    // Later finds replace smaller ones until one reaches the wanted scale. For 1.75 the loop tries
    // 1, 1.5 and 2 and stops if "@2" exists; otherwise it goes on to 2.5 and 3, and failing those
    // keeps the largest smaller one. At 0.5 or less the loop does not run.
    for (float variant = 1; variant < 2 * currentPixelScale; variant += 0.5f) {
        const Ref<T> found = load(variant);
        if (!found)
            continue;
        scale = variant;
        best = found;
        if (variant >= currentPixelScale)
            break;
    }
    return best;
}

// The template is defined in a source file, so the types that others use have to be instantiated
// here.
template Ref<Texture> SpriteBase::AppropriateResource<Texture>(std::string_view, std::string_view,
                                                               float, float&);
template Ref<Material> SpriteBase::AppropriateResource<Material>(std::string_view, std::string_view,
                                                                 float, float&);

Ref<Material> SpriteBase::AppropriateInterfaceMaterial(const Ref<Material>& origin,
                                                       float currentPixelScale, float& scale) {
    return VariantOf(origin, "Materials/Interface", currentPixelScale, scale);
}

Ref<Texture> SpriteBase::AppropriateInterfaceTexture(const Ref<Texture>& origin,
                                                     float currentPixelScale, float& scale) {
    return VariantOf(origin, "Textures/Interface", currentPixelScale, scale);
}

// --- Picture and material ---

bool SpriteBase::SetTexture(const std::string& folder, const std::string& name) {
    // A texture is written into the material, so from here on ActualMaterial and SetMaterialSync
    // turn to the renderer's own instead of the shared one.
    sharedMaterialAvailable_ = false;
    CheckMesh();
    if (HasOwnScale())
        return SetTextureSync(folder, name);
    SetTextureAsync(folder, name);
    return false;
}

bool SpriteBase::SetTexture(const Ref<Texture>& texture) {
    const bool sync = HasOwnScale();
    sharedMaterialAvailable_ = false;
    optionalTexture = texture;
    CheckMesh();
    if (sync)
        return SetTextureSync(texture);
    textureDirty_ = true;
    return false;
}

bool SpriteBase::SetTexture(const Ref<Texture>& texture, bool sync) {
    sharedMaterialAvailable_ = false;
    optionalTexture = texture;
    CheckMesh();
    if (sync)
        SetTextureSync(texture);
    else
        textureDirty_ = true;
    return sync;
}

bool SpriteBase::SetMaterial(const Ref<Material>& newMaterial) {
    material = newMaterial;
    if (HasOwnScale())
        return SetMaterialSync(newMaterial);
    SetMaterialAsync(newMaterial);
    return false;
}

void SpriteBase::SetTextureAsync(const std::string& folder, const std::string& name) {
    // An old texture would win over the new name; without it OnLayout loads by name.
    optionalTexture = nullptr;
    textureFolder = folder;
    textureName = name;
    textureDirty_ = true;
}

void SpriteBase::SetTextureAsync(const Ref<Texture>& texture) {
    optionalTexture = texture;
    textureDirty_ = true;
}

void SpriteBase::SetMaterialAsync(const Ref<Material>& newMaterial) {
    material = newMaterial;
    // The new material does not hold the sprite's texture yet, so that has to be put in again.
    // SetMaterialSync drops this flag if there is no texture.
    textureDirty_ = true;
    materialDirty_ = true;
}

bool SpriteBase::SetTextureSync(const std::string& folder, const std::string& name) {
    sharedMaterialAvailable_ = false;
    CheckMesh();
    if (!meshRenderer_->SharedMaterial())
        meshRenderer_->SetSharedMaterial(material);
    if (!meshRenderer_->SharedMaterial())
        return false;
    // This sets uvScale before ShowTexture builds the mesh, which reads it.
    optionalTexture = AppropriateResource<Texture>(name, folder, PixelScale(), uvScale);
    return ShowTexture(optionalTexture);
}

bool SpriteBase::SetTextureSync(Ref<Texture> texture) {
    sharedMaterialAvailable_ = false;
    CheckMesh();
    if (!meshRenderer_->SharedMaterial())
        meshRenderer_->SetSharedMaterial(
            AppropriateInterfaceMaterial(material, PixelScale(), uvScale));
    if (!meshRenderer_->SharedMaterial())
        return false;
    // The texture is resolved after the material, so where both have variants uvScale ends up as
    // the texture's.
    return ShowTexture(AppropriateInterfaceTexture(texture, PixelScale(), uvScale));
}

bool SpriteBase::ShowTexture(const Ref<Texture>& texture) {
    if (!texture)
        return false;
    // The texture has to be in the material before UpdateMesh: with a uv_size of zero,
    // ScaledUVSize takes the size from there.
    meshRenderer_->OwnMaterial()->SetMainTexture(texture);
    UpdateMesh();
    UpdateColors();
    return true;
}

bool SpriteBase::SetMaterialSync(Ref<Material> newMaterial) {
    CheckMesh();
    newMaterial = AppropriateInterfaceMaterial(newMaterial, PixelScale(), uvScale);
    if (!newMaterial)
        return false;
    if (!optionalTexture)
        textureDirty_ = false;  // The material brings its own.
    // Once a texture has been set, the material goes in as the renderer's own, the one that
    // ShowTexture writes to.
    if (sharedMaterialAvailable_)
        meshRenderer_->SetSharedMaterial(newMaterial);
    else
        meshRenderer_->SetOwnMaterial(newMaterial);
    UpdateMesh();
    UpdateColors();
    return true;
}

Ref<Material> SpriteBase::ActualMaterial() const {
    MeshRenderer* renderer = GetMeshRenderer();
    if (!renderer)
        return nullptr;
    return sharedMaterialAvailable_ ? renderer->SharedMaterial() : renderer->OwnMaterial();
}

Ref<Texture> SpriteBase::OptionalTexture() {
    if (optionalTexture || textureName.empty() || textureFolder.empty())
        return optionalTexture;
    // The scale found here is dropped, so that a mere question does not change the uvScale that
    // the present mesh was built with.
    float scale = 1;
    return AppropriateResource<Texture>(textureName, textureFolder, PixelScale(), scale);
}

Ref<Texture> SpriteBase::RealTex() {
    if (const Ref<Texture> texture = OptionalTexture())
        return texture;
    const Ref<Material> actual = ActualMaterial();
    return actual ? actual->MainTexture() : nullptr;
}

// --- Mesh ---

MeshFilter* SpriteBase::GetMeshFilter() const {
    // Looked up at first use and then kept; while there is none, the next call looks again.
    if (!meshFilter_)
        meshFilter_ = GetNode()->Get<MeshFilter>();
    return meshFilter_.Get();
}

MeshRenderer* SpriteBase::GetMeshRenderer() const {
    if (!meshRenderer_)
        meshRenderer_ = GetNode()->Get<MeshRenderer>();
    return meshRenderer_.Get();
}

void SpriteBase::CheckMesh() {
    if (!GetMeshFilter())
        meshFilter_ = GetNode()->Add<MeshFilter>();
    if (!meshFilter_->OwnMesh())
        meshFilter_->SetOwnMesh(Engine::Make<Mesh>());
    if (!GetMeshRenderer())
        meshRenderer_ = GetNode()->Add<MeshRenderer>();
}

// Colours are stored per vertex, so this has to follow UpdateMesh, which may change the number of
// vertices. finalColor is kept for OnLayout to compare with.
void SpriteBase::UpdateColors() {
    finalColor = ColorWithFinalAlpha();
    const Ref<Mesh> mesh = GetMeshFilter() ? meshFilter_->OwnMesh() : nullptr;
    if (mesh)
        mesh->SetColors(std::vector<Engine::Color>(mesh->VertexCount(), finalColor));
    // Rows with a clear ground are many, and pixels that nobody sees cost as much as others.
    if (MeshRenderer* renderer = GetMeshRenderer())
        renderer->SetEnabled(finalColor.a > 0);
}

Vector2 SpriteBase::ScaledUVSize() const {
    // The texture's own size is already in pixels of the variant and is not multiplied: a texture
    // of 256 by 128 gives the same as a uv_size of 128 by 64 at uvScale 2.
    if (uv_size.x == 0 && uv_size.y == 0) {
        const Ref<Material> actual = ActualMaterial();
        const Ref<Texture> texture =
            actual && actual->HasProperty("_MainTex") ? actual->MainTexture() : nullptr;
        if (texture)
            return {float(texture->Width()), float(texture->Height())};
    }
    // Without a texture this can be zero, on which Sprite and Sprite9 build no mesh.
    return uv_size * uvScale;
}

// --- Hooks ---

void SpriteBase::OnCreate() {
    Colored::OnCreate();
    // The material comes before the texture, which cannot be shown without one.
    if (material) {
        if (HasOwnScale())
            SetMaterialSync(material);
        else
            SetMaterialAsync(material);
    }
    if (optionalTexture)
        SetTexture(optionalTexture);
}

void SpriteBase::OnLayout() {
    Colored::OnLayout();
    const bool hasName = !textureName.empty() && !textureFolder.empty();
    // A texture named like textureName plus "@" counts as loaded by name and may be dropped for a
    // new scale; one with another name stays. layoutScale_ starts at 0, so the first layout counts
    // as a change too.
    const float pixelScale = PixelScale();
    // Another size of the window may have brought another scale, which has a variant of its own.
    if (std::exchange(layoutScale_, pixelScale) != pixelScale && hasName && optionalTexture &&
        optionalTexture->Name().starts_with(textureName + "@"))
        optionalTexture = nullptr;
    if (!optionalTexture && hasName) {
        textureDirty_ = true;
        optionalTexture =
            AppropriateResource<Texture>(textureName, textureFolder, pixelScale, uvScale);
    }
    // The material goes first, because the texture is written into it.
    if (materialDirty_ && SetMaterialSync(material))
        materialDirty_ = false;
    // A failed attempt keeps its flag, so the next layout tries again, for example once there is a
    // material.
    if (textureDirty_ && SetTextureSync(optionalTexture))
        textureDirty_ = false;

    const Vector2 pictureSize = ScaledUVSize();
    // Catches a new size of the control or picture that the steps above did not draw. A change of
    // colour alone leaves the geometry as it is.
    if (size != prevWorldSize_ || pictureSize != prevBaseSize_) {
        prevWorldSize_ = size;
        prevBaseSize_ = pictureSize;
        UpdateMesh();
        UpdateColors();
    } else if (ColorWithFinalAlpha() != finalColor) {
        UpdateColors();
    }
}

}  // namespace Corvane::Interface
