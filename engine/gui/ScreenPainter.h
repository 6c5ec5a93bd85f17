#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/render/RenderTarget.h"
#include "engine/text/TextLayout.h"

/// Flat things, drawn at once: over the finished picture, or into the active render target. Pixels
/// from the lower left. Without a context nothing happens.
namespace Engine::ScreenPainter {

void Fill(const Rect& area, const Color& color);

/// Only what lies inside `clip` shows. The style is the one that the text was laid out with.
void DrawText(const TextLayout& layout, const TextStyle& style, Vector2 upperLeft,
              const Color& color, const Rect& clip);

/// The picture lies in `area` or, when its wrap mode is to repeat, begins there again and again.
/// Only what lies inside `clip` shows.
void DrawPicture(const Ref<Texture>& picture, const Rect& area, const Rect& clip);

/// What was drawn into a target, pixel for pixel.
void DrawTarget(const Ref<RenderTarget>& target, Vector2 lowerLeft, float alpha);

}  // namespace Engine::ScreenPainter
