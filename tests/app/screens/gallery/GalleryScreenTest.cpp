// The pictures of an object in the information panel: the grid, and the viewer that opens from it.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/camera/CamerasEffectsManager.h"
#include "app/screens/gallery/BigGalleryView.h"
#include "app/screens/gallery/GalleryVList.h"
#include "app/screens/info/InfoView.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/PictureProvider.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

namespace Corvane::Kelvara2 {
namespace {

using Engine::Vector2;
using Interface::Control;
using testing::ElementsAre;

constexpr const char* Grid = "Panels/InfoView/PanelSlider/Content/MainView/GalleryList";
constexpr const char* BigGallery = "Panels/InfoView/BigGallery";

/// As many pictures as a test wants, without a server or files.
class Pictures : public Service::Gallery::PictureProvider {
public:
    explicit Pictures(int count) : PictureProvider(Service::Gallery::GalleryProvider::Instance()) {
        for (int i = 0; i < count; ++i)
            ids.push_back("picture" + std::to_string(i));
    }
    std::string imageAttachment(const Service::Gallery::MediaItem&, bool) const override {
        return "";
    }
    // Notes the request and leaves the callback alone, so no texture arrives and the tests judge
    // by what was asked for and in which size.
    void GetTextureByMediaId(const std::string& id, bool isThumb, TextureUpdate) override {
        asked.push_back(id + (isThumb ? " small" : " full"));
    }
    // Answers before it returns, so the panel has its ids without waiting for a frame.
    void MediaListByObjectTag(const std::string&,
                              std::function<void(const MediaIds&)> answer) override {
        answer(ids);
    }
    MediaIds MediaListByObjectTag(const std::string&) const override { return ids; }

    MediaIds ids;
    std::vector<std::string> asked;
};

// Selects Mars, waits for the camera, opens the information panel and turns it to the gallery. The
// 60 frames let the slider come to rest, because the tests measure positions of thumbs right
// afterwards.
struct GalleryScreen : MainScreenInTest {
    explicit GalleryScreen(int count, std::pair<int, int> size = {1280, 720})
        : MainScreenInTest(WithSize(size)), pictures(std::make_shared<Pictures>(count)) {
        // Has to be in place before the info button is tapped, so that the panel meets these
        // pictures from its first opening.
        InfoPanelParts::Current().Gallery = pictures;
        Select("Mars");
        Arrive();
        Tap("TopBar/Row/InfoButton");
        Panel().OnButtonClick("MenuGallery");
        Frames(60);
    }
    static Engine::Options WithSize(std::pair<int, int> size) {
        Engine::Options options = SceneInTest::Options();
        options.size = size;
        return options;
    }

    static InfoView& Panel() { return dynamic_cast<InfoView&>(At("Panels/InfoView")); }
    static GalleryVList& GridList() { return dynamic_cast<GalleryVList&>(At(Grid)); }
    static BigGalleryView& View() { return dynamic_cast<BigGalleryView&>(At(BigGallery)); }
    static BigGalleryList& Pages() {
        return dynamic_cast<BigGalleryList&>(At(std::string(BigGallery) + "/BigGalleryList"));
    }
    // Thumbs are numbered through the whole list and not anew in each row: with three in a row,
    // index 3 is row_1/thumb_3. The list must have been laid out, since a count of 0 per row would
    // be a division by zero.
    static Control& Thumb(int index) {
        const int row = index / GridList().PicsInRow();
        return At(std::string(Grid) + "/row_" + std::to_string(row) + "/thumb_" +
                  std::to_string(index));
    }
    static bool IsOpen() { return View().GetNode()->ActiveInHierarchy(); }
    // Control positions count from the middle of the screen and touches from its corner, so half
    // of 1280 × 720 is added. That holds only while the screen has this size. A drag of no length
    // is a tap.
    void TapThumb(int index) { Drag(Thumb(index).position + Vector2(640, 360), {}, 1); }
    // Negative pixels pull the pages to the left and lead to the next picture. The 100 frames let
    // the page settle before the index is read.
    void Fling(float pixels) {
        Drag({640, 360}, {pixels, 0}, 4);
        Frames(100);
    }

