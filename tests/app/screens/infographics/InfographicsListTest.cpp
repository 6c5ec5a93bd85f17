/*
 * Checks how the infographics list turns items into rows and how those rows are laid out, using a
 * screen that holds nothing else. Screen builds items from a string of letters, passes them to
 * UpdateTable and steps once, after which the rows can be read by index. The ordinary list puts
 * two pictures into a row and reports those without a partner, while the television list gives
 * each its own row.
 */
#include "app/screens/infographics/InfographicsList.h"

#include <gmock/gmock.h>

#include "app/screens/infographics/InfographicsImageRow.h"
#include "app/screens/infographics/InfographicsTVList.h"
#include "app/screens/infographics/InfographicsTextRow.h"
#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/FixedTime.h"
#include "tests/support/StepUntil.h"

namespace Corvane::Kelvara2 {
namespace {

using Interface::anchor;
using Interface::Control;
using testing::ElementsAre;

/// A list that fills a screen so wide.
template <class List>
struct Screen {
    explicit Screen(int width = 400) : runtime(FixedTime(width, 1500)) {
        Dispatcher::Instance()->Ensure();
        root = Engine::Node::Create("Root")->Add<Control>();
        // The root follows the screen and the list follows the root, so the width given to the
        // constructor reaches the rows.
        root->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        list = Engine::Node::Create("List", root->GetNode())->Add<List>();
        list->Anchor = root->Anchor;
    }
    /// "I" is a picture, "T" a text.
    void Show(const std::string& kinds, const std::string& value = "1") {
        // Keys are numbered from KEY0. No pictures exist for "Nowhere", so the picture rows made
        // here end up without an image.
        std::vector<InfographicsItemInfo> items;
        for (const char kind : kinds)
            items.push_back({"KEY" + std::to_string(items.size()),
                             kind == 'I' ? InfographicsItemType::Image : InfographicsItemType::Text,
                             "Name", value});
        list->UpdateTable(items, "Nowhere");
        Step();
    }
    // The second layout places what the step has created or changed; without it, sizes would be
    // read one frame too early.
    void Step() {
        root->Layout(nullptr);
        runtime.Step();
        root->Layout(nullptr);
    }
    // Throws if the row is of the other kind, so a wrong table cannot pass as the right one.
    template <class Row>
    Row& At(int index) {
        return dynamic_cast<Row&>(*list->GetItem(0, index));
    }
    // Counts rows and not pictures: a pair gives one 'I', so "IIII" reads back as "II".
    std::string Rows() {
        std::string kinds;
        for (int i = 0; i < list->ItemCount(0); ++i)
            kinds += dynamic_cast<InfographicsImageRow*>(list->GetItem(0, i)) ? 'I' : 'T';
        return kinds;
    }

