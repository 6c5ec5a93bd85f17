#pragma once

#include <cstdint>

#include "engine/core/Event.h"

namespace Corvane::Interface {

enum class HardwareButton : int32_t { Back, Menu, Play, Click };
enum class DPad : int32_t { Up, Down, Left, Right };

/// The back and menu keys, and the buttons of a remote control. Main thread.
namespace HardwareInputManager {

Engine::Event<>& BackPressed();
Engine::Event<>& MenuPressed();
Engine::Event<>& ClickPressed();
Engine::Event<>& PlayPressed();
Engine::Event<DPad>& DPadPressed();

/// Once a frame, by the root of the interface. Keys count when they are released. When nobody
/// listens to the back key, the program quits, if nothing speaks against it.
void Update();

/// From a remote control; these never quit.
void ExternalClick(HardwareButton button);
void ExternalDPadPress(DPad direction);

/// The remote control's touch pad sets it while a finger is dragged.
bool BlockDPadBorderPress();
void SetBlockDPadBorderPress(bool block);

}  // namespace HardwareInputManager

}  // namespace Corvane::Interface
