#include "app/screens/gallery/InfoGalleryProvider.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"

namespace Corvane::Kelvara2 {

using MathLib::Vector2I;
using Service::Gallery::MediaItem;

namespace {

/// Longer and shorter side, in pixels. A window may grow to that of its monitor at any time.
Vector2I ScreenSides() {
    using namespace Engine;
    const auto [low, high] = std::minmax({Screen::Width(), Screen::Height()});
    const auto [least, most] = std::minmax({Display::SystemWidth(), Display::SystemHeight()});
    return {std::max(high, most), std::max(low, least)};
}

int Area(const Vector2I& size) {
    return size.x * size.y;
}

/// The smallest one when none fits.
Vector2I LargestFor(const Vector2I& screen, const std::vector<Vector2I>& sizes) {
    const Vector2I* best = nullptr;
    for (const Vector2I& size : sizes)
        if (std::max(size.x, size.y) <= screen.x && std::min(size.x, size.y) <= screen.y &&
            (!best || Area(size) > Area(*best)))
            best = &size;
    return best ? *best : *std::ranges::min_element(sizes, {}, Area);
}

/// Of those with the same shape the one whose shorter side comes nearest; of two the later one.
Vector2I NearestInShape(const Vector2I& full, int shorterSide, const std::vector<Vector2I>& sizes) {
    constexpr float SameShape = 0.05f;  // difference of width by height
    const auto shape = [](const Vector2I& size) { return float(size.x) / float(size.y); };
    const auto distance = [&](const Vector2I& size) {
        return std::abs(std::min(size.x, size.y) - shorterSide);
    };
    Vector2I nearest = full;
    for (const Vector2I& size : sizes)
        if (std::abs(shape(size) - shape(full)) < SameShape && distance(size) <= distance(nearest))
            nearest = size;
    return nearest;
}

float ThumbPixels() {
    return InfoGalleryProvider::ThumbSize().x * Utils::PixelScale();
}

}  // namespace

Engine::Vector2 InfoGalleryProvider::ThumbSize() {
    return Device::IsTablet() ? Engine::Vector2{119, 119} : Engine::Vector2{98, 98};
}

std::string InfoGalleryProvider::imageAttachment(const MediaItem& mediaItem, bool isThumb) const {
    const std::vector<Vector2I>& sizes = mediaItem.Sizes;
    if (sizes.empty())
        return "";
    const Vector2I full = LargestFor(ScreenSides(), sizes);
    return MediaItem::AttachmentId(isThumb ? NearestInShape(full, int(ThumbPixels()), sizes)
                                           : full);
}

std::string InfoGalleryProvider::dummyResourcePath(bool isThumb) const {
    if (isThumb)
        return DummyForWidth(ThumbPixels());
    // Halfway between 4:3, 3:2 and 16:9
    const Vector2I screen = ScreenSides();
    const double proportions = double(screen.x) / screen.y;
    const int width = proportions < 17.0 / 12 ? 1024 : proportions < 59.0 / 36 ? 480 : 568;
    return "Textures/Gallery/dummy_" + std::to_string(width);
}

}  // namespace Corvane::Kelvara2
