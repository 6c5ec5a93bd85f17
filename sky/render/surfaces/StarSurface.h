/*
 * Declares a component that holds the handles of its loaded assets beside the renderer and filter
 * that show them. Two level numbers and two flags track loading: what was asked for, what is
 * shown, whether a request is open and whether there is something to see.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"
#include "resources/loader/LodResource.h"
#include "sky/render/stars/BaseStarSize.h"

namespace Corvane::Sky {

class SkyObject;

/// A star's globe that loads what it shows by itself. Nothing in this program makes one.
class StarSurface : public Engine::Component {
    ENGINE_CLASS(StarSurface)
public:
    static constexpr float BaseStarSize = Sky::BaseStarSize;
    static constexpr int MAX_LODS = 4;

    SkyObject* skyObject = nullptr;
    Engine::Color color = Engine::Color::White;
    float Size = BaseStarSize;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    /// By level of detail; empty ones stand for the next lower.
    std::vector<std::string> shaders = std::vector<std::string>(MAX_LODS);
    std::string meshPrefix;
    std::string textureName;
    float Speed = 0.3f;
    // The level on show, or −1 while nothing is loaded. Take sets it once a result is accepted.
    int currentLOD = -1;
    // The level last asked for, set before the load starts; LoadResources compares against it to
    // avoid asking twice.
    int targetLOD = -1;
    MeshHandle lodMesh;
    MaterialHandle lodMaterial;

    static const std::string& ResourcesByLOD(int lod, const std::vector<std::string>& names);

    virtual void SurfaceUpdate();
    virtual void UpdateMaterial();
    // A null handle empties the filter.
    virtual void UpdateMesh(const MeshHandle& mesh);
    virtual float PixelSize() const;
    virtual void LoadResources();
    virtual int LODNumber() const;
    /// Only while its node is inactive.
    virtual void UnloadResources();
    virtual bool IsReady() const { return isReady_; }
    virtual void SetIsReady(bool ready) { isReady_ = ready; }
    virtual void UpdateTransformation();

    void OnStart() override;
    void OnFrame() override { SurfaceUpdate(); }
    void OnWillRender(Engine::Camera& camera) override;

private:
    // Ends the open request, even when the pair is null.
    void Take(const std::shared_ptr<LodMeshAndMaterial>& pair);
    Engine::Ref<Engine::Texture> GradientTexture();

    Engine::Ref<Engine::Texture> gradientTexture_;
    // Set from the request until Take; UnloadResources leaves it alone, as the load still runs.
    bool isLoading_ = false;
    bool isReady_ = false;
};

}  // namespace Corvane::Sky
