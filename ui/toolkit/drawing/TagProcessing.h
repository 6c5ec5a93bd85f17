#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Rect.h"

namespace Corvane::Interface {

/// A link of a text.
struct HrefInfo {
    int Start = 0;  // In the text without any tags.
    int Length = 0;
    std::string Href;
    int StartTag = 0;  // Place of the opening tag in the source.
    /// One for each drawn line, in pixels from the upper left corner of the text, y downwards.
    std::vector<Engine::Rect> Frames;

    // The same characters in the text that still has its style tags.
    int First = 0;
    int End = 0;
};

struct TagProcessingResult {
    /// For each character of `StringWithoutNonEngineTags` whether it belongs to a style tag.
    std::vector<bool> IsTagMapWithoutNonEngineTags;
    std::vector<HrefInfo> Hrefs;
    /// Without link tags; those that the text mesh draws are still in it.
    std::u32string StringWithoutNonEngineTags;
};

/// Tells links and style tags of a text apart. A link is `<a href="TARGET">words</a>`; without a
/// target it is only words. Positions count code points.
namespace TagProcessing {
TagProcessingResult Process(std::u32string_view str);
TagProcessingResult Process(std::string_view str);
}  // namespace TagProcessing

}  // namespace Corvane::Interface
