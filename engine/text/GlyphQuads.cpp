/*
 * Turns a finished layout into rectangles with texture corners, one for each visible glyph. Each
 * glyph goes through `Font::Draw`, which may rebuild the texture midway. The version is therefore
 * compared afterwards, and the quads are made again if it changed.
 */
#include "engine/text/GlyphQuads.h"

namespace Engine {

namespace {

std::vector<GlyphQuad> MakeOnce(const TextLayout& layout, const TextStyle& style,
                                float lineHeight) {
    std::vector<GlyphQuad> quads;
    quads.reserve(layout.Glyphs().size());
    const float baseline = style.Font->Baseline(style.FontSize);
    for (const TextLayout::PlacedGlyph& placed : layout.Glyphs()) {
        const Glyph glyph = style.Font->Draw(*placed.face, placed.glyph, placed.size);
        // Spaces have no width and need no quad.
        if (glyph.MinX == glyph.MaxX)
            continue;
        const float x = std::round(placed.x);
        const float y =
            std::round(placed.rise) - baseline - lineHeight * static_cast<float>(placed.line);
        const Rect area =
            Rect::MinMax(x + static_cast<float>(glyph.MinX), y + static_cast<float>(glyph.MinY),
                         x + static_cast<float>(glyph.MaxX), y + static_cast<float>(glyph.MaxY));
        quads.push_back({area, glyph, placed.color});
    }
    return quads;
}

}  // namespace

std::vector<GlyphQuad> MakeGlyphQuads(const TextLayout& layout, const TextStyle& style,
                                      float lineHeight) {
    if (!style.Font)
        return {};
    const int version = style.Font->TextureVersion();
    std::vector<GlyphQuad> quads = MakeOnce(layout, style, lineHeight);
    // Room for the last glyphs may have cost the first ones their places.
    return version == style.Font->TextureVersion() ? quads : MakeOnce(layout, style, lineHeight);
}

}  // namespace Engine
