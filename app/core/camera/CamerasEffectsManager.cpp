/*
 * Takes cameras out of the engine's hands and renders them itself, each time its own camera is
 * about to draw. The frame update decides between a path with bloom and tone mapping and a plain
 * one, and drawing follows that choice; before the first such update, drawing does nothing. On
 * both paths the main cameras come first, then the pre-blur cameras over them, and the result goes
 * to the target and, blurred or sharp, into a global texture. The screen-sized targets live on
 * between frames and are replaced when the screen's size changes.
 */
#include "app/core/camera/CamerasEffectsManager.h"

#include <algorithm>

#include "app/core/camera/BloomEffect.h"
#include "app/core/camera/BlurEffect.h"
#include "app/core/camera/ToneMappingEffect.h"
#include "app/core/quality/FeatureAvailability.h"
#include "app/core/state/States.h"
#include "engine/core/Log.h"
#include "engine/render/Graphics.h"
#include "engine/render/Immediate.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/screen/GLExt.h"

ENGINE_REGISTER(Corvane::Kelvara2::CamerasEffectsManager, "CamerasEffectsManager")

namespace Corvane::Kelvara2 {

using Engine::Camera;
using Engine::RenderTarget;
using Engine::Shader;

namespace {

constexpr int DepthBits = 24;
constexpr const char* BehindPanels = "_BluredTargetTexture";
constexpr const char *Blur = "BLUR_ON", *Darken = "DARKEN_ON";

// A static inside a function is built at its first use, so it doesn't depend on the order in which
// globals are initialised.
Engine::Ref<CamerasEffectsManager>& Current() {
    static Engine::Ref<CamerasEffectsManager> manager;
    return manager;
}

// Touches the global state only on a real change, as the darkening keyword is set anew in each
// frame.
void SetKeyword(const std::string& keyword, bool on) {
    if (on == Shader::IsGlobalKeywordEnabled(keyword))
        return;
    if (on)
        Shader::EnableGlobalKeyword(keyword);
    else
        Shader::DisableGlobalKeyword(keyword);
}

// Null references must go first, since the comparison dereferences both sides. Cameras of equal
// depth keep the order in which they were added.
void SortByDepth(CamerasEffectsManager::CameraList& cameras) {
    std::erase_if(cameras, [](const auto& camera) { return !camera; });
    std::stable_sort(cameras.begin(), cameras.end(),
                     [](const auto& a, const auto& b) { return a->Depth() < b->Depth(); });
}

// Drops every entry of that camera. Adding doesn't look for duplicates, so a camera added twice is
// drawn twice until it is removed.
void Remove(CamerasEffectsManager::CameraList& cameras, const Camera& camera) {
    std::erase_if(cameras, [&](const auto& known) { return known.Get() == &camera; });
}

/// Releases one that hasn't the screen's size.
void FitToScreen(Engine::Ref<RenderTarget>& target) {
    // Null tells the caller to make a new target; one that fits stays as it is.
    if (target && (target->Width() != Engine::Screen::Width() ||
                   target->Height() != Engine::Screen::Height())) {
        RenderTarget::Release(target);
        target = nullptr;
    }
}

Engine::Ref<RenderTarget> ForScreen(int depthBits, Engine::RenderFormat format) {
    return RenderTarget::Temporary(Engine::Screen::Width(), Engine::Screen::Height(), depthBits,
                                   format);
}

// Taking the target away again keeps the camera from holding on to a texture that may be released
// later.
void RenderInto(Camera& camera, const Engine::Ref<RenderTarget>& target) {
    camera.SetTarget(target);
    camera.Render();
    camera.SetTarget(nullptr);
}

}  // namespace

void CamerasEffectsManager::Describe(Engine::ClassBuilder<CamerasEffectsManager>& c) {
    c.FrameOrder(1000)
        .Field("mainCameras", &CamerasEffectsManager::mainCameras_)
        .Field("preBlurCameras", &CamerasEffectsManager::preBlurCameras_)
        .Field("simpleMat", &CamerasEffectsManager::simpleMat);
}

CamerasEffectsManager* CamerasEffectsManager::Instance() {
    return Current().Get();
}

bool CamerasEffectsManager::HDRSupported() {
    return !Engine::Graphics::HasContext() ||
           Utils::SupportsRenderTextureFormat(Engine::RenderFormat::ARGBHalf);
}

void CamerasEffectsManager::OnCreate() {
    Current() = this;
    bloomEffect_ = GetNode()->Get<BloomEffect>();
    tonemappingEffect_ = GetNode()->Get<ToneMappingEffect>();
    blurEffect_ = GetNode()->Get<BlurEffect>();
    // Must come after the three lookups, because it tests what they found; an effect that is
    // absent from the node counts as unusable.
    CheckVisualEffectSupport();
}

void CamerasEffectsManager::OnDestroy() {
    // Comes first because the global texture may be one of the targets released next.
    Shader::SetGlobalTexture(BehindPanels, nullptr);
    DestroyHDRTextures();
    DestroyBlurTexture();
}

// The lists

void CamerasEffectsManager::AddMainCamera(Camera& camera) {
    // Switched off so that the engine doesn't draw it a second time beside the rendering here.
    camera.SetEnabled(false);
    mainCameras_.emplace_back(&camera);
    SortByDepth(mainCameras_);
}

void CamerasEffectsManager::RemoveMainCamera(Camera& camera) {
    camera.SetEnabled(true);
    Remove(mainCameras_, camera);
}

// Leaves the camera's enabled state alone, unlike adding a main camera.
void CamerasEffectsManager::AddPreBlurCamera(Camera& camera) {
    preBlurCameras_.emplace_back(&camera);
    SortByDepth(preBlurCameras_);
}

void CamerasEffectsManager::RemovePreBlurCamera(Camera& camera) {
    Remove(preBlurCameras_, camera);
}

// Which way pictures go

void CamerasEffectsManager::CheckVisualEffectSupport() {
    canUseBloomAndTonemapping_ = bloomEffect_ && bloomEffect_->ResourcesUsable() &&
                                 tonemappingEffect_ && tonemappingEffect_->ResourcesUsable();
    canUseBlur_ = blurEffect_ && blurEffect_->ResourcesUsable();
}

// Null references are possible in the loop, as the lists are cleaned only by the sorting after it.
// That sorting also catches depths changed since the cameras were added.
void CamerasEffectsManager::EnableEffects() {
    for (const CameraList* cameras : {&mainCameras_, &preBlurCameras_})
        for (const auto& camera : *cameras)
            if (camera)
                camera->SetEnabled(false);
    SortByDepth(mainCameras_);
    SortByDepth(preBlurCameras_);
    SetKeyword(Blur, true);
}

void CamerasEffectsManager::DisableAllEffects() {
    Engine::Log::Info("CamerasEffectsManager.DisableAllEffects");
    for (const CameraList* cameras : {&mainCameras_, &preBlurCameras_}) {
        for (const auto& camera : *cameras) {
            if (!camera)
                continue;
            camera->SetEnabled(true);
            // Without a target of its own the camera draws to the screen again.
            camera->SetTarget(nullptr);
        }
    }
    SetKeyword(Blur, false);
}

void CamerasEffectsManager::UpdateVisualEffectSupport() {
    // Works as a latch: once blur has been unsupported, it stays off, because only the check at
    // creation can set the flag again.
    canUseBlur_ = canUseBlur_ && FeatureAvailability::SupportInterfaceBlur() > 0;
    const bool wantsHDR = States::isVisualEffects &&
                          FeatureAvailability::SupportHDRVisualEffects() &&
                          canUseBloomAndTonemapping_;
    // Frees the targets as soon as HDR ends. They are made again on demand by the HDR path, so
    // nothing has to be prepared when it begins.
    if (!wantsHDR && isHDR_)
        DestroyHDRTextures();
    // Holds only on the first call, as the second flag stays true from then on.
    if (!isHDR_ && !isOnlyBlur_)
        EnableEffects();
    // Is true beside HDR too, so drawing has to test the HDR flag first.
    isOnlyBlur_ = true;
    isHDR_ = wantsHDR;
    // Without blur the shared picture is sharp, and the panels need their dark ground.
    SetKeyword(Darken, !canUseBlur_);
}

void CamerasEffectsManager::OnFrame() {
    UpdateVisualEffectSupport();
}

// Drawing

void CamerasEffectsManager::OnPreRender(Camera& camera) {
    Draw(camera.Target().Get());
}

void CamerasEffectsManager::Draw(RenderTarget* target) {
    if (isHDR_)
        RenderCamerasWithHDR(target);
    else if (isOnlyBlur_)
        RenderCamerasWithBlur(target);
}

void CamerasEffectsManager::Finish(RenderTarget& picture, RenderTarget& target) {
    // Without HDR the picture already has the screen's colours, and a copy is enough.
    if (!isHDR_)
        return RenderTarget::Blit(&picture, &target);
    tonemappingEffect_->glow = bloomEffect_->MakeGlow(picture);
    tonemappingEffect_->ApplyTo(picture, &target);
    // The glow is a temporary target made for this one picture, so it goes back once tone mapping
    // has read it.
    RenderTarget::Release(tonemappingEffect_->glow);
}

// The scene is drawn with colours above 1, then tone-mapped either straight into the target or
// into a second picture that can still be drawn over and shared.
void CamerasEffectsManager::RenderCamerasWithHDR(RenderTarget* target) {
    FitToScreen(rtHDR_);
    if (!rtHDR_) {
        // Both targets are made and dropped as a pair, so checking the size of the first covers
        // the second.
        DestroyHDRTextures();
        rtHDR_ = ForScreen(DepthBits, Engine::RenderFormat::ARGBHalf);
        rtLDR_ = ForScreen(0, Engine::RenderFormat::Default);
    }
    rtHDR_->Discard(true, true);
    rtLDR_->Discard(true, false);
    for (const auto& camera : mainCameras_)
        if (camera)
            RenderInto(*camera, rtHDR_);
    tonemappingEffect_->glow = bloomEffect_->MakeGlow(*rtHDR_);
    // A null target is the screen, whose size the HDR picture already has.
    const bool fits =
        !target || (target->Width() == rtHDR_->Width() && target->Height() == rtHDR_->Height());
    // The short way saves a copy, but leaves no tone-mapped picture behind. It is open only if no
    // camera has to draw over that picture and no material reads it; the global texture is then
    // cleared, so it can't show an old frame.
    if (fits && preBlurCameras_.empty() && !Shader::IsGlobalTextureInUse(BehindPanels)) {
        tonemappingEffect_->ApplyTo(*rtHDR_, target);
        RenderTarget::Release(tonemappingEffect_->glow);
        Shader::SetGlobalTexture(BehindPanels, nullptr);
        return;
    }
    tonemappingEffect_->Apply(*rtHDR_, *rtLDR_);
    RenderTarget::Release(tonemappingEffect_->glow);
    // Colours go into the tone-mapped picture, so these cameras aren't tone-mapped themselves.
    // Depth comes from the HDR target, as the other was made with 0 depth bits.
    RenderPreBlurCameras(rtLDR_, rtHDR_);
    RenderTarget::Blit(rtLDR_.Get(), target);
    ShareBlurred(rtLDR_);
}

void CamerasEffectsManager::RenderCamerasWithBlur(RenderTarget* target) {
    // Sharing the picture reads this level later in the same frame, so it has to be set before.
    if (blurEffect_)
        blurEffect_->downsample = FeatureAvailability::SupportInterfaceBlur();
    FitToScreen(rt_);
    if (!rt_)
        rt_ = ForScreen(DepthBits, Engine::RenderFormat::Default);
    rt_->Discard(true, true);
    for (const auto& camera : mainCameras_)
        if (camera)
            RenderInto(*camera, rt_);
    // Here one target holds both colour and depth, so it is passed twice.
    RenderPreBlurCameras(rt_, rt_);
    RenderTarget::Blit(rt_.Get(), target);
    ShareBlurred(rt_);
}

void CamerasEffectsManager::ShareBlurred(const Target& picture) {
    // Blurring is skipped when nobody would see it. Past this test the blur effect can't be null,
    // since the flag is set only if it was found.
    if (!canUseBlur_ || !Shader::IsGlobalTextureInUse(BehindPanels)) {
        Shader::SetGlobalTexture(BehindPanels, picture);
        return;
    }
    // Small as it is blurred: who reads it enlarges it.
    const int level = blurEffect_->downsample;
    // Each level halves both sides: at level 2, 1920 x 1080 becomes 480 x 270, and at level 0 the
    // size stays.
    const int width = picture->Width() >> level, height = picture->Height() >> level;
    if (!blurred_ || blurred_->Width() != width || blurred_->Height() != height) {
        RenderTarget::Release(blurred_);
        blurred_ = RenderTarget::Temporary(width, height);
    }
    blurEffect_->Apply(*picture, *blurred_);
    Shader::SetGlobalTexture(BehindPanels, blurred_);
}

// A camera that covers the whole screen draws straight onto the scene and can use its depth; any
// other goes through a texture of its own.
void CamerasEffectsManager::RenderPreBlurCameras(const Target& colour, const Target& depth) {
    for (const auto& camera : preBlurCameras_) {
        if (!camera)
            continue;
        const Engine::Rect pixels = camera->PixelRect();
        if (pixels ==
            Engine::Rect{0, 0, float(Engine::Screen::Width()), float(Engine::Screen::Height())}) {
            camera->SetTargetBuffers(colour, depth);
            camera->Render();
            camera->SetTarget(nullptr);
        } else {
            RenderPart(*camera, colour, depth);
        }
    }
}

// Without the material there is no way to lay the part over the scene, so the camera isn't drawn
// at all.
void CamerasEffectsManager::RenderPart(Camera& camera, const Target& colour, const Target& depth) {
    if (!simpleMat)
        return;
    const Engine::Rect pixels = camera.PixelRect(), viewport = camera.Viewport();
    const Target part = RenderTarget::Temporary(int(pixels.width), int(pixels.height));
    part->Discard(true, false);
    // The texture has just the size of the camera's part of the screen, so the camera must fill it
    // completely; its real viewport returns right after rendering.
    camera.SetViewport({0, 0, 1, 1});
    RenderInto(camera, part);
    camera.SetViewport(viewport);

    RenderTarget::SetActive(colour.Get(), depth.Get());
    Engine::Immediate::PushMatrix();
    // One unit is now one pixel of the picture, so the camera's pixel rectangle can serve directly
    // as the quad's corners.
    Engine::Immediate::LoadPixelMatrix(0, float(colour->Width()), 0, float(colour->Height()));
    simpleMat->SetMainTexture(part);
    if (simpleMat->SetPass(0))
        GLExt::DrawQuad(pixels);
    // The material lets go of the texture before it is released.
    simpleMat->SetMainTexture(nullptr);
    Engine::Immediate::PopMatrix();
    RenderTarget::Release(part);
}

void CamerasEffectsManager::DestroyHDRTextures() {
    RenderTarget::Release(rtHDR_);
    RenderTarget::Release(rtLDR_);
    // Null makes the next HDR frame create both targets anew.
    rtHDR_ = rtLDR_ = nullptr;
}

void CamerasEffectsManager::DestroyBlurTexture() {
    RenderTarget::Release(rt_);
    RenderTarget::Release(blurred_);
    rt_ = blurred_ = nullptr;
}

}  // namespace Corvane::Kelvara2
