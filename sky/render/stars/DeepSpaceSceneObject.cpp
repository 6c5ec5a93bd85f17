/*
 * Draws a deep-sky object as a point that gives way to a body once the object is large enough on
 * the screen. OnStart places the node and starts with an invisible body; OnFrame then applies a
 * new place, advances the opacity, loads or unloads the body and updates the point. Subclasses
 * load the body, report it with ResourcesLoaded, and pass the shares from Fade to UpdateColor.
 * Without a mesh renderer only the point is shown.
 */
#include "sky/render/stars/DeepSpaceSceneObject.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/VisualState.h"

ENGINE_REGISTER(Corvane::Sky::DeepSpaceSceneObject, "Corvane.Sky.DeepSpaceSceneObject")

namespace Corvane::Sky {

using Engine::Color;
using Engine::MeshRenderer;
using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr float FadeTime = 0.5f;            // seconds
constexpr float LoadsAt = 2;                // least sizes of the object
constexpr float KeptWhileSmall = 20;        // seconds
constexpr double Near = 0.5, FarMNear = 1;  // round the sphere of radius 1

Engine::Quaternion Facing(const Vector3D& direction) {
    return Engine::Quaternion(QuaternionD::LookRotation(direction, Vector3D::up));
}

}  // namespace

void DeepSpaceSceneObject::Describe(Engine::ClassBuilder<DeepSpaceSceneObject>& c) {
    using D = DeepSpaceSceneObject;
    c.FrameOrder(-460)
        .Field("fadePointColorRate", &D::fadePointColorRate)
        .Field("fadeColorRate", &D::fadeColorRate)
        .Field("point", &D::point)
        .Field("pointMeshFilter", &D::pointMeshFilter);
}

Sky::SkyObject* DeepSpaceSceneObject::SkyObject() const {
    return dso;
}

void DeepSpaceSceneObject::OnStart() {
    Engine::Node& node = *GetNode();
    const Vector3D direction = dso->direction;
    const Vector3D axis(dso->axisX, dso->axisY, dso->axisZ);
    node.SetLocalPosition(Engine::Vector3(direction));
    // At distance 1 the tangent of the angle is the size that covers it.
    node.SetLocalScale(Engine::Vector3::One * float(std::tan(dso->dimension * MathEx::Deg2Rad)));
    node.SetLocalRotation(Engine::Quaternion(
        QuaternionD::Conjugate(QuaternionD::AngleAxis(dso->angle * MathEx::Deg2Rad, axis))));
    point->SetRotation(Facing(direction));
    bodyOpacity = 0;
    // An animation without length puts the opacity at rest at 0 until ResourcesLoaded starts a
    // real one.
    opacityAnimation.StartAnimation(0, 0, MathLib::Curve::Linear, 0);
    meshRenderer = node.Get<MeshRenderer>();
    pointRenderer = point->Get<MeshRenderer>();
    styleHandler_ = VisualState::Current().OnStyleChanged.Add([this] { OnStyleChanged(); });
    OnStyleChanged();
}

void DeepSpaceSceneObject::OnDestroy() {
    // The handler holds a bare pointer to this object, so it mustn't outlive it.
    styleHandler_ = {};
}

void DeepSpaceSceneObject::OnStyleChanged() {
    color = VisualState::Current().GetColorByKey("object", "");
}

// Only remembers the values; UpdatePlace applies them in the next frame, after OnStart has set the
// scale they refer to.
void DeepSpaceSceneObject::Place(const Vector3D& newDirection, double newMagnification) {
    direction_ = newDirection;
    magnification_ = newMagnification;
}

void DeepSpaceSceneObject::UpdatePlace() {
    if (!direction_)
        return;
    Engine::Node& node = *GetNode();
    // Subclasses choose their scale when they start.
    if (!scaleFromSun_)
        scaleFromSun_ = node.LocalScale();
    node.SetLocalPosition(Engine::Vector3(*direction_));
    // Always multiplied from the remembered scale and not from the current one, or the
    // magnification would pile up from frame to frame.
    node.SetLocalScale(*scaleFromSun_ * float(magnification_));
    point->SetRotation(Facing(*direction_));
}

void DeepSpaceSceneObject::Rotate(const QuaternionD& rotation) {
    GetNode()->SetRotation(Engine::Quaternion(rotation));
}

// The frame

void DeepSpaceSceneObject::OnFrame() {
    UpdatePlace();
    if (opacityAnimation.Processing())
        bodyOpacity = opacityAnimation.Update(Engine::Time::Delta());
    UpdateResources();
    if (point->ActiveSelf())
        UpdatePoint();
    if (!meshRenderer)
        UpdateColor(color, 1, 0);
}

void DeepSpaceSceneObject::UpdatePoint() {
    IViewer& viewer = *SkyCoreBase::Viewer();
    const float radius =
        SkyUtils::RadiusByPixelSize(viewer.Height(), viewer.Tan(), 1, dso->MinPixelSize());
    // The point inherits the node's scale, which is divided out to keep its size on the screen:
    // radius 0.002 under a node scale of 0.05 needs a local scale of 0.04.
    point->SetLocalScale(Engine::Vector3::One * (radius / GetNode()->LocalScale().x));
    UpdateMatrixOf(*point);
    UpdateTransform(*pointRenderer);
}

