/*
 * Packs pictures side by side on shelves that are stacked upwards. `Add` takes the lowest suitable
 * shelf or starts a new one above `top_`, and gives up when neither is possible. Single glyphs
 * can't be removed; only `Clear` makes their room free.
 */
#include "engine/text/GlyphAtlas.h"

namespace Engine {

namespace {

/// Round each glyph: keeps neighbours out of smoothed letters, and out of the edges that shaders
/// draw.
constexpr int Gap = 2;

}  // namespace

GlyphAtlas::Shelf* GlyphAtlas::ShelfFor(int width, int height) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves_) {
        const bool fits = shelf.height >= height && size_ - Gap - shelf.used >= width;
        // A height of 20 accepts shelves up to 20 + 2 + 5 = 27.
        const bool wasteful = shelf.height > height + 2 + height / 4;
        if (fits && !wasteful && (!best || shelf.height < best->height))
            best = &shelf;
    }
    if (best || top_ + height > size_ - Gap || width > size_ - Gap)
        return best;
    shelves_.push_back({top_, height, 0});
    top_ += height;
    return &shelves_.back();
}

std::optional<GlyphAtlas::Place> GlyphAtlas::Add(const GlyphPicture& picture) {
    Shelf* shelf = ShelfFor(picture.width + Gap, picture.height + Gap);
    if (!shelf)
        return std::nullopt;
    const Place place{shelf->used + Gap, shelf->y + Gap, picture.width, picture.height};
    shelf->used += picture.width + Gap;
    for (int row = 0; row < picture.height; ++row) {
        const auto from = picture.coverage.begin() + static_cast<ptrdiff_t>(row) * picture.width;
        // Pictures begin with the top row, the atlas with the bottom one: at y 2 with height 10,
        // row 0 goes to 11.
        const ptrdiff_t y = place.y + picture.height - 1 - row;
        std::copy_n(from, picture.width, pixels_.begin() + y * size_ + place.x);
    }
    return place;
}

void GlyphAtlas::Grow(int size) {
    // `size` must not be smaller than before. Shelves stay valid and gain room at their right.
    std::vector<uint8_t> grown(static_cast<size_t>(size) * size);
    for (ptrdiff_t y = 0; y < size_; ++y)
        std::copy_n(pixels_.begin() + y * size_, size_, grown.begin() + y * size);
    pixels_ = std::move(grown);
    size_ = size;
}

void GlyphAtlas::Clear() {
    std::fill(pixels_.begin(), pixels_.end(), 0);
    shelves_.clear();
    top_ = 0;
}

}  // namespace Engine
