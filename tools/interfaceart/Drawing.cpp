/*
 * Turns an SVG drawing into PNG textures, one for each pixel scale. The constructor reads from the
 * file's name whether the drawing keeps its colours. For each scale WriteTextures has rsvg-convert
 * render the file, adds alpha, whitens the pixels or spreads their colours, and writes the result
 * if it differs from the texture on disk. AddAlpha has to come first, as the steps after it read
 * the pixels in groups of four bytes.
 */
#include "tools/interfaceart/Drawing.h"

#include <fmt/format.h>

#include <deque>
#include <vector>

#include "engine/render/ImageCodec.h"
#include "engine/runtime/Files.h"
#include "tools/maps/Command.h"

namespace {

using Engine::ImageCodec::Image;
namespace Maps = Corvane::Maps;

constexpr float Scales[] = {1, 1.5f, 2, 3, 4};
constexpr std::string_view ColourMark = ".colour";

// Laid over the raw bytes of an RGBA image, so the order of its members and its size of four bytes
// must stay.
struct Pixel {
    std::byte r, g, b, a;

    bool IsVisible() const { return a != std::byte{}; }
    void TakeColour(const Pixel& other) { r = other.r, g = other.g, b = other.b; }
};

// A view into the image: it ends when the pixel vector is replaced or grows.
std::span<Pixel> PixelsOf(Image& image) {
    return {reinterpret_cast<Pixel*>(image.pixels.data()), image.pixels.size() / sizeof(Pixel)};
}

/// Pictures without a transparent pixel come without alpha.
void AddAlpha(Image& image) {
    if (image.format != Engine::TextureFormat::RGB24)
        return;
    std::vector<std::byte> pixels;
    for (size_t i = 0; i < image.pixels.size(); i += 3) {
        pixels.insert(pixels.end(), &image.pixels[i], &image.pixels[i] + 3);
        pixels.push_back(std::byte{255});
    }
    image.pixels = std::move(pixels);
    image.format = Engine::TextureFormat::RGBA32;
}

void MakeWhite(Image& image) {
    constexpr std::byte Full{255};
    // The alpha stays as it was and carries the shape; the fourth value only fills the struct.
    for (Pixel& pixel : PixelsOf(image))
        pixel.TakeColour({Full, Full, Full, Full});
}

/// The colours of visible pixels grow into the invisible ones, where they are black: scaled, that
/// would show as a dark rim.
void SpreadColours(Image& image) {
    const auto pixels = PixelsOf(image);
    std::vector<bool> isDone(pixels.size());
    // All visible pixels start in the queue, so the colours advance one step at a time and an
    // invisible pixel takes that of one of the nearest. Without visible pixels nothing changes.
    std::deque<int> edge;
    for (size_t i = 0; i < pixels.size(); ++i) {
        if (pixels[i].IsVisible()) {
            isDone[i] = true;
            edge.push_back(static_cast<int>(i));
        }
    }
    constexpr std::pair<int, int> Neighbours[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    for (; !edge.empty(); edge.pop_front()) {
        const int x = edge.front() % image.width, y = edge.front() / image.width;
        for (const auto& [dx, dy] : Neighbours) {
            if (x + dx < 0 || x + dx >= image.width || y + dy < 0 || y + dy >= image.height)
                continue;
            const int next = (y + dy) * image.width + x + dx;
            if (isDone[next])
                continue;
            // Marked on entering the queue, or several neighbours would add the same pixel.
            isDone[next] = true;
            pixels[next].TakeColour(pixels[edge.front()]);
            edge.push_back(next);
        }
    }
}

bool IsSame(const std::filesystem::path& file, const Image& image) {
    const auto old = Engine::Files::TryRead(file);
    if (!old)
        return false;
    Image picture = Engine::ImageCodec::Decode(*old);
    // The stored file may have come without alpha, so it is widened like the new one before they
    // are compared.
    AddAlpha(picture);
    return picture.width == image.width && picture.pixels == image.pixels;
}

}  // namespace

// The name is taken before the path is moved away. This holds because `name_` is declared before
// `file_`.
Drawing::Drawing(std::filesystem::path file) : name_(file.stem().string()), file_(std::move(file)) {
    // The stem has lost only ".svg": "sun.colour.svg" arrives as "sun.colour" and ends as "sun".
    hasColours_ = name_.ends_with(ColourMark);
    if (hasColours_)
        name_.resize(name_.size() - ColourMark.size());
}

int Drawing::WriteTextures(const std::filesystem::path& folder) const {
    int written = 0;
    for (const float scale : Scales) {
        Image image = Engine::ImageCodec::Decode(
            Maps::OutputOf({"rsvg-convert", "-z", fmt::format("{}", scale), "--", file_.string()}));
        AddAlpha(image);
        if (hasColours_)
            SpreadColours(image);
        else
            MakeWhite(image);
        const auto target = folder / fmt::format("{}@{}.png", name_, scale);
        if (IsSame(target, image))
            continue;
        Engine::Files::WriteAtomically(target, Engine::ImageCodec::EncodePng(image));
        ++written;
    }
    return written;
}
