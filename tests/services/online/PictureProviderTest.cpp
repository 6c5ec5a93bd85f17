/*
 * Checks how the picture providers choose a size for the screen, load textures and look up lists
 * by tag. GalleryImageProvider and CalendarImageProvider both stand on the shared gallery of the
 * fixture: they pick an attachment name from an item's sizes, have the gallery fetch the file and
 * hand on a texture. Choosing a size needs no request, so the first two tests just set the screen
 * and compare names. The others step the runtime until a callback arrives, or long enough to show
 * that none does.
 */
#include "services/online/PictureProvider.h"

#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Screen.h"
#include "services/online/CalendarImageProvider.h"
#include "services/online/GalleryImageProvider.h"
#include "tests/services/online/GalleryTest.h"

using namespace Corvane::Service::Gallery;
using Corvane::CalendarImageProvider;
using Engine::Ref;
using Engine::Texture;

namespace {

class PictureProviderTest : public GalleryTest {
protected:
    /// The width of what it shows.
    template <class Provider>
    int WidthOf(Provider& provider, const std::string& id, bool isThumb) {
        // 0 means that no texture has come yet, which is why the wait below ends on any other
        // width.
        int width = 0;
        provider.GetTextureByMediaId(id, isThumb,
                                     [&](const std::string& shown, const Ref<Texture>& texture) {
                                         EXPECT_EQ(shown, id);
                                         width = texture->Width();
                                     });
        EXPECT_TRUE(StepUntil([&] { return width != 0; }));
        return width;
    }
};

// The sizes are all that the choice needs; such an item is never requested.
MediaItem WithSizes() {
    MediaItem item;
    item.Sizes = {{320, 180}, {1280, 720}, {1920, 1080}};
    return item;
}

}  // namespace

TEST_F(PictureProviderTest, EachKindChoosesItsSizes) {
    struct Case {
        int screenWidth, screenHeight, thumbWidth;
        const char *gallery, *galleryThumb, *calendar, *calendarThumb;
    };
    // The gallery goes by the screen's width: 1080 takes 1280x720, the smallest that is at least
    // as wide, and 1600 takes 1920x1080. The calendar takes 1920x1080 even on the upright screen,
    // whose longer side is 1920. A wanted thumb of 300 gets 320x180, but one of 1500 on the narrow
    // screen stops at 1280x720.
    const Case cases[] = {
        {1080, 1920, 300, "1280x720", "320x180", "1920x1080", "320x180"},
        {1080, 1920, 1500, "1280x720", "1280x720", "1920x1080", "1280x720"},
        {1920, 1080, 800, "1920x1080", "1280x720", "1920x1080", "1280x720"},
        {1600, 900, 1, "1920x1080", "320x180", "1920x1080", "320x180"},
    };
    GalleryImageProvider gallery(Gallery());
    CalendarImageProvider calendar(Gallery());
    const MediaItem item = WithSizes();
    for (const Case& c : cases) {
        Engine::Screen::SetSize(c.screenWidth, c.screenHeight);
        gallery.targetThumbWidth = calendar.targetThumbWidth = c.thumbWidth;
        EXPECT_EQ(gallery.imageAttachment(item, false), c.gallery) << c.screenWidth;
        EXPECT_EQ(gallery.imageAttachment(item, true), c.galleryThumb) << c.thumbWidth;
        EXPECT_EQ(calendar.imageAttachment(item, false), c.calendar) << c.screenWidth;
        EXPECT_EQ(calendar.imageAttachment(item, true), c.calendarThumb) << c.thumbWidth;
    }
}

TEST_F(PictureProviderTest, PlaceholdersFitTheScreen) {
    const GalleryImageProvider provider(Gallery());
    const std::pair<int, const char*> cases[] = {{150, "Textures/Gallery/dummy_142"},
                                                 {319, "Textures/Gallery/dummy_210"},
                                                 {767, "Textures/Gallery/dummy_480"},
                                                 {2560, "Textures/Gallery/dummy_1024"}};
    for (const auto& [longerSide, expected] : cases) {
        // The width stays at 100, so the differing results can come from the longer side alone.
        // Each expected number is below that side: 319 still gets 210.
        Engine::Screen::SetSize(100, longerSide);
        EXPECT_EQ(provider.dummyResourcePath(false), expected);
    }
}

TEST_F(PictureProviderTest, LoadsTexturesAndReplacesDamagedFiles) {
    const auto provider = std::make_shared<GalleryImageProvider>(Gallery());
    EXPECT_EQ(WidthOf(*provider, "mars", true), 32);
    EXPECT_EQ(provider->imageContentType("mars", true), "image/png");

    UseServer();
    Engine::Files::WriteAtomically(Kept("venus"), Document("venus"));
    // The document is kept intact and just the picture is damaged. The file is found, can't be
    // decoded, and is fetched from the server instead.
    Engine::Files::WriteAtomically(Kept("venus_32x18.png"), "no picture");
    ServePicture("/corvane-gallery-v2/venus/32x18");
    const Engine::Log::Capture log;
    EXPECT_EQ(WidthOf(*provider, "venus", true), 32);
    // One request, for the picture; the document came from the cache folder.
    EXPECT_EQ(server_.Requests().size(), 1u);
}

TEST_F(PictureProviderTest, AnswersAfterItsEndAreDropped) {
    auto provider = std::make_shared<GalleryImageProvider>(Gallery());
    bool isAnswered = false;
    provider->GetTextureByMediaId("mars", true,
                                  [&](const auto&, const auto&) { isAnswered = true; });
    // The request is still under way when its provider goes. The gallery lives on and may finish
    // the work, but the answer must not reach the callback.
    provider.reset();
    // Steps a fixed number of times, since there is no event to wait for when nothing should
    // happen.
    for (int i = 0; i < 20; ++i)
        runtime_->Step();
    EXPECT_FALSE(isAnswered);
}

TEST_F(PictureProviderTest, AnObjectsTagLeadsToItsPictures) {
    const GalleryImageProvider known(Gallery());
    GalleryImageProvider provider(Gallery());
    // An entry appears when its callback runs, so the size counts the answers. The optional keeps
    // an empty list, as for Nobody, apart from no list at all.
    std::map<std::string, std::optional<GalleryProvider::MediaIds>> answers;
    for (const char* tag : {"Mars", "Nobody"})
        provider.MediaListByObjectTag(tag,
                                      [&answers, tag](const auto& ids) { answers[tag] = ids; });
    EXPECT_TRUE(StepUntil([&] { return answers.size() == 2; }));
    EXPECT_THAT(*answers["Mars"], testing::ElementsAre("mars"));
    EXPECT_THAT(*answers["Nobody"], testing::IsEmpty());
    // This provider has requested nothing itself. It can answer at once because the lists were
    // loaded into the gallery it shares with the other one.
    EXPECT_THAT(known.MediaListByObjectTag("Mars"), testing::ElementsAre("mars"));
}
