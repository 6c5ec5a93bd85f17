#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/text/FontFace.h"

namespace Engine {

/// Packs glyphs into one square picture of coverage, one byte a pixel, row 0 at the bottom.
class GlyphAtlas {
public:
    /// In pixels, from the lower left.
    struct Place {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
    };

    explicit GlyphAtlas(int size) : size_(size), pixels_(static_cast<size_t>(size) * size) {}

    int Size() const { return size_; }
    const std::vector<uint8_t>& Pixels() const { return pixels_; }

    /// None: no room is left.
    std::optional<Place> Add(const GlyphPicture& picture);

    /// What is in it keeps its place.
    void Grow(int size);
    void Clear();

private:
    /// Glyphs of about the same height stand side by side.
    struct Shelf {
        int y;
        int height;
        int used;  // From the left.
    };
    Shelf* ShelfFor(int width, int height);

    int size_;
    int top_ = 0;  // Above all shelves.
    std::vector<Shelf> shelves_;
    std::vector<uint8_t> pixels_;
};

}  // namespace Engine
