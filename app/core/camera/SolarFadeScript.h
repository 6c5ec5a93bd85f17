#pragma once

#include <functional>
#include <memory>

#include "app/core/camera/CameraFadeScript.h"
#include "engine/core/Ref.h"
#include "foundation/motion/EngineAnimatedEntity.h"

namespace Corvane::Kelvara2 {

/// Darkens the picture and brings it back, so that people don't see how the scene jumps in time.
/// Its overlays are there only while it is enabled.
class SolarFadeScript : public Engine::Component {
    ENGINE_CLASS(SolarFadeScript)
public:
    using Completion = std::function<void(bool)>;

    // The completion gets false when a newer fade took over.

    void FadeSpaceOutAnimated(Completion completion);
    void FadeSpaceInAnimated(Completion completion);
    void FadeSpaceOutImmediately() { alpha_->SetValue(1); }
    void FadeSpaceInImmediately() { alpha_->SetValue(0); }

    void OnCreate() override;
    void OnEnable() override { EnableOverlays(true); }
    void OnDisable() override { EnableOverlays(false); }

private:
    void AnimationUpdate(float alpha);
    void EnableOverlays(bool on);

    // Either may be missing.
    Engine::Ref<CameraFadeScript> hudFade_, mainFade_;
    float animationTime_ = 1;
    std::unique_ptr<EngineAnimatedFloat> alpha_;  // 1 is black
};

}  // namespace Corvane::Kelvara2
