/*
 * Checks which of the sizes of a picture the provider asks for, and which placeholder it names, on
 * screens from 240 × 160 to 2436 × 1125. Each case starts a runtime of its own, sets the monitor
 * size in the device profile and only then makes the provider, so no case sees the screen of
 * another.
 */
#include "app/screens/gallery/InfoGalleryProvider.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Runtime.h"

namespace Corvane::Kelvara2 {
namespace {

using MathLib::Vector2I;
using Service::Gallery::GalleryProvider;
using Service::Gallery::MediaItem;

const std::vector<Vector2I> Shipped{{1280, 720}, {320, 180}};
const std::vector<Vector2I> Many{{4000, 3000}, {2048, 1536}, {1024, 768}, {320, 240}};

TEST(InfoGalleryProvider, ChoosesSizesForTheScreen) {
    struct Case {
        const char* screen;
        std::pair<int, int> size;
        float dpi;
        std::vector<Vector2I> sizes;
        const char *full, *thumb;
        // The placeholder depends on the screen alone: dummyResourcePath isn't given the picture.
        int fullDummy, thumbDummy;  // width of the placeholders
    };
    // The full size need not cover the screen: 480 × 320 takes 320x180, and the phone with 2436 ×
    // 1125 takes 1024x768 although 2048x1536 is on offer. A screen below all sizes gets the
    // smallest. The small picture is the smallest size in every case, so it can be the same as the
    // full one.
    const Case cases[] = {
        {"phone, 2 pixels a point", {750, 1334}, 326, Shipped, "1280x720", "320x180", 568, 210},
        {"phone, 3 pixels a point", {2436, 1125}, 458, Many, "1024x768", "320x240", 568, 210},
        {"tablet, 3 pixels a point", {2048, 1536}, 264, Many, "2048x1536", "320x240", 1024, 480},
        {"laptop", {1366, 768}, 96, Shipped, "1280x720", "320x180", 568, 142},
        {"desktop", {1920, 1080}, 96, Many, "1024x768", "320x240", 568, 210},
        {"small and old", {480, 320}, 163, Shipped, "320x180", "320x180", 480, 142},
        {"smaller than all", {240, 160}, 96, Many, "320x240", "320x240", 480, 142},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.screen);
        Engine::Options options;
        options.size = c.size;
        options.dpi = c.dpi;
        const Engine::Runtime runtime(options);
        Engine::DeviceProfile& device = Engine::DeviceProfile::Current();
        // The monitor has its own size in the profile, apart from the window's in the options.
        // Here both are equal; the test below sets them apart.
        std::tie(device.systemWidth, device.systemHeight) = c.size;
        const InfoGalleryProvider provider(GalleryProvider::Instance());
        MediaItem item;
        item.Sizes = c.sizes;
        EXPECT_EQ(provider.imageAttachment(item, false), c.full);
        EXPECT_EQ(provider.imageAttachment(item, true), c.thumb);
        const std::string dummy = "Textures/Gallery/dummy_";
        EXPECT_EQ(provider.dummyResourcePath(false), dummy + std::to_string(c.fullDummy));
        EXPECT_EQ(provider.dummyResourcePath(true), dummy + std::to_string(c.thumbDummy));
    }
}

TEST(InfoGalleryProvider, ASmallWindowShowsWhatItsMonitorCan) {
    Engine::Options options;
    options.size = {900, 600};
    const Engine::Runtime runtime(options);
    Engine::DeviceProfile& device = Engine::DeviceProfile::Current();
    // The window stays at 900 × 600, and only the monitor is large enough to fill 1280 × 720.
    std::tie(device.systemWidth, device.systemHeight) = std::pair(1920, 1080);
    MediaItem item;
    item.Sizes = Shipped;
    const InfoGalleryProvider provider(GalleryProvider::Instance());
    EXPECT_EQ(provider.imageAttachment(item, false), "1280x720");
}

}  // namespace
}  // namespace Corvane::Kelvara2
