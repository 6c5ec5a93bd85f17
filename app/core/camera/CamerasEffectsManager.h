#pragma once

#include <vector>

#include "engine/core/Ref.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTarget.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

class BloomEffect;
class BlurEffect;
class ToneMappingEffect;

/// Draws the scene's cameras into a picture of its own, lets it glow, brings it to the screen, and
/// hands a blurred copy to all materials as "_BluredTargetTexture". It stands with the three
/// effects on the node of a camera that draws nothing itself.
///
/// With the keyword "DARKEN_ON" that picture is sharp: panels need a dark ground then.
class CamerasEffectsManager : public Engine::Component {
    ENGINE_CLASS(CamerasEffectsManager)
public:
    using CameraList = std::vector<Engine::Ref<Engine::Camera>>;

    /// Lays the picture of a camera that covers a part of the screen over the scene.
    Engine::Ref<Engine::Material> simpleMat;

    /// Null outside the scene.
    static CamerasEffectsManager* Instance();
    /// Whether targets can hold colours above 1. True as long as nobody can tell.
    static bool HDRSupported();

    /// Draw the scene, lower depths first. They are off, and drawn here.
    void AddMainCamera(Engine::Camera& camera);
    void RemoveMainCamera(Engine::Camera& camera);
    /// Draw over the scene before it is blurred, such as a full-screen picture.
    void AddPreBlurCamera(Engine::Camera& camera);
    void RemovePreBlurCamera(Engine::Camera& camera);
    const CameraList& PreBlurCameras() const { return preBlurCameras_; }

    /// To be called when the person changed the setting; happens each frame anyway.
    void UpdateVisualEffectSupport();
    /// Gives the cameras back to the engine.
    void DisableAllEffects();

    bool IsVisualEffectsActiveHDR() const { return isHDR_; }

    /// The scene as in this frame, with its glow, into a target or, for null, onto the screen. Its
    /// own camera does it each frame, into its own target.
    void Draw(Engine::RenderTarget* target);
    /// Brings a picture that was drawn elsewhere in the colours of the scene into those of the
    /// screen. Both have the same size.
    void Finish(Engine::RenderTarget& picture, Engine::RenderTarget& target);

    void OnCreate() override;
    void OnFrame() override;
    void OnPreRender(Engine::Camera& camera) override;
    void OnDestroy() override;

private:
    using Target = Engine::Ref<Engine::RenderTarget>;

    void CheckVisualEffectSupport();
    void EnableEffects();
    void RenderCamerasWithHDR(Engine::RenderTarget* target);
    void RenderCamerasWithBlur(Engine::RenderTarget* target);
    void RenderPreBlurCameras(const Target& colour, const Target& depth);
    void RenderPart(Engine::Camera& camera, const Target& colour, const Target& depth);
    void ShareBlurred(const Target& picture);
    void DestroyHDRTextures();
    void DestroyBlurTexture();

    CameraList mainCameras_, preBlurCameras_;
    Target rtHDR_, rtLDR_;  // while colours above 1 are drawn
    Target rt_;             // otherwise
    Target blurred_;
    Engine::Ref<BloomEffect> bloomEffect_;
    Engine::Ref<ToneMappingEffect> tonemappingEffect_;
    Engine::Ref<BlurEffect> blurEffect_;
    bool isHDR_ = false;
    bool isOnlyBlur_ = false;
    bool canUseBloomAndTonemapping_ = false;
    bool canUseBlur_ = false;
};

}  // namespace Corvane::Kelvara2
