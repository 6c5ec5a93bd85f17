#pragma once

#include "engine/math/Color.h"

namespace Engine {

/// How a page looks that says nothing about it: dark text on a quiet light ground, since pages are
/// written for one.
extern const char* const WebPageStyle;
constexpr Color WebPageGround = {0.949f, 0.945f, 0.925f, 1};

}  // namespace Engine
