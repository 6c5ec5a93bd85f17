/*
 * Opens and closes one layer of a body and writes its matrix, fade colour and shader keywords to
 * the material. Launch calls the enable or disable hook and then Show or Hide, which end, at once
 * here or later in a subclass, in OnShowDone or OnHideDone; these report through
 * VisibilityChangeFinished. Keyword changes only alter two lists until UpdateMaterial applies
 * them.
 */
#include "sky/render/bodies/BaseSurface.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/render/bodies/AnimatedSurface.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::BaseSurface, "Corvane.Sky.BaseSurface")
ENGINE_REGISTER(Corvane::Sky::AnimatedSurface, "Corvane.Sky.AnimatedSurface")

namespace Corvane::Sky {

namespace {

constexpr const char* FadeKeyword = "COLOR_POST_EFFECT_ON";

bool Contains(const std::vector<std::string>& keywords, const std::string& keyword) {
    return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}

}  // namespace

void BaseSurface::Describe(Engine::ClassBuilder<BaseSurface>& c) {
    c.FrameOrder(-670);
    c.Field("meshFilter", &BaseSurface::meshFilter)
        .Field("meshRenderer", &BaseSurface::meshRenderer);
}

void AnimatedSurface::Describe(Engine::ClassBuilder<AnimatedSurface>&) {}

float& BaseSurface::infoFade() {
    return SkyCoreBase::Instance().surfaceInfoFade;
}

SolarObject* BaseSurface::solarObject() const {
    return baseBody ? baseBody->solarObject : nullptr;
}

Engine::Bounds BaseSurface::Shape() const {
    const auto mesh = meshFilter ? meshFilter->SharedMesh() : nullptr;
    return mesh ? mesh->Bounds() : Engine::Bounds();
}

void BaseSurface::Init(BaseBody* body) {
    // Set before ConfigureLoader, so that an override can already reach the body and its object.
    baseBody = body;
    ConfigureLoader();
}

void BaseSurface::Launch(bool open) {
    if (open) {
        OnEnableSurface();
        Show();
    } else {
        OnDisableSurface();
        Hide();
    }
}

void BaseSurface::Show() {
    GetNode()->SetActive(true);
    OnShowDone();
}

void BaseSurface::Hide() {
    OnHideDone();
}

void BaseSurface::OnShowDone() {
    // A copy: the next action of the queue may replace it meanwhile.
    if (const auto finished = VisibilityChangeFinished)
        finished();
}

void BaseSurface::OnHideDone() {
    // The node goes inactive before the report, so the receiver finds the surface closed.
    // OnShowDone is used here just to make that call.
    GetNode()->SetActive(false);
    OnShowDone();
}

void BaseSurface::EnableKeyword(const std::string& keyword) {
    if (Contains(keywordsOn, keyword))
        return;
    keywordsOn.push_back(keyword);
    std::erase(keywordsOff, keyword);
}

void BaseSurface::DisableKeyword(const std::string& keyword) {
    // A keyword that isn't on is ignored and does not enter keywordsOff, so switching off one that
    // was never on passes nothing to the material.
    if (!Contains(keywordsOn, keyword))
        return;
    keywordsOff.push_back(keyword);
    std::erase(keywordsOn, keyword);
}

bool BaseSurface::EnabledFadeColor() const {
    return Contains(keywordsOn, FadeKeyword);
}

void BaseSurface::SetEnabledFadeColor(bool on) {
    on ? EnableKeyword(FadeKeyword) : DisableKeyword(FadeKeyword);
}

void BaseSurface::UpdateMaterial() {
    if (meshRenderer)
        Helper::SetKeywords(meshRenderer->SharedMaterial().Get(), keywordsOn, keywordsOff);
}

void BaseSurface::OnFrame() {
    UpdateTransformation();
}

void BaseSurface::UpdateTransformation(const Engine::Matrix4x4& matrix) {
    mvp1 = matrix;
    // Calls the virtual overload, so a subclass that overrides only that one also receives the
    // body's matrix. OnFrame uses the same path to write the stored matrix again.
    UpdateTransformation();
}

void BaseSurface::UpdateTransformation() {
    if (const auto material = meshRenderer ? meshRenderer->OwnMaterial() : nullptr)
        material->SetMatrix("mvp1", mvp1);
}

void BaseSurface::UpdateFadeColor(const Engine::Color& color) {
    if (const auto material = meshRenderer ? meshRenderer->OwnMaterial() : nullptr)
        material->SetColor("_FadeColor", color);
}

}  // namespace Corvane::Sky
