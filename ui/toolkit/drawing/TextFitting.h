#pragma once

#include <string>
#include <vector>

#include "engine/text/TextLayout.h"

namespace Corvane::Interface {

/// The room that a text has, in pixels; 0: no limit.
struct TextRoom {
    float width = 0;
    float height = 0;

    /// A control that was made as large as its text holds it, in spite of rounding.
    static constexpr float Tolerance = 0.05f;
    bool IsTooWide(float x) const { return width > 0 && x > width + Tolerance; }
    bool IsTooHigh(float y) const { return height > 0 && y > height + Tolerance; }
};

/// A text as it is drawn.
struct FittedText {
    /// Line feeds stand where the text wraps, in place of the blank before; "..." at the end when
    /// it is cut.
    std::u32string display;
    /// For each drawn character its place in the text; -1 for what was put in.
    std::vector<int> source;
    bool isCut = false;
};

/// Breaks lines where `style` wraps, and cuts what has no room. Characters made of several code
/// points stay whole.
FittedText FitText(const std::u32string& text, const Engine::TextStyle& style,
                   const TextRoom& room);

}  // namespace Corvane::Interface
