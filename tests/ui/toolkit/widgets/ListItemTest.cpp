/*
 * Checks how a list row shares its width among a main text, a comment and a control on either
 * side, and how ListItemDetails picks the control to show. The row is not handed its texts, so the
 * fixture creates them as children before it adds the row. Results are read from the texts'
 * borders, which are distances from the edges of the row.
 */
#include "ui/toolkit/widgets/ListItem.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/widgets/ListItemDetails.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

/// With the margin 12.
struct Row : ListItem {
    Row() { offset_ = 12; }
};

class ListItemTest : public testing::Test {
protected:
    ListItemTest() {
        Node* node = Node::Create("Row");
        text = Node::Create("Text", node)->Add<SpriteText>();
        comment = Node::Create("Comment", node)->Add<SpriteText>();
        row = node->Add<Row>();
    }

    // The side is inactive before its control is added, when asked so. Its width is all that the
    // tests set.
    static Control* Side(float width, bool active = true) {
        Node* node = Node::Create("Side");
        node->SetActive(active);
        auto* side = node->Add<Control>();
        side->DesignSize.x = width;
        return side;
    }

    Runtime runtime_;
    Ref<SpriteText> text;
    Ref<SpriteText> comment;
    Ref<Row> row;
};

TEST_F(ListItemTest, TextMakesRoomForTheSides) {
    EXPECT_EQ(text->BorderMin.x, 16);
    EXPECT_EQ(text->BorderMax.x, 12);
    row->SetLeft(Side(40));
    // The margin 12, the side's 40 and a gap of 6. Text and comment move together.
    EXPECT_EQ(text->BorderMin.x, 58);
    EXPECT_EQ(comment->BorderMin.x, 58);
    EXPECT_EQ(row->Left()->BorderMin.x, 12);
    // An active side takes 12 more than an inactive one of the same width: 58 against 46, and 24
    // against 12. A wide side keeps room even when inactive, a narrow one leaves just the margin.
    const std::tuple<float, bool, float> cases[] = {
        {44, true, 58}, {44, false, 46}, {4, true, 24}, {4, false, 12}};
    for (const auto& [width, active, border] : cases) {
        row->SetRight(Side(width, active));
        EXPECT_EQ(text->BorderMax.x, border) << width << active;
    }
    row->SetLeft(nullptr);
    EXPECT_EQ(text->BorderMin.x, 16);
}

TEST_F(ListItemTest, TextMovesUpForAComment) {
    comment->SetBaseCharacterSize(13);
    row->SetComment("<color=#ff0000>Gas</color> giant");
    EXPECT_EQ(text->BorderMin.y, 15);
    EXPECT_TRUE(comment->RichText());
    // An empty comment is switched off as a whole, and the text gets its full height back.
    row->SetComment("");
    EXPECT_EQ(text->BorderMin.y, 0);
    EXPECT_FALSE(comment->GetNode()->ActiveSelf());
}

TEST_F(ListItemTest, DetailsShowOneControlByType) {
    auto* details = Node::Create("Details")->Add<ListItemDetails>();
    Control* group = Side(44);
    auto* button = group->GetNode()->Add<Button>();
    // The entry in the middle belongs to Group. SelectableGroup meets an empty one further down,
    // which has to be allowed.
    details->detailsControls = {nullptr, group, nullptr};
    int clicks = 0;
    details->SetCurrentType(ItemDetailsType::Group);
    details->SetOnDetailClick([&](Button&) { clicks += 100; });
    details->SetOnDetailClick([&](Button&) { ++clicks; });
    button->OnClick({});
    // The second handler replaces the first; with both in place the sum would be 101.
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(details->DesignSize.x, 44);

    details->SetCurrentType(ItemDetailsType::SelectableGroup);
    // A type without a control takes no width but leaves the details node active. None switches
    // off the node itself.
    EXPECT_EQ(details->DesignSize.x, 0);
    EXPECT_FALSE(group->GetNode()->ActiveSelf());
    EXPECT_TRUE(details->GetNode()->ActiveSelf());
    details->SetCurrentType(ItemDetailsType::None);
    EXPECT_FALSE(details->GetNode()->ActiveSelf());
}

}  // namespace
}  // namespace Corvane::Interface
