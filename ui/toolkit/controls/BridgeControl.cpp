/*
 * Passes input, focus and enabling calls on to another control, so that touching this one works
 * that one. Positions and distances go over unchanged, without conversion to the destination's
 * place. With no destination, events are dropped and the yes-or-no questions answer false. The
 * handlers here do not run Control's own versions; only ClickLimit falls back to its base.
 */
#include "ui/toolkit/controls/BridgeControl.h"

#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(BridgeControl, "Corvane.Interface.BridgeControl")

void BridgeControl::Describe(Engine::ClassBuilder<BridgeControl>& c) {
    // Must not lead back to this control, directly or through other bridges, or a forwarded call
    // would never end.
    c.Field("destination", &BridgeControl::destination);
}

void BridgeControl::OnBegin(Vector2 pos) {
    if (destination)
        destination->OnBegin(pos);
}

void BridgeControl::OnEnd() {
    if (destination)
        destination->OnEnd();
}

void BridgeControl::OnStart() {
    // Told once at the start, because the handlers themselves stay silent when it is null.
    if (!destination)
        Engine::Log::Error(GetNode()->Path() + ": BridgeControl has no destination");
}

void BridgeControl::OnEnableImplCorvane() {
    // The destination hears this when the bridge is enabled, whatever its own state.
    if (destination)
        destination->OnEnableImplCorvane();
}

void BridgeControl::OnDisableImplCorvane() {
    if (destination)
        destination->OnDisableImplCorvane();
}

void BridgeControl::OnClick(Vector2 pos) {
    if (destination)
        destination->OnClick(pos);
}

void BridgeControl::OnMove(Vector2 pos, Vector2 deltaPos) {
    if (destination)
        destination->OnMove(pos, deltaPos);
}

void BridgeControl::OnMoveRight(Vector2 pos, Vector2 deltaPos) {
    if (destination)
        destination->OnMoveRight(pos, deltaPos);
}

void BridgeControl::OnMove2(const Fingers& pos, const Fingers& deltaPos) {
    if (destination)
        destination->OnMove2(pos, deltaPos);
}

void BridgeControl::OnSlide(Vector2 pos, Vector2 deltaPos, float deltaTime) {
    if (destination)
        destination->OnSlide(pos, deltaPos, deltaTime);
}

void BridgeControl::OnSlide2(const Fingers& pos, const Fingers& speed) {
    if (destination)
        destination->OnSlide2(pos, speed);
}

void BridgeControl::OnWheel(float notches) {
    if (destination)
        destination->OnWheel(notches);
}

bool BridgeControl::TakesWheel() const {
    return destination && destination->TakesWheel();
}

void BridgeControl::OnLoseFocus() {
    if (destination)
        destination->OnLoseFocus();
}

bool BridgeControl::ScrollMousePriority() const {
    return destination && destination->ScrollMousePriority();
}

float BridgeControl::ClickLimit() const {
    // The click goes to the destination, so its limit applies here too.
    return destination ? destination->ClickLimit() : Control::ClickLimit();
}

}  // namespace Corvane::Interface
