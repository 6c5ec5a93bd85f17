/*
 * Runs one satellite in the scene: its fade, the choice between dot and model, and its trail.
 * UpdateVisibility drives a frame in a fixed order: the alpha decides whether the node is on, then
 * the node is moved, the surface chosen and the trail extended from the node's new place. The
 * shown date is stored last, because the trail compares it with that of the previous frame. The
 * satellite's PixelSize, written here, is what the dot sizes itself by.
 */
#include "sky/render/bodies/SatelliteSceneObject.h"

#include <algorithm>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/VisualState.h"
#include "sky/model/satellites/SatelliteSolarObject.h"

ENGINE_REGISTER(Corvane::Sky::SatelliteSceneObject, "Corvane.Sky.SatelliteSceneObject")

namespace Corvane::Sky {

using Engine::Color;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr float ModelFrom = 16;  // pixels
constexpr float TailWidth = 4;
constexpr float GoingTime = 0.1f, ComingSpeed = 2;

}  // namespace

void SatelliteSceneObject::Describe(Engine::ClassBuilder<SatelliteSceneObject>& c) {
    using S = SatelliteSceneObject;
    c.Field("model", &S::model)
        .Field("point", &S::point)
        .Field("tail", &S::tail)
        .Field("tailLength", &S::tailLength)
        .Field("pointColor", &S::pointColor)
        .Field("tailColor", &S::tailColor)
        .Field("modelColor", &S::modelColor);
}

Sky::SkyObject* SatelliteSceneObject::SkyObject() const {
    return satellite;
}

void SatelliteSceneObject::Create(SatelliteSolarObject& newSatellite) {
    satellite = &newSatellite;
    // The ring index is taken modulo tailLength, so zero must not get through.
    tailLength = std::max(1, tailLength);
    GetNode()->SetName(satellite->tag());
    if (point) {
        point->Init(*satellite, *GetNode());
        point->GetNode()->SetActive(true);
    }
    if (model) {
        model->Init(*satellite, *GetNode());
        // The model's node stays off until its resources are ready; the dot stands in for it.
        model->GetNode()->SetActive(false);
    }
    ShrinkTail(satellite->position);
    if (tail)
        tail->lineWidth = TailWidth;
}

// Fills the whole ring with one place, so the trail has no length until new places come in.
void SatelliteSceneObject::ShrinkTail(const Vector3D& place) {
    for (int i = 0; i < tailLength; ++i)
        tailPath[i] = place;
}

void SatelliteSceneObject::OnEnable() {
    if (!satellite || !tail)
        return;
    // A satellite that comes back fades in from nothing, and its trail must not stretch from where
    // it was last seen.
    alpha = 0;
    ShrinkTail(satellite->position);
}

void SatelliteSceneObject::OnPause(bool paused) {
    if (paused)
        return;
    alpha = 0;
    // Uses the node's place, not the satellite's, so it also works before Create.
    ShrinkTail(Vector3D(GetNode()->LocalPosition()));
}

void SatelliteSceneObject::UpdateColors(const Color& newPointColor, const Color& newTailColor,
                                        const Color& newModelColor) {
    pointColor = newPointColor;
    tailColor = newTailColor;
    modelColor = newModelColor;
    if (model)
        model->UpdateColor(modelColor);
}

// The frame

bool SatelliteSceneObject::IsActive() const {
    // After the last frame in view tailWasVisible stands at tailLength - 1, so a trail of 8 keeps
    // the satellite active for 7 more frames.
    return (SkyCoreBase::Viewer()->IsVisible(*satellite) || tailWasVisible > 0) &&
           satellite->IsValidTime();
}

void SatelliteSceneObject::UpdateVisibility() {
    IViewer& viewer = *SkyCoreBase::Viewer();
    const bool isSelected = viewer.TrackedObject() == satellite, isActive = IsActive();
    UpdateAlpha(isSelected, isActive);
    Engine::Node& node = *GetNode();
    // The node stays on while any alpha is left, so a satellite that goes out of view can finish
    // its fade before it is switched off.
    if (node.ActiveSelf() != (alpha > 0 || isSelected))
        node.SetActive(isActive);
    if (!node.ActiveSelf())
        return;
    node.SetLocalPosition(Engine::Vector3(satellite->position));
    const bool isVisible = viewer.IsVisible(*satellite);
    UpdateSurface(isVisible);
    UpdateTail(isSelected, isVisible);
    lastJD = ShownJD();
}