    std::shared_ptr<Pictures> pictures;
};

// The position of a control is its centre here, so half the size leads to the corner.
Vector2 LowerLeft(const Control& control) {
    return control.position - control.size / 2;
}

void ExpectNear(Vector2 a, Vector2 b) {
    EXPECT_NEAR(a.x, b.x, 1.5);
    EXPECT_NEAR(a.y, b.y, 1.5);
}

TEST(Gallery, FillsRowsFromTheLeft) {
    struct Case {
        int count;
        float width;  // points
        int inRow, rows;
        float firstBorder, screenWidth;
    };
    // Small pictures of 119 points, and 6 between them
    const Case cases[] = {{7, 400, 3, 3, 15, 700}, {7, 400, 3, 3, 3, 1280},
                          {7, 470, 3, 3, 50, 700}, {7, 470, 3, 3, 20, 1280},
                          {1, 400, 3, 1, 3, 1280}, {0, 400, 3, 0, 0, 1280},
                          {3, 100, 0, 0, 0, 1280}};
    const Engine::Runtime runtime(SceneInTest::Options());
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.count << " in " << c.width);
        Engine::Screen::SetSize(int(c.screenWidth), 720);
        auto* list = Engine::Node::Create("List")->Add<GalleryVList>();
        const auto pictures = std::make_shared<Pictures>(c.count);
        list->SetPictureProvider(pictures);
        list->SetMediaIds(pictures->ids);
        list->DesignSize = {c.width, 600};
        // Lays the list out directly, without a frame, so rows and thumbs must exist as soon as
        // this returns.
        list->Layout(nullptr);
        EXPECT_EQ(list->PicsInRow(), c.inRow);
        EXPECT_EQ(list->ItemCount(0), c.rows);
        if (c.rows > 0) {
            const auto* first = Control::GetComponent(list->GetNode()->Find("row_0/thumb_0"));
            ASSERT_TRUE(first);
            EXPECT_EQ(first->BorderMin.x, c.firstBorder);
        }
        // All cases share one runtime, so the list of one case has to go before the next is made.
        Engine::DestroyNow(list->GetNode());
    }
}

TEST(Gallery, APictureGrowsTurnsPagesAndGoesBackIntoItsPlace) {
    GalleryScreen scene(8);
    const Vector2 third = LowerLeft(scene.Thumb(2));
    scene.TapThumb(2);
    // Stops at the first frame in which the viewer is visible, because the next check wants
    // exactly one fifteenth of the way from the thumb to the corner.
    while (!scene.IsOpen())
        scene.Frames(1);
    const Vector2 corner{-640, -360};  // It comes there in 15 frames.
    ExpectNear(LowerLeft(scene.Pages()), third + (corner - third) / 15);
    scene.Frames(20);
    EXPECT_EQ(scene.Pages().size, (Vector2{1280, 720}));
    EXPECT_THAT(scene.pictures->asked, testing::Contains("picture2 full"));
    scene.Frames(20);

    // Picture 2 was asked for in full when it opened. From here on a second request for it would
    // show up.
    scene.pictures->asked.clear();
    scene.Fling(-600);
    EXPECT_EQ(scene.View().index(), 3) << "however strong the fling is";
    // Goes on to picture 4, and the next fling comes back to 3.
    scene.Fling(-200);
    scene.Fling(300);
    EXPECT_EQ(scene.View().index(), 3);
    EXPECT_THAT(scene.pictures->asked, testing::Not(testing::Contains("picture2 full")));

    // Turning the screen must keep the picture and give the pages the new size. It also moves the
    // thumbs, so the way back has to end at the new place of thumb 3.
    Engine::Screen::SetSize(720, 1280);
    scene.Frames(3);
    EXPECT_EQ(scene.View().index(), 3);
    EXPECT_EQ(scene.Pages().size, (Vector2{720, 1280}));
    scene.screen->panelManager->OnBackButtonPressed();
    Vector2 last;
    // Keeps the corner from the last frame in which the viewer was still open; after that there is
    // nothing left to measure.
    for (; scene.IsOpen(); scene.Frames(1))
        last = LowerLeft(scene.Pages());
    ExpectNear(last, LowerLeft(scene.Thumb(3)));
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("InfoView"));
}

