#include "ui/toolkit/widgets/ClippingPanel.h"

#include "engine/runtime/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/MouseManager.h"

namespace Corvane::Interface {

using Engine::Rect;
using Engine::Vector2;

ENGINE_REGISTER(ClippingPanel, "Corvane.Interface.ClippingPanel")

void ClippingPanel::Describe(Engine::ClassBuilder<ClippingPanel>& c) {
    c.Field("layerName", &ClippingPanel::layerName).Field("depth", &ClippingPanel::depth);
}

namespace {

constexpr float Reach = 10'000;  // Before and behind the panel

Vector2 HalfScreen() {
    return Vector2{static_cast<float>(Engine::Screen::Width()),
                   static_cast<float>(Engine::Screen::Height())} /
           2;
}

}  // namespace

Rect ClippingPanel::ScreenClipping(Vector2 pos, Vector2 sz) {
    const Vector2 a = HalfScreen() + pos - sz / 2;
    const Vector2 b = HalfScreen() + pos + sz / 2;
    return Rect::MinMax(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x),
                        std::max(a.y, b.y));
}

void ClippingPanel::OnCreate() {
    Control::OnCreate();
    clippingCamera_ = GetNode()->Get<Engine::Camera>();
    if (!clippingCamera_) {
        clippingCamera_ = GetNode()->Add<Engine::Camera>();
        clippingCamera_->SetOrthographic(true);
        clippingCamera_->SetClear(Engine::ClearMode::DepthOnly);
        clippingCamera_->SetDepth(static_cast<float>(depth));
    }
    clippingCamera_->SetCullingMask(Engine::Layers::Mask(layerName));
    clippingCamera_->SetNear(-Reach);
    clippingCamera_->SetFar(Reach);
    clippingCamera_->SetHdr(false);
    clippingCamera_->SetMsaa(false);
    clippingCamera_->SetOcclusionCulling(false);
    OnLayout();
}

void ClippingPanel::OnEnable() {
    Control::OnEnable();
    MouseManager::RegisterPanel(this);
}

void ClippingPanel::OnDisable() {
    Control::OnDisable();
    MouseManager::UnregisterPanel(this);
}

bool ClippingPanel::HitTest(Vector2 pos) const {
    return finalAlpha > 0 && Control::HitTest(pos);
}

void ClippingPanel::OnLayout() {
    if (!clippingCamera_)
        return;
    // Else a hidden list would show what others have on the same layer.
    clippingCamera_->SetEnabled(finalAlpha > 0);
    clippingCamera_->SetPixelRect(ScreenClipping(position, size));
    // The camera's edges are whole pixels. With the middle between them, what it shows is as sharp
    // as the rest.
    const Rect area = clippingCamera_->PixelRect();
    clippingCamera_->SetOrthographicSize(area.height / 2);
    const Engine::Vector3 present = GetNode()->Position();
    const Vector2 middle = area.Center() - HalfScreen();
    if (middle.x != present.x || middle.y != present.y)
        GetNode()->SetPosition({middle.x, middle.y, present.z});
}

}  // namespace Corvane::Interface
