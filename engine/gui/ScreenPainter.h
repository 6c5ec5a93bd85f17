#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/text/TextLayout.h"

/// Flat things over the finished picture, drawn at once. Pixels from the screen's lower left.
/// Without a context nothing happens.
namespace Engine::ScreenPainter {

void Fill(const Rect& area, const Color& color);

/// Only what lies inside `clip` shows. The style is the one that the text was laid out with.
void DrawText(const TextLayout& layout, const TextStyle& style, Vector2 upperLeft,
              const Color& color, const Rect& clip);

}  // namespace Engine::ScreenPainter
