/*
 * Adds a click event, state colours and a scaled caption to a plate. OnFrame lets the plate do its
 * own step before it asks for a tap.
 */
#include "engine/demo/DemoButton.h"

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "engine/text/TextMesh.h"

namespace Engine {

ENGINE_REGISTER(DemoButton, "DemoButton")

void DemoButton::Describe(ClassBuilder<DemoButton>&) {}

namespace {

constexpr float CaptionSize = 14;  // Points
constexpr Color Idle = {0.2f, 0.3f, 0.45f, 1};
constexpr Color SwitchedOn = {0.2f, 0.55f, 0.35f, 1};
constexpr Color Pressed = {0.45f, 0.6f, 0.8f, 1};

}  // namespace

void DemoButton::OnFrame() {
    DemoPlate::OnFrame();
    if (IsTapped())
        Clicked.Raise();
}

void DemoButton::Arrange() {
    // Pressed wins over On. The caption's size loses its fraction: 14 points at 2.625 pixels each
    // become 36.
    Color = IsPressed() ? Pressed : On ? SwitchedOn : Idle;
    DemoPlate::Arrange();
    auto* caption = GetNode()->Find("Caption")->Get<TextMesh>();
    caption->SetFontSize(static_cast<int>(CaptionSize * Screen::PixelsPerPoint()));
}

}  // namespace Engine