void SatelliteSceneObject::UpdateAlpha(bool isSelected, bool isActive) {
    float shown = InfoState::Current().infoFade;
    // A selected satellite follows infoFade directly, without easing.
    if (isActive && isSelected) {
        alpha = shown;
    } else {
        // Coming takes 1 / 2 = 0.5 seconds, going 0.1 seconds.
        const float step = Engine::Time::Delta() * (isActive ? ComingSpeed : 1 / GoingTime);
        MathEx::go_to(alpha, isActive ? 1.f : 0.f, step);
        // The cube keeps the start of the fade faint: at alpha 0.5 only 0.125 of infoFade is
        // shown.
        shown *= alpha * alpha * alpha;
    }
    const Color wanted = pointColor.WithAlpha(shown);
    // Materials are touched only when the colour or its alpha has changed.
    if (wanted == spriteColor)
        return;
    spriteColor = wanted;
    if (tail)
        tail->lineColor = tailColor.WithAlpha(shown);
    if (point)
        point->UpdateColor(isSelected ? spriteColor.WithAlpha(1) : spriteColor);
}

// Below 16 pixels the dot is shown, from there on the model. Without a model the size is 0, so the
// branch for large sizes can use model unchecked.
void SatelliteSceneObject::UpdateSurface(bool isVisible) {
    const float size = model ? model->PixelSize() : 0;
    const bool usePoint = size < ModelFrom;
    if (point)
        point->IsVisible = isVisible;
    if (model)
        model->IsVisible = isVisible;
    satellite->PixelSize = usePoint ? SatellitePointSurface::PixelSize : size;
    if (usePoint) {
        ChangeSurfaceState(false);
        const auto& preloads = VisualState::Current().SupportPreloadSelectedObject;
        if (!model || !preloads || !preloads())
            return;
        const bool isBusy = SkyCoreBase::IsBusy(satellite);
        // While the dot is shown, a busy satellite gets its model ahead of time, and one no longer
        // busy gives it back.
        if (!model->IsReady() && isBusy)
            model->Load();
        else if (model->IsReady() && !isBusy)
            model->Unload();
    } else if (isVisible) {
        if (model->IsReady()) {
            ChangeSurfaceState(true);
        } else {
            model->Load();
            // The dot remains until the model is ready, so it needs its own size back, not the
            // model's.
            satellite->PixelSize = SatellitePointSurface::PixelSize;
        }
    }
}

void SatelliteSceneObject::ChangeSurfaceState(bool toModel) {
    const auto isActive = [](const auto& surface) {
        return surface && surface->GetNode()->ActiveSelf();
    };
    if (toModel) {
        if (!model || isActive(model))
            return;
        if (point)
            point->GetNode()->SetActive(false);
        // The hidden model may hold an old colour and place; both are renewed before its node is
        // switched on.
        model->UpdateColor(modelColor);
        model->UpdateTransformation();
        model->GetNode()->SetActive(true);
        return;
    }
    if (point && !isActive(point)) {
        point->UpdateTransformation();
        point->GetNode()->SetActive(true);
    }
    if (isActive(model)) {
        model->GetNode()->SetActive(false);
        // A busy satellite keeps its model loaded, so that it can return without a wait.
        if (!SkyCoreBase::IsBusy(satellite))
            model->Unload();
    }
}

void SatelliteSceneObject::UpdateTail(bool isSelected, bool isVisible) {
    if (isVisible)
        tailWasVisible = tailLength;
    const Vector3D place(GetNode()->LocalPosition());
    tailPath[tailStart] = place;
    if (tail) {
        // The trail shows only when the shown date has moved since the last frame, outside NowMode
        // and for a satellite that isn't selected.
        const bool isDrawn =
            IsActive() && !isSelected && !TimeManager::Instance().NowMode() && ShownJD() != lastJD;
        // Places gathered while the trail was hidden are dropped. This has to come before the node
        // is switched on, as it tests for the hidden state.
        if (isDrawn && !tail->GetNode()->ActiveSelf())
            ShrinkTail(place);
        if (tail->GetNode()->ActiveSelf() != isDrawn)
            tail->GetNode()->SetActive(isDrawn);
        // The slot after the newest holds the oldest place. With length 8 and tailStart 7, slot 7
        // was just written and drawing begins at slot 0.
        if (isDrawn)
            tail->GenerateMesh(tailPath, (tailStart + 1) % tailLength, tailLength,
                               satellite->position);
    }
    tailStart = (tailStart + 1) % tailLength;
    tailWasVisible = std::max(0, tailWasVisible - 1);
}

}  // namespace Corvane::Sky