TEST(Gallery, AnObjectWithFewerPicturesCanFollow) {
    GalleryScreen scene(4);
    InfoPanelParts::Current().ShowBigGallery(1);
    scene.Frames(60);
    scene.View().HandleBackButton();
    scene.Frames(60);
    // The viewer was closed at index 1, which the new list of one picture doesn't have. It must
    // start from the index it is given now and not from the old one.
    scene.pictures->ids = {"other"};
    InfoPanelParts::Current().ShowBigGallery(0);
    scene.Frames(60);
    EXPECT_EQ(scene.View().index(), 0);
    EXPECT_EQ(scene.pictures->asked.back(), "other full");
}

TEST(Gallery, APictureMakesWayForWhatALinkOpens) {
    GalleryScreen scene(4);
    for (const char* link :
         {"kelvara2://select/typeID=2&objectID=4", "kelvara2://select/typeID=2&objectID=3",
          "kelvara2://openCalendar/event_2_LunarEclipse_2026-03-03"}) {
        // The link of the round before may have changed the page, so the gallery is chosen again
        // each time.
        scene.Panel().OnButtonClick("MenuGallery", true);
        scene.Frames(60);
        InfoPanelParts::Current().ShowBigGallery(1);
        scene.Frames(60);
        ASSERT_TRUE(scene.IsOpen());
        OpenURLManager::OnOpenedByURL(link);
        scene.Frames(60);
        EXPECT_FALSE(scene.IsOpen()) << link;
        scene.Arrive();
    }
}

TEST(Gallery, NoWishDuringAnAnimationHoldsUpTheViewer) {
    GalleryScreen scene(3);
    // A reference to the manager's own list, so it shows cameras that come and go during the test.
    // An open viewer holds one entry and must give it back however it closes.
    const auto& cameras = CamerasEffectsManager::Instance()->PreBlurCameras();
    const std::function<void(BigGalleryView&)> wishes[] = {
        [](BigGalleryView& view) { view.HandleBackButton(); },
        [](BigGalleryView& view) { view.OpenInfo(); },
        [](BigGalleryView& view) {
            dynamic_cast<BigGalleryList&>(*view.GetNode()->Find("BigGalleryList")->Get<Control>())
                .OnItemClick(0, 0);
        }};
    for (const auto& first : wishes) {
        // Ten moments, from frame 0 to 54, are tried with each first wish. In every round that
        // wish alternates with all three wishes, 6 frames apart, so they fall into running
        // animations.
        for (int moment = 0; moment < 60; moment += 6) {
            InfoPanelParts::Current().ShowBigGallery(1);
            EXPECT_EQ(cameras.size(), 1u);
            scene.Frames(moment);
            for (const auto& second : wishes) {
                first(scene.View());
                scene.Frames(6);
                second(scene.View());
            }
            scene.Frames(60);
            // Two steps back must be enough from whatever state the wishes have left.
            for (int i = 0; i < 2 && scene.IsOpen(); ++i) {  // The first may hide the text.
                scene.View().HandleBackButton();
                scene.Frames(60);
            }
            ASSERT_FALSE(scene.IsOpen()) << "after a wish in frame " << moment;
            EXPECT_TRUE(cameras.empty());
        }
    }
    // Five frames in, the viewer is still growing. Closing the whole panel then must release the
    // camera too, without the viewer's own way back.
    InfoPanelParts::Current().ShowBigGallery(1);
    scene.Frames(5);
    scene.CloseAll();
    EXPECT_TRUE(cameras.empty()) << "closed with the panel";
}

}  // namespace
}  // namespace Corvane::Kelvara2
