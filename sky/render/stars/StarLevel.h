#pragma once

namespace Corvane::Sky {

/// The level of detail, 0 to 4, for a star of this radius in pixels.
int StarLevel(int size);
/// For one that fills the screen.
int StarLevelForScreen();

}  // namespace Corvane::Sky
