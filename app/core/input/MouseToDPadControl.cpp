/*
 * Turns the way of a finger or mouse into presses of a direction pad, and clicks into hardware
 * buttons. OnMove sums up the way until Press finds it long enough; OnEnd gives a short swipe a
 * last chance if the gesture hasn't pressed yet. With an actionRetranslator set, moves go there
 * and aren't summed up.
 */
#include "app/core/input/MouseToDPadControl.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "foundation/device/Device.h"
#include "ui/toolkit/controls/HardwareInputManager.h"

ENGINE_REGISTER(Corvane::Kelvara2::MouseToDPadControl, "MouseToDPadControl")

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Interface::DPad;
using Interface::Fingers;
using Interface::HardwareButton;
namespace Hardware = Interface::HardwareInputManager;

namespace {

constexpr float MoveCoef = 0.2f;          // share of the screen
constexpr float OnEndCoef = 0.5f;         // of that way, when the finger leaves
constexpr float OnRepeatMoveCoef = 1.2f;  // of that way, taken by each press

}  // namespace

void MouseToDPadControl::Describe(Engine::ClassBuilder<MouseToDPadControl>&) {}

void MouseToDPadControl::OnStart() {
    Control::OnStart();
    // Thresholds and click places are measured against this size, so it has to be set before the
    // first gesture.
    screenSize_ = {float(Engine::Screen::Width()), float(Engine::Screen::Height())};
    Engine::Log::Info("DeviceModel = " + Device::Model());
}

Vector2 MouseToDPadControl::Threshold() const {
    return {screenSize_.x * MoveCoef, screenSize_.y * MoveCoef};
}

bool MouseToDPadControl::Press(Vector2 threshold, bool onlyOnce) {
    const Vector2 way = currentMoveDelta_;
    // Slanting ways press nothing: (100, 40) is level and (40, 100) upright, but (100, 80) is
    // neither.
    const bool isLevel = std::abs(way.x) > 2 * std::abs(way.y);
    const bool isUpright = !isLevel && std::abs(way.y) > 1.5f * std::abs(way.x);
    if (!isLevel && !isUpright)
        return false;
    const float length = isLevel ? way.x : way.y, least = isLevel ? threshold.x : threshold.y;
    const DPad direction =
        isLevel ? (length > 0 ? DPad::Right : DPad::Left) : (length > 0 ? DPad::Up : DPad::Down);
    bool hasPressed = false;
    // With a threshold of 200, a way of 500 presses twice: 500 is enough, 240 are taken, 260 is
    // still enough, and the last 20 are not.
    for (float rest = std::abs(length); rest > least && !(onlyOnce && hasPressed);
         rest -= least * OnRepeatMoveCoef) {
        Hardware::ExternalDPadPress(direction);
        hasPressed = true;
    }
    return hasPressed;
}

void MouseToDPadControl::OnBegin(Vector2 pos) {
    dpadMoved_ = false;
    if (actionRetranslator)
        actionRetranslator->OnBegin(pos);
}

void MouseToDPadControl::OnMove(Vector2 pos, Vector2 deltaPos) {
    // Stands before the early return, so it holds with a retranslator too, until OnEnd lifts it.
    Hardware::SetBlockDPadBorderPress(true);
    if (actionRetranslator)
        return actionRetranslator->OnMove(pos, deltaPos);
    currentMoveDelta_ += deltaPos;
    if (!Press(Threshold(), false))
        return;
    // What the presses left over is dropped as well, so the next one needs a full threshold again.
    currentMoveDelta_ = {};
    dpadMoved_ = true;
}

void MouseToDPadControl::OnEnd() {
    if (actionRetranslator)
        actionRetranslator->OnEnd();
    // On a screen 1000 wide, half the threshold is 100, so a level swipe of 150 still gives one
    // press. A sum of zero has no direction and gives none.
    if (!dpadMoved_)
        Press(Threshold() * OnEndCoef, true);
    // OnBegin doesn't clear the sum, so it has to happen here, or the next gesture would start
    // with this way.
    currentMoveDelta_ = {};
    dpadMoved_ = false;
    Hardware::SetBlockDPadBorderPress(false);
}

void MouseToDPadControl::OnClick(Vector2 pos) {
    constexpr float Edge = 0.1f;  // of the screen
    if (!Device::Model().starts_with("iP"))
        return;
    const float x = pos.x / screenSize_.x;
    const bool isLow = pos.y < Edge * screenSize_.y;
    // On a screen 1000 wide, the lowest tenth has Back below 100, Play above 900 and Menu between
    // 400 and 600. Everything else is a plain click.
    Hardware::ExternalClick(isLow && x < Edge                    ? HardwareButton::Back
                            : isLow && x > 1 - Edge              ? HardwareButton::Play
                            : isLow && std::abs(x - 0.5f) < Edge ? HardwareButton::Menu
                                                                 : HardwareButton::Click);
}

// This handler and those below only pass the gesture on; without a retranslator it has no effect.
void MouseToDPadControl::OnMoveRight(Vector2 pos, Vector2 deltaPos) {
    if (actionRetranslator)
        actionRetranslator->OnMoveRight(pos, deltaPos);
}

void MouseToDPadControl::OnMove2(const Fingers& pos, const Fingers& deltaPos) {
    if (actionRetranslator)
        actionRetranslator->OnMove2(pos, deltaPos);
}

void MouseToDPadControl::OnSlide(Vector2 pos, Vector2 deltaPos, float deltaTime) {
    if (actionRetranslator)
        actionRetranslator->OnSlide(pos, deltaPos, deltaTime);
}

void MouseToDPadControl::OnWheel(float notches) {
    if (actionRetranslator)
        actionRetranslator->OnWheel(notches);
}

}  // namespace Corvane::Kelvara2
