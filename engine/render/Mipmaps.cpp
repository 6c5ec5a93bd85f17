/*
 * Builds the smaller levels of an image, each from the one before, down to a single pixel.
 * AddLevels runs the chain, HalfSize chooses how to average, and Shrink walks over the pixels and
 * hands each group of four to the chosen function.
 */
#include "engine/render/Mipmaps.h"

#include <epoxy/gl.h>

#include <algorithm>

namespace Engine {

namespace {

// Places of the four pixels that one pixel of the smaller level stands for.
struct Four {
    const std::byte* pixel[4];
};

template <class Mean>
std::vector<std::byte> Shrink(const TextureFormatInfo& format, const std::vector<std::byte>& from,
                              int width, int height, Mean&& mean) {
    // Above a side of 1, an odd last row or column is left out: width 5 gives 2 pixels, made from
    // columns 0 to 3.
    const int toWidth = std::max(1, width / 2);
    const int toHeight = std::max(1, height / 2);
    const int size = format.blockBytes;
    std::vector<std::byte> to(format.LevelBytes(toWidth, toHeight));
    std::byte* out = to.data();
    for (int y = 0; y < toHeight; ++y) {
        const std::byte* lower = from.data() + format.RowBytes(width) * (2 * y);
        // Where a side is 1, the same pixels are taken twice, so the mean still has four parts and
        // no read goes past the image.
        const std::byte* upper = height > 1 ? lower + format.RowBytes(width) : lower;
        const int right = width > 1 ? size : 0;
        for (int x = 0; x < toWidth; ++x, out += size) {
            const int left = 2 * x * size;
            mean(Four{{lower + left, lower + left + right, upper + left, upper + left + right}},
                 out);
        }
    }
    return to;
}

}  // namespace

std::vector<std::byte> HalfSize(const TextureFormatInfo& format, const std::vector<std::byte>& from,
                                int width, int height) {
    const bool bytes = format.type == GL_UNSIGNED_BYTE || format.type == GL_UNSIGNED_INT_8_8_8_8;
    if (bytes)
        return Shrink(format, from, width, height, [&](const Four& four, std::byte* out) {
            for (int i = 0; i < format.blockBytes; ++i) {
                // Starting at 2 rounds to the nearest: 1, 2, 2, 2 make 9 and give 2, where 7 / 4
                // would give 1.
                int sum = 2;
                for (const std::byte* pixel : four.pixel)
                    sum += std::to_integer<int>(pixel[i]);
                out[i] = std::byte(sum / 4);
            }
        });
    return Shrink(format, from, width, height, [&](const Four& four, std::byte* out) {
        Color sum = Color::Clear;
        for (const std::byte* pixel : four.pixel)
            sum = sum + ReadPixel(format, pixel);
        WritePixel(format, out, sum * 0.25f);
    });
}

void AddLevels(ImageCodec::Image& image) {
    const TextureFormatInfo& format = InfoOf(image.format);
    image.smaller.clear();
    int width = image.width, height = image.height;
    const std::vector<std::byte>* larger = &image.pixels;
    // Sixteen halvings bring a side of 65536 down to 1.
    image.smaller.reserve(16);  // `larger` points into it.
    // An image of 8 x 2 gets 4 x 1, 2 x 1 and 1 x 1; one of 1 x 1 gets no levels.
    while (width > 1 || height > 1) {
        image.smaller.push_back(HalfSize(format, *larger, width, height));
        larger = &image.smaller.back();
        width = std::max(1, width / 2);
        height = std::max(1, height / 2);
    }
}

}  // namespace Engine