    Engine::Runtime runtime;
    Control* root;
    List* list;
};

TEST(InfographicsList, PutsPicturesInPairs) {
    struct Case {
        const char *items, *rows;
        std::vector<std::string> errors;
    };
    const std::string lonely = "InfographicsList.SetContent: ";
    // In "IITI" the last picture is alone in row 2, after the pair in row 0 and the text in row 1.
    // In "IT" the text is not used up as a partner but still gets its own row.
    const Case cases[] = {
        {"IITI", "ITI", {lonely + "No info for the second image in row(2). "}},
        {"IT", "IT", {lonely + "Wrong item info type for the second image in row(0). "}},
        {"IIIITT", "IITT", {}}};
    for (const Case& c : cases) {
        Screen<InfographicsList> screen;
        // Begins after the screen is built, so it holds what filling the list reports.
        const Engine::Log::Capture log;
        screen.Show(c.items);
        EXPECT_EQ(screen.Rows(), c.rows);
        EXPECT_EQ(log.Texts(Engine::LogLevel::Error), c.errors) << c.items;
    }
}

TEST(InfographicsList, DrawsLinesBetweenTextsOnly) {
    Screen<InfographicsList> screen;
    // The first text is followed by a text and gets a line; the second is followed by pictures and
    // gets none.
    screen.Show("TTII");
    EXPECT_TRUE(screen.At<InfographicsTextRow>(0).IsSeparatorVisible());
    EXPECT_FALSE(screen.At<InfographicsTextRow>(1).IsSeparatorVisible());
}

TEST(InfographicsList, GivesNameAndValueTheSameHeight) {
    Screen<InfographicsList> screen;
    screen.Show("T", "first\nsecond\nthird");
    // The value has three lines, so two empty ones are added to the name to keep both at the top
    // of the row.
    EXPECT_EQ(screen.At<InfographicsTextRow>(0).Key()->Text(), "Name\n\n");
    EXPECT_GT(screen.list->GetItemSpace(0, 0), 60);
    // Filling again with a short value must drop the added lines and the extra height.
    screen.Show("T");
    EXPECT_EQ(screen.At<InfographicsTextRow>(0).Key()->Text(), "Name");
    EXPECT_LT(screen.list->GetItemSpace(0, 0), 48);
}

/// 800 points leave 202 beside two cells of 299.
TEST(InfographicsList, SpreadsTheRoomOfAWideScreenAroundItsCells) {
    Screen<InfographicsList> screen(800);
    screen.Show("II");
    const auto sides = [&] {
        std::vector<float> all;
        for (const char* cell : {"LeftCell/Bordered", "RightCell/Bordered"}) {
            const auto* box =
                screen.list->GetItem(0, 0)->GetNode()->Find(cell)->template Get<Control>();
            all.insert(all.end(), {box->BorderMin.x, box->BorderMax.x});
        }
        return all;
    };
    // The room is split in three: 67 outside each cell and about as much between them, shared as
    // 34 and 34. Together 67 + 34 + 34 + 67 = 202.
    EXPECT_THAT(sides(), ElementsAre(67, 34, 34, 67));
    // Leaves the list 400 points, less than the 598 of two cells. The borders must go back to zero
    // and not become negative or keep their old values.
    screen.list->BorderMax.x = 400;
    screen.Step();
    EXPECT_THAT(sides(), ElementsAre(0, 0, 0, 0)) << "the window became narrow";
}

TEST(InfographicsList, TellsInTheCellThatAPictureIsMissing) {
    Screen<InfographicsList> screen;
    screen.Show("II");
    const auto isShown = [&](const char* part) {
        return screen.list->GetItem(0, 0)->GetNode()->Find(part)->ActiveInHierarchy();
    };
    // Loading takes an unknown number of frames, so this waits for the error to appear. It must
    // then have replaced the wheel without hiding the value.
    EXPECT_TRUE(StepUntil([&] { return isShown("LeftCell/Bordered/Error"); }));
    EXPECT_TRUE(isShown("RightCell/Bordered/Error"));
    EXPECT_FALSE(isShown("LeftCell/Bordered/Wheel"));
    EXPECT_TRUE(isShown("LeftCell/Bordered/Value")) << "the figure itself stays";
}

TEST(InfographicsList, ShowsTheMiddleOfWidePicturesAndNarrowsTheCellForOthers) {
    Screen<InfographicsList> screen;
    auto* sprite = Engine::Node::Create("Sprite", screen.root->GetNode())->Add<Interface::Sprite>();
    // The frame to fill: 150 wide and 100 high, the same height as the textures below, so their
    // widths compare directly.
    sprite->DesignSize = {150, 100};
    screen.Step();
    const auto show = [&](int width) {
        const auto texture =
            Engine::Make<Engine::Texture2D>(width, 100, Engine::TextureFormat::RGB24, false);
        EXPECT_TRUE(InfographicsImageRow::SetSpriteImage(sprite, texture));
        return std::vector<float>{sprite->uv_left, sprite->uv_width, sprite->DesignSize.x};
    };
    // Of 400 the middle 150 are shown, starting at (400 - 150) / 2 = 125. This comes before the
    // narrow picture, which shrinks the sprite itself to 100.
    EXPECT_THAT(show(400), ElementsAre(125, 150, 150));
    EXPECT_THAT(show(100), ElementsAre(0, 100, 100));
    // Without a texture nothing can be shown, and the caller learns of it by the result.
    EXPECT_FALSE(InfographicsImageRow::SetSpriteImage(sprite, {}));
}

TEST(InfographicsTVList, ShowsOnePictureARow) {
    Screen<InfographicsTVList> screen;
    // Two pictures in a row of items would be a pair in the ordinary list; here they give two
    // rows, and the right half of a row does not exist.
    screen.Show("IIT");
    EXPECT_EQ(screen.Rows(), "IIT");
    EXPECT_EQ(screen.At<InfographicsImageRow>(0).RightKey(), nullptr);
}

}  // namespace
}  // namespace Corvane::Kelvara2
