#pragma once

namespace Corvane::Sky {

/// The radius with which the surface of a star other than the Sun is drawn, in Earth radii.
constexpr float BaseStarSize = 0.001f;

}  // namespace Corvane::Sky
