#pragma once

#include <string>
#include <string_view>

#include "engine/render/Material.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "ui/toolkit/drawing/Colored.h"

namespace Corvane::Interface {

/// A control that draws a picture. Pictures and materials exist in variants for several pixel
/// scales, whose names end in "@1", "@1.5" and so on; the sprite takes the one that fits.
///
/// Changes of picture and material wait for the next layout, unless the control has a scale of its
/// own (`relativeScale`): then they happen inside the call.
class SpriteBase : public Colored {
    ENGINE_CLASS(SpriteBase)

public:
    /// The part of the picture that is shown, from its upper left corner, in the unit of `uv_size`:
    /// normally pixels of the variant "@1".
    float uv_left = 0;
    float uv_top = 0;
    float uv_width = 0;
    float uv_height = 0;
    /// Size of the whole picture. Zero: that of the texture in use, in its own pixels.
    Engine::Vector2 uv_size;

    Engine::Ref<Engine::Material> material;
    /// Wins over the name.
    Engine::Ref<Engine::Texture> optionalTexture;
    std::string textureName;  // Without "@" and scale
    std::string textureFolder;

    // True: it is already shown.
    bool SetTexture(const std::string& folder, const std::string& name);
    bool SetTexture(const Engine::Ref<Engine::Texture>& texture);
    /// `sync` says whether it happens inside the call.
    bool SetTexture(const Engine::Ref<Engine::Texture>& texture, bool sync);
    bool SetMaterial(const Engine::Ref<Engine::Material>& material);

    // Wait for the next layout.
    void SetTextureAsync(const std::string& folder, const std::string& name);
    void SetTextureAsync(const Engine::Ref<Engine::Texture>& texture);
    void SetMaterialAsync(const Engine::Ref<Engine::Material>& material);

    // Happen inside the call. False: there is no such thing, or no material to show it with.
    bool SetTextureSync(const std::string& folder, const std::string& name);
    bool SetTextureSync(Engine::Ref<Engine::Texture> texture);
    bool SetMaterialSync(Engine::Ref<Engine::Material> material);

    /// The one that is drawn with; null before there is one.
    Engine::Ref<Engine::Material> ActualMaterial() const;
    /// The texture that was set, or the one that the name stands for.
    Engine::Ref<Engine::Texture> OptionalTexture();
    /// The same, or else the material's.
    Engine::Ref<Engine::Texture> RealTex();

    /// Makes sure that there are a mesh and a renderer.
    void CheckMesh();
    virtual void UpdateColors();
    /// Size of the whole picture in pixels of the variant in use.
    virtual Engine::Vector2 ScaledUVSize() const;
    virtual void UpdateMesh() = 0;

    void OnCreate() override;
    void OnLayout() override;

    /// The variant for a pixel scale: that one, else the next larger, else the next smaller one.
    /// `scale` becomes what it was drawn for. Null when there is none.
    template <class T>
    static Engine::Ref<T> AppropriateResource(std::string_view prefix, std::string_view folder,
                                              float currentPixelScale, float& scale);
    /// The variant of an asset whose name ends in "@1"; any other is the answer itself, and `scale`
    /// stays.
    static Engine::Ref<Engine::Material> AppropriateInterfaceMaterial(
        const Engine::Ref<Engine::Material>& origin, float currentPixelScale, float& scale);
    static Engine::Ref<Engine::Texture> AppropriateInterfaceTexture(
        const Engine::Ref<Engine::Texture>& origin, float currentPixelScale, float& scale);

protected:
    Engine::MeshFilter* GetMeshFilter() const;
    Engine::MeshRenderer* GetMeshRenderer() const;

    /// What the variant in use was drawn for.
    float uvScale = 1;

private:
    bool HasOwnScale() const { return relativeScale != RelativeScale::as_parent; }
    bool ShowTexture(const Engine::Ref<Engine::Texture>& texture);

    mutable Engine::Ref<Engine::MeshFilter> meshFilter_;
    mutable Engine::Ref<Engine::MeshRenderer> meshRenderer_;
    Engine::Vector2 prevWorldSize_;
    Engine::Vector2 prevBaseSize_;
    float layoutScale_ = 0;                // Pixel scale of the last layout
    bool sharedMaterialAvailable_ = true;  // Until a texture is set
    bool textureDirty_ = false;
    bool materialDirty_ = false;
};

}  // namespace Corvane::Interface
