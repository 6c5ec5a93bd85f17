/*
 * Sets the pixel scale and the styles once at creation, then runs cameras, input and layout in
 * each frame.
 */
#include "ui/demo/DemoScreen.h"

#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

ENGINE_REGISTER(DemoScreen, "Corvane.Interface.DemoScreen")

void DemoScreen::Describe(Engine::ClassBuilder<DemoScreen>& c) {
    c.FrameOrder(-900)
        .Field("cameras", &DemoScreen::cameras_)
        .Field("panels", &DemoScreen::panels_);
}

void DemoScreen::OnCreate() {
    Control::OnCreate();
    Engine::Screen::SetPixelsPerPoint([] { return Utils::PixelScale(Utils::BigScale); });
    UIUtils::ApplyStyles(GetNode());
}

void DemoScreen::OnFrame() {
    // The orthographic size is half the visible height: a window 1080 pixels high gives 540.
    for (const Engine::Ref<Engine::Camera>& camera : cameras_)
        camera->SetOrthographicSize(float(Engine::Screen::Height()) / 2);
    // What moves can't be hit.
    if (!panels_ || !panels_->IsAnyAnimating())
        MouseManager::Update();
    // Keys are handled even while a panel moves.
    HardwareInputManager::Update();
    // Comes last, so that what the input changed is laid out in the same frame.
    Layout(nullptr);
}

}  // namespace Corvane::Interface
