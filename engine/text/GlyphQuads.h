#pragma once

#include <optional>
#include <vector>

#include "engine/math/Color32.h"
#include "engine/math/Rect.h"
#include "engine/text/TextLayout.h"

namespace Engine {

/// The rectangle that shows one glyph of a text.
struct GlyphQuad {
    Rect area;  // Pixels from the text's upper left corner, y upwards; whole ones.
    Glyph glyph;
    std::optional<Color32> color;  // None: the text's own.
};

/// What there is to see of a laid-out text. The style is the one that it was laid out with; lines
/// are `lineHeight` pixels apart.
std::vector<GlyphQuad> MakeGlyphQuads(const TextLayout& layout, const TextStyle& style,
                                      float lineHeight);

}  // namespace Engine
