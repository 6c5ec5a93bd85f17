#pragma once

#include <memory>

#include "engine/core/Event.h"
#include "engine/math/Vector2.h"
#include "foundation/motion/AnimatedEntity.h"
#include "foundation/numbers/Vector3D.h"
#include "resources/loader/LodResourceLoader.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// The inside of a planet: a model of two halves, one of which turns open about the axis. The
/// living globe stays where it is and is drawn only outside the opening: while the layer is shown,
/// all materials of the body compare with the stencil, in which this layer marks where they may
/// appear.
///
/// "Model" stands for the frame in which the body's radius is 1 and −z looks out of the opening's
/// middle. `tools/interiors` makes the halves and describes them.
class InteriorSurface : public BaseSurface {
    ENGINE_CLASS(InteriorSurface)
public:
    // Of the template
    float angle = 100;                               // degrees
    float animationTime = 2;                         // seconds
    Engine::Ref<Engine::Node> o1, o2;                // the half that stays and the one that turns
    Engine::Ref<Engine::MeshRenderer> mask, unmask;  // begin and end the marked part of the screen
    Engine::Ref<Engine::MeshRenderer>
        gap;  // marks where one sees through the opening past the body

    bool IsShown() const { return shown; }
    /// False until it is loaded, and for a body whose model can't be.
    bool HasModel() const { return countLoaded == 3 && !failed_; }

    MathLib::Vector3D TransformPoint(const Engine::Vector3& model) const;
    Engine::Vector3 InverseTransformPoint(const MathLib::Vector3D& scene) const;
    /// Pixels from the middle of the screen.
    Engine::Vector2 LocalPointToScreenCentered(const Engine::Vector3& model) const;

    void Init(BaseBody* body) override;
    void Show() override;
    void Hide() override;
    void UpdateMaterial() override;
    void OnFrame() override;
    /// One whose files are missing is ready, too: it shows nothing and holds nothing up.
    bool IsReady() const override { return countLoaded == 3; }
    void LoadResources() override;
    void UnloadResources() override;
    // The model lies below the body and needs no matrix.
    void UpdateTransformation(const Engine::Matrix4x4&) override {}
    void UpdateTransformation() override {}

    void OnEnable() override;
    void OnDisable() override;

private:
    using MeshHandle = std::shared_ptr<LodResource<Engine::Mesh>>;
    using TextureHandle = std::shared_ptr<LodResource<Engine::Texture>>;

    void FinishHide();
    void Accept(const std::shared_ptr<LodResourceBase>& resource,
                const std::function<void()>& show);
    void ShowHalf(Engine::Node& half, const MeshHandle& mesh);
    void ShowPicture(Engine::MeshRenderer& renderer);
    void MakeRim(Engine::Node& half);
    void UpdateOpening();
    void SortMaterials(int order);

    Engine::Ref<Engine::MeshRenderer> o1Renderer, o2Renderer;
    MeshHandle mesh1, mesh2;
    TextureHandle tex1;
    MathLib::AnimatedQuaternion rotAnim;
    bool shown = false;
    int countLoaded = -1;  // -1 while unloaded
    int loads_ = 0;        // tells late answers from those of the last request
    bool failed_ = false;
    Engine::Vector3 halfAxes_ = Engine::Vector3::One;
    Engine::Subscription sorted_;
};

}  // namespace Corvane::Sky
