#pragma once

#include <optional>
#include <string>

#include "engine/runtime/Options.h"

// Options of a run in which every frame takes 0.02 seconds.

Engine::Options FixedTime(const std::string& profile);
/// On a screen of so many pixels; without `dpi` that of the machine.
Engine::Options FixedTime(int width, int height, std::optional<float> dpi = {});
