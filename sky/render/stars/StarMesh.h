#pragma once

#include <cstdint>
#include <functional>

#include "engine/render/MeshRenderer.h"

namespace Corvane::Sky {

/// Draws one chunk of the star field. Chunks 0 and 1 hold the bright stars, each with a size of its
/// own; the stars of later chunks share one.
class StarMesh : public Engine::Component {
    ENGINE_CLASS(StarMesh)
public:
    /// From the file at first, then a copy that no other chunk writes to.
    Engine::Ref<Engine::Material> material;
    float scale = 1;  // of the radii, in pixels
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    /// Gives the material whatever else its shader needs, in each frame.
    std::function<void(StarMesh&)> SetAdditionalParams;

    /// Of all stars, for the information view.
    static float& infoFade();

    float Alpha() const { return alpha; }
    /// A chunk that can't be seen is switched off.
    void SetAlpha(float value);

    void OnCreate() override;
    void OnFrame() override;
    void OnWillRender(Engine::Camera& camera) override;

private:
    float alpha = 1;
    float nearest_ = 0;  // distance of a star from the Sun
    uint64_t seen_ = 0;  // regions of the sky
};

}  // namespace Corvane::Sky