// Loads as soon as the object reaches twice its least shown size, but unloads only after 20
// seconds in a row below that, so zooming back and forth doesn't load again and again. A busy
// object counts as large.
void DeepSpaceSceneObject::UpdateResources() {
    const bool isLarge =
        SkyCoreBase::Viewer()->PixelSize(*dso) >= LoadsAt * dso->LeastShownPixelSize();
    if (isLarge || SkyCoreBase::IsBusy(dso)) {
        shrunkFor_ = 0;
        // The flag is set before the call and stays set if loading fails, so a missing file isn't
        // asked for in each frame.
        if (!std::exchange(isLoaded_, true))
            LoadResources();
        return;
    }
    shrunkFor_ += Engine::Time::Delta();
    if (isLoaded_ && shrunkFor_ >= KeptWhileSmall)
        Unload();
}

// Unloads without the wait, unless the object is busy.
void DeepSpaceSceneObject::LetGo() {
    if (isLoaded_ && !SkyCoreBase::IsBusy(dso))
        Unload();
}

void DeepSpaceSceneObject::Unload() {
    isLoaded_ = false;
    // Back to 0, so that the next body fades in from nothing.
    bodyOpacity = 0;
    opacityAnimation.StartAnimation(0, 0, MathLib::Curve::Linear, 0);
    UnloadResources();
}

// Point and body share the one matrix mvp1, so UpdateTransform has to follow for the same object
// before the matrix of the other is worked out.
void DeepSpaceSceneObject::UpdateMatrixOf(const Engine::Node& node) {
    if (SkyCoreBase::ProjectionHighQuality())
        SkyCoreBase::UpdateMatrix(mvp1, Vector3D::zero, node.LocalToWorld(), Near, FarMNear);
}

void DeepSpaceSceneObject::UpdateTransform(MeshRenderer& renderer) {
    if (SkyCoreBase::ProjectionHighQuality())
        renderer.OwnMaterial()->SetMatrix("mvp1", mvp1);
}

void DeepSpaceSceneObject::UpdateColor(const Color& newColor, float pointAlpha, float bodyAlpha) {
    // A busy object keeps its strength while the others fade with the info view.
    if (!SkyCoreBase::IsBusy(dso)) {
        const float fade = InfoState::Current().infoFade;
        pointAlpha *= fade;
        bodyAlpha *= fade;
    }
    if (point->ActiveSelf())
        pointRenderer->OwnMaterial()->SetColor("_Color", newColor.WithAlpha(pointAlpha));
    if (meshRenderer) {
        meshRenderer->OwnMaterial()->SetColor("_Color", newColor.WithAlpha(bodyAlpha));
        // A body with no opacity isn't drawn at all.
        meshRenderer->SetEnabled(bodyAlpha > 0);
    }
    if (point->ActiveSelf() != (pointAlpha != 0))
        point->SetActive(pointAlpha != 0);
}

// The point fades in first, then the body. With leastSize 2, pointRate 3 and colorRate 4, a size
// of 2 gives point 0, size 5 gives excess -1.5 and point 0.5, and size 8 gives excess 0 and a full
// point. From there the body grows: 0.25 at size 10, 1 at size 16, each times the opacity. The
// least size and both rates are divisors and mustn't be 0. For a busy object the point's share is
// 1 at any size.
DeepSpaceSceneObject::CrossFade DeepSpaceSceneObject::FadeAt(float pixelSize, float leastSize,
                                                             float pointRate, float colorRate,
                                                             float opacity, bool isBusy) {
    const float excess = (pixelSize - (pointRate + 1) * leastSize) / leastSize;
    return {excess, std::clamp(excess / colorRate, 0.f, 1.f) * opacity,
            isBusy ? 1 : std::clamp((excess + pointRate) / pointRate, 0.f, 1.f)};
}

DeepSpaceSceneObject::CrossFade DeepSpaceSceneObject::Fade() const {
    return FadeAt(SkyCoreBase::Viewer()->PixelSize(*dso), dso->MinPixelSize(), fadePointColorRate,
                  fadeColorRate, bodyOpacity, SkyCoreBase::IsBusy(dso));
}

// The body

void DeepSpaceSceneObject::ResourcesLoaded() {
    // Starts from the present opacity, so a body that is partly visible doesn't jump.
    opacityAnimation.StartAnimation(1, bodyOpacity, MathLib::Curve::Linear, FadeTime);
}

// True means that nothing is left to wait for. Hiding a visible body starts a fade and gives
// false, so the caller has to ask again until the opacity has reached 0.
bool DeepSpaceSceneObject::ShowVisibily(bool value) {
    if (opacityAnimation.Processing()) {
        // A running fade is turned towards the new target instead of being started over.
        opacityAnimation.target = value ? 1 : 0;
        return false;
    }
    if (value || bodyOpacity == 0)
        return true;
    opacityAnimation.StartAnimation(0, bodyOpacity, MathLib::Curve::Linear, FadeTime);
    return false;
}

}  // namespace Corvane::Sky
