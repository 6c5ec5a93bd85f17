#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/Color32.h"
#include "engine/text/Font.h"

namespace Engine {

/// Neighbouring characters that look alike, or one tag, which takes no room.
struct StyledRun {
    int start = 0;
    int length = 0;
    bool isTag = false;
    int size = 0;
    FontStyle style = FontStyle::Normal;
    std::optional<Color32> color;  // None: the text's own.
};

/// Reads <b>, <i>, <size=N>, <color=#rrggbb>, <color=#rrggbbaa> with their closing tags, and
/// <material…> and <quad …/>, which have no effect. An opener without its closer holds to the end
/// of the text; a closer without opener is plain text, and so is anything else in angle brackets.
/// The runs cover the whole text.
///
/// Sizes in tags are multiplied by `tagScale`.
std::vector<StyledRun> ParseRichText(std::u32string_view text, int size, FontStyle style,
                                     float tagScale = 1);

}  // namespace Engine
