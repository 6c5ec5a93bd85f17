#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/Color32.h"
#include "engine/math/Vector2.h"
#include "engine/text/Font.h"

namespace Engine {

enum class Alignment { MiddleLeft, MiddleCenter, MiddleRight };

struct TextStyle {
    Ref<Engine::Font> Font;
    int FontSize = 16;  // Pixels an em.
    FontStyle Style = FontStyle::Normal;
    bool RichText = false;
    float TagScale = 1;       // Pixels for each unit of a <size=N>.
    bool WordWrap = false;    // At FixedWidth.
    bool BreakWords = false;  // Those wider than a line go on in the next one.
    float FixedWidth = 0;     // 0: as wide as the text.
    float FixedHeight = 0;
    Alignment Align = Alignment::MiddleLeft;

    bool operator==(const TextStyle&) const = default;
};

/// Where everything of a text lies, in pixels from its upper left corner, y downwards.
///
/// A TextMesh of the same font size draws its glyphs where the layout says. A text is shaped once
/// and answers every question from tables; equal layouts that follow one another share them.
///
/// Positions count code points. Without a font all sizes are 0.
class TextLayout {
public:
    TextLayout(std::string_view text, const TextStyle& style);
    TextLayout(std::u32string_view text, const TextStyle& style);

    /// The fixed width and height where they are set; else the widest line, rounded up to whole
    /// pixels, and `Height`.
    Vector2 Size() const { return tables_->size; }
    /// Of the widest line, as it is.
    float Width() const { return tables_->width; }
    /// Lines × line height.
    float Height() const { return static_cast<float>(LineCount()) * LineHeight(); }
    float LineHeight() const { return tables_->lineHeight; }
    int LineCount() const { return tables_->lineCount; }
    int Length() const { return static_cast<int>(tables_->cursors.size()) - 1; }

    /// The place before character i, 0 … Length(); y is the top of its line. White space at a wrap
    /// may hang over the width. Characters of a tag have the place of the next visible one.
    Vector2 Cursor(int i) const { return tables_->cursors.at(i); }
    int LineOf(int i) const { return tables_->lines.at(i); }
    bool IsTag(int i) const { return tables_->tags.at(i); }

    /// A glyph to draw with the pen at `x` on the baseline of a line, raised by `rise`.
    struct PlacedGlyph {
        const Font::Face* face;
        uint32_t glyph;
        int size;
        int line;
        float x;
        float rise;
        std::optional<Color32> color;  // None: the text's own.
    };
    const std::vector<PlacedGlyph>& Glyphs() const { return tables_->glyphs; }

private:
    friend class TextLayoutBuilder;
    struct Tables {
        std::vector<Vector2> cursors;
        std::vector<int> lines;
        std::vector<bool> tags;
        std::vector<PlacedGlyph> glyphs;
        Vector2 size;
        float width = 0;
        float lineHeight = 0;
        int lineCount = 0;
    };

    std::shared_ptr<const Tables> tables_;
};

}  // namespace Engine
