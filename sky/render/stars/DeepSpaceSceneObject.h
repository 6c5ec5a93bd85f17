#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4x4.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/motion/AnimatedEntity.h"
#include "sky/render/bodies/SkySceneObject.h"

namespace Corvane::Sky {

class DeepSpaceObject;

/// A galaxy, nebula or cluster on a sphere of radius 1 round a camera that stands in the origin:
/// from afar a soft point of fixed size, from near a body, which the subclasses draw. Sizes are
/// pixels.
///
/// An owner makes it, sets `dso` before its first frame, and says in each frame where it stands.
class DeepSpaceSceneObject : public SkySceneObject {
    ENGINE_CLASS(DeepSpaceSceneObject)
public:
    DeepSpaceObject* dso = nullptr;
    Engine::Color color;
    // Over how many multiples of the least size point and body fade
    float fadePointColorRate = 4, fadeColorRate = 4;
    MathLib::AnimatedFloat opacityAnimation;
    float bodyOpacity = 0;
    Engine::Ref<Engine::Node> point;
    Engine::Ref<Engine::MeshFilter> pointMeshFilter;
    Engine::Ref<Engine::MeshRenderer> pointRenderer;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;  // the body's; may be missing
    Engine::Matrix4x4 mvp1 = Engine::Matrix4x4::Identity;

    Sky::SkyObject* SkyObject() const override;
    void OnStart() override;
    void OnFrame() override;
    virtual void UpdateColor(const Engine::Color& newColor, float pointAlpha, float bodyAlpha);
    /// Subclasses load what their body needs and call `ResourcesLoaded` when it is there. It is
    /// asked for when the object grows or is selected, and given back a while after it shrank.
    virtual void LoadResources() {}
    virtual void UnloadResources() {}
    /// The body appears.
    virtual void ResourcesLoaded();
    /// Fades the body out, or turns a running fade. True: no animation was started or changed.
    virtual bool ShowVisibily(bool value);
    virtual void Rotate(const MathLib::QuaternionD& rotation);
    void OnDestroy() override;

    /// From its next frame on it stands in this direction, so many times larger than from the Sun.
    void Place(const MathLib::Vector3D& newDirection, double newMagnification);
    /// For an object that isn't to be seen, whose frames don't run: gives back what its body needs,
    /// unless somebody is on the way there.
    void LetGo();

    struct CrossFade {
        float excess;  // above the threshold between point and body, in least sizes
        float body, point;
    };
    /// Of an object of this size. A busy one keeps its point, below the body.
    static CrossFade FadeAt(float pixelSize, float leastSize, float pointRate, float colorRate,
                            float opacity, bool isBusy);

protected:
    /// Of this frame.
    CrossFade Fade() const;
    void UpdateTransform(Engine::MeshRenderer& renderer);
    /// `mvp1` for this node.
    void UpdateMatrixOf(const Engine::Node& node);

private:
    void OnStyleChanged();
    void UpdatePlace();
    void UpdatePoint();
    void UpdateResources();
    void Unload();

    Engine::Subscription styleHandler_;
    std::optional<MathLib::Vector3D> direction_;
    double magnification_ = 1;
    std::optional<Engine::Vector3> scaleFromSun_;
    bool isLoaded_ = false;  // or asked for
    float shrunkFor_ = 0;    // seconds
};

}  // namespace Corvane::Sky
