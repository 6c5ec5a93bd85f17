/*
 * Runs the fade of a layer as one animated alpha, which Show and Hide aim at 1 or 0 and StepFade
 * moves on. OnFrame itself just calls UpdateMaterial, so a derived class has to call StepFade
 * there for the fade to advance. The end of a fade is reported through OnFinish, and from OnEnable
 * to OnDisable the layer listens to its body's events.
 */
#include "sky/render/surfaces/FadingSurface.h"

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "sky/render/surfaces/CameraView.h"

ENGINE_REGISTER(Corvane::Sky::FadingSurface, "Corvane.Sky.FadingSurface")

namespace Corvane::Sky {

using MathLib::Curve;

void FadingSurface::Describe(Engine::ClassBuilder<FadingSurface>& c) {
    c.Field("animationTime", &FadingSurface::animationTime);
}

void FadingSurface::Init(BaseBody* body) {
    BaseSurface::Init(body);
    ShowAtOnce();
}

void FadingSurface::ShowAtOnce() {
    // Cleared first, so that the callback of a fade cut short, such as OnHideDone, can't follow
    // this jump to 1.
    alphaAnim.OnFinish = nullptr;
    alphaAnim.StartAnimation(1, 1, Curve::NonLinear, 0);
}

void FadingSurface::Show() {
    // In mid-fade a layer counts as neither shown nor hidden, so a reversal starts from the
    // present alpha: a Hide cut short at 0.4 goes from 0.4 back to 1, again over the whole
    // animationTime.
    const bool isShown = GetNode()->ActiveSelf() && !alphaAnim.Processing();
    if (isShown || !CanFade()) {
        ShowAtOnce();
        BaseSurface::Show();
        return;
    }
    GetNode()->SetActive(true);
    alphaAnim.OnFinish = [this] { OnShowDone(); };
    alphaAnim.StartAnimation(1, alphaAnim.Current(), Curve::NonLinear, animationTime);
}

void FadingSurface::Hide() {
    const bool isHidden = !GetNode()->ActiveSelf() && !alphaAnim.Processing();
    if (isHidden || !CanFade()) {
        BaseSurface::Hide();
        return;
    }
    alphaAnim.OnFinish = [this] { OnHideDone(); };
    alphaAnim.StartAnimation(0, alphaAnim.Current(), Curve::NonLinear, animationTime);
}

float FadingSurface::StepFade() {
    return alphaAnim.Update(Engine::Time::Delta());
}

void FadingSurface::OnFrame() {
    BaseSurface::OnFrame();
    if (baseBody)
        UpdateMaterial();
}

void FadingSurface::OnEnable() {
    if (!baseBody)
        return;
    willRender_ = baseBody->eventMainSurfaceWillRender.Add(
        [this](const BaseBody::WillRenderInfo& info) { OnMainSurfaceWillRender(info); });
    sorted_ = baseBody->eventTransparentSort.Add(
        [this](const BaseBody::TransparentOrderInfo& info) { OnTransparentSorted(info); });
}

void FadingSurface::OnWillRender(Engine::Camera& camera) {
    // It may be in view while the body itself isn't.
    BaseBody::WillRenderInfo info;
    FillRenderInfo(info, camera, *GetNode());
    OnMainSurfaceWillRender(info);
}

void FadingSurface::OnDisable() {
    willRender_.Reset();
    sorted_.Reset();
}

}  // namespace Corvane::Sky
