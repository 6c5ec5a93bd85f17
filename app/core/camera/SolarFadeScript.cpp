/*
 * Drives the colour of two black overlays with one animated number: as it moves, it calls
 * AnimationUpdate, which gives both the same alpha. OnCreate makes that number, so it has to run
 * before any fade.
 */
#include "app/core/camera/SolarFadeScript.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::SolarFadeScript, "SolarFadeScript")

void SolarFadeScript::Describe(Engine::ClassBuilder<SolarFadeScript>& c) {
    c.Field("_hudFade", &SolarFadeScript::hudFade_)
        .Field("_mainFade", &SolarFadeScript::mainFade_)
        .Field("animationTime", &SolarFadeScript::animationTime_);
}

void SolarFadeScript::OnCreate() {
    // Starts at 0, so the scene is visible until the first fade.
    alpha_ = std::make_unique<EngineAnimatedFloat>(
        0.0f, [this](float alpha) { AnimationUpdate(alpha); }, this);
}

void SolarFadeScript::FadeSpaceOutAnimated(Completion completion) {
    alpha_->ChangeValue(1, animationTime_, std::move(completion));
}

void SolarFadeScript::FadeSpaceInAnimated(Completion completion) {
    alpha_->ChangeValue(0, animationTime_, std::move(completion));
}

void SolarFadeScript::AnimationUpdate(float alpha) {
    for (const auto& fade : {hudFade_, mainFade_}) {
        if (fade)
            fade->color = {0, 0, 0, alpha};
    }
}

// Leaves the colour alone: what shows after switching on is the alpha that was set last.
void SolarFadeScript::EnableOverlays(bool on) {
    for (const auto& fade : {hudFade_, mainFade_}) {
        if (fade)
            fade->SetEnabled(on);
    }
}

}  // namespace Corvane::Kelvara2
