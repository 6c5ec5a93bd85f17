/*
 * Checks the two lists of the information panel, one with a text and a link, the other with a
 * table of names and values, on a screen of 300 × 500 points. Screen builds either list under a
 * root that fills the screen, and Step brings it up to date after a change. The tests set content,
 * step once and compare the rows and their heights. Texts come from a replaceable Localize, so the
 * expected strings don't depend on translations.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/state/States.h"
#include "app/screens/info/TableList.h"
#include "app/screens/info/TextList.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {
namespace {

using testing::ElementsAre;

constexpr const char* Long =
    "Mars is cold, dry and red with rust. Its highest mountain stands three times as high as any "
    "on the Earth, and its deepest canyon would reach across a continent.";

/// A list that fills a screen of 300 × 500 points.
template <class List>
struct Screen {
    Screen() : runtime(FixedTime(300, 500)) {
        root = Engine::Node::Create("Root")->Add<Control>();
        root->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        list = Engine::Node::Create("List", root->GetNode())->Add<List>();
        list->Anchor = root->Anchor;
        Step();
    }
    // The first layout gives the list its size before the frame runs, and the second places the
    // rows that the frame has made or changed.
    void Step() {
        root->Layout(nullptr);
        runtime.Step();
        root->Layout(nullptr);
    }

    // Declared first, so it is there before the nodes are created and is destroyed last.
    Engine::Runtime runtime;
    Control* root;
    List* list;
};

TEST(TextList, ShowsATextAndPerhapsALink) {
    Screen<TextList> screen;
    TextList& list = *screen.list;
    LaterServices::Current().Localize = [](const std::string&, const std::string&) {
        return "Read more";
    };
    struct Case {
        const char* text;
        const char* link;
        bool readMore;
        const char* linkText;  // null: no such row
    };
    // The link follows the text after a line break, and without a text the break is left out. With
    // readMore off, the address itself is shown. Without a link its row doesn't exist at all.
    const Case cases[] = {{Long, "", true, nullptr},
                          {Long, "https://example.org", true, "\nRead more"},
                          {Long, "https://example.org", false, "\nhttps://example.org"},
                          {"", "https://example.org", true, "Read more"}};
    for (const Case& c : cases) {
        list.SetText(c.text);
        list.SetCopyright(c.link);
        list.SetShowReadMore(c.readMore);
        screen.Step();
        EXPECT_EQ(list.ItemCount(0), c.linkText ? 2 : 1);
        // An empty text still counts as row 0, but must stay low: ItemCount is 2 in the last case.
        EXPECT_EQ(list.GetItemSpace(0, 0) > 40, *c.text != 0) << "several lines, or none";
        if (c.linkText) {
            EXPECT_EQ(list.CopyrightText().Text(), c.linkText);
            EXPECT_TRUE(list.CopyrightText().GetNode()->ActiveInHierarchy()) << c.linkText;
        }
    }
    std::string opened;
    Kelvara2::MainScreenParts::Current().OpenLink = [&](const std::string& address) {
        opened = address;
        return true;
    };
    auto& button = ControlExtensions::NeedChild<Button>(list.CopyrightText(), "Button");
    // The list still holds the last case, where the label says Read more. The click must pass on
    // the address and not the label.
    button.OnButtonClick.Raise(button);
    EXPECT_EQ(opened, "https://example.org");
}

TEST(TextList, IsAsLongAsItsTextIsInThisWidth) {
    Screen<TextList> screen;
    screen.list->SetText(Long);
    screen.Step();
    const float wide = screen.list->GetItemSpace(0, 0);
    // Leaves the text half the width. Twice the height would be exact only if lines broke evenly,
    // hence the factor of 1.7.
    screen.list->BorderMax.x = 150;
    screen.Step();
    EXPECT_GT(screen.list->GetItemSpace(0, 0), 1.7f * wide);
}

/// The rows in view: both texts.
std::vector<std::string> RowsOf(const TableList& list) {
    std::vector<std::string> rows;
    for (const auto& [key, row] : list.VisibleItems()) {
        using ControlExtensions::NeedChild;
        rows.push_back(NeedChild<SpriteText>(*row, "LeftPart/Left").Text() + ": " +
                       NeedChild<SpriteText>(*row, "RightPart/Right").Text());
    }
    return rows;
}

TEST(TableList, FollowsTheUnits) {
    Screen<TableList> screen;
    // The table asks for a name by its key with _TAG_NAME at the end. Cutting that off makes
    // SIZE_METRIC_TAG_NAME appear as SIZE_METRIC.
    LaterServices::Current().Localize = [](const std::string& key, const std::string&) {
        return key.substr(0, key.find("_TAG_NAME"));
    };
    screen.list->UpdateTable({"SIZE_METRIC", "SIZE_IMPERIAL", "AGE"}, {"2 km", "1 mile", "5"});
    screen.Step();
    EXPECT_THAT(RowsOf(*screen.list), ElementsAre("SIZE_METRIC: 2 km", "AGE: 5"));
    // Only the flag changes. The table has to notice it in the next frame without another
    // UpdateTable, and AGE, which has no unit in its key, stays in both.
    Kelvara2::States::isImperial = true;
    screen.Step();
    EXPECT_THAT(RowsOf(*screen.list), ElementsAre("SIZE_IMPERIAL: 1 mile", "AGE: 5"));
    // The flag is static and outlives the screen, so later tests would inherit it.
    Kelvara2::States::isImperial = false;
}

TEST(TableList, GivesEachRowTheHeightThatItsTextsNeed) {
    Screen<TableList> screen;
    // Ten equal keys are allowed, as rows are told apart by their index. Only row 1 gets a long
    // value, so row 0 shows that its neighbour's height doesn't spread.
    std::vector<std::string> keys(10, "KEY"), values(10, "1");
    values[1] = Long;
    screen.list->UpdateTable(keys, values);
    screen.Step();
    EXPECT_GT(screen.list->GetItemSpace(0, 1), 3 * screen.list->GetItemSpace(0, 0));
    EXPECT_LT(screen.list->GetItemSpace(0, 0), 48);
    // From ten rows to one: the others must disappear. Localize isn't replaced in this test, and
    // the name shows as the key with its ending.
    screen.list->UpdateTable({"KEY"}, {"2"});
    screen.Step();
    EXPECT_THAT(RowsOf(*screen.list), ElementsAre("KEY_TAG_NAME: 2"));
}

}  // namespace
}  // namespace Corvane::Interface
