/*
 * Steps a runtime by hand and checks two controls built on text: one that scrolls a title too long
 * for its width, and one that draws a line across a price. The scrolling text depends on the
 * clock, so frames have a fixed length and the shift is read after each.
 */
#include "ui/toolkit/drawing/ScrollingText.h"

#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/drawing/CrossedText.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

/// A tenth of a second a frame, a pixel a point.
class ScrollingTextTest : public testing::Test {
protected:
    ScrollingTextTest() : runtime_(FixedTime()) { runtime_.Step(); }

    static Options FixedTime() {
        Options options;
        options.frameTime = 0.1;
        return options;
    }

    template <class T>
    static T* AddText(Node* node) {
        auto* text = node->Add<T>();
        text->forcedScale = 1;
        text->SetFont(Resources::Load<SpriteFontDefinition>("Fonts/Regular"));
        text->SetBaseCharacterSize(20);
        return text;
    }

    Runtime runtime_;
};

TEST_F(ScrollingTextTest, RunsRoundWithARestBetween) {
    Node* node = Node::Create("Title");
    // The node sleeps while its control is set up, so the control first wakes up with its final
    // settings.
    node->SetActive(false);
    auto* text = AddText<ScrollingText>(node);
    text->SetHorizontalAlignment(HorizontalAlignment::Center);
    text->DesignSize = {50, 30};
    text->spaces = 3;
    text->scrollSpeed = 300;
    text->waitTime = 0.25f;
    const auto frame = [&] {
        runtime_.Step();
        text->Layout(nullptr);
    };
    node->SetActive(true);
    frame();
    text->SetText("Saturn");
    EXPECT_EQ(text->Text(), "Saturn   Saturn");
    // A round is the text and its blanks. After that distance the second copy stands where the
    // first began, so jumping back to 0 can't be seen.
    const float round = text->GetTextSizeSimple("Saturn   ", 0).x;
    EXPECT_NEAR(text->MaxShift(), round, 1);  // Some 90 pixels

    std::vector<float> shifts;
    // A frame moves 300 × 0.1 = 30 pixels. The rest of 0.25 s covers two frames and ends in the
    // third. The step after 60 completes the round of about 90, which sets the shift to 0 and
    // starts a new rest.
    for (int i = 0; i < 8; ++i) {
        frame();
        shifts.push_back(text->Shift());
    }
    // The frame in which the rest ends moves by a whole step.
    EXPECT_THAT(shifts, testing::Pointwise(testing::FloatEq(),
                                           std::vector<float>{0, 0, 30, 60, 0, 0, 0, 30}));

    // Now the title fits, so the second copy goes, the shift returns to 0 and the text is centred
    // as it was set.
    text->DesignSize.x = 500;
    frame();
    frame();
    EXPECT_EQ(text->Text(), "Saturn");
    EXPECT_EQ(text->HorizontalAlignment(), HorizontalAlignment::Center);
    EXPECT_EQ(text->Shift(), 0);
}

TEST_F(ScrollingTextTest, CrossingLineGoesFromCornerToCorner) {
    Node* node = Node::Create("Price");
    auto* text = AddText<SpriteText>(Node::Create("Text", node));
    auto* line = Node::Create("Line", node)->Add<Sprite>();
    // Added last, when the text and the line it works with are already children of the node.
    auto* crossed = node->Add<CrossedText>();
    crossed->SetText("9.99");
    const float width = crossed->DesignSize.x;
    EXPECT_EQ(width, text->RealTextWidth());
    // The right end of the line, taken through its rotation into world space.
    const Vector3 end = line->GetNode()->TransformPoint({line->DesignSize.x / 2, 0, 0});
    EXPECT_NEAR(end.x, width / 2, 0.01);
    EXPECT_NEAR(end.y, 12, 0.01);  // Half of 1.2 × 20
    // Without text the line has no length, rather than standing upright at the height of a line of
    // text.
    crossed->SetText("");
    EXPECT_EQ(line->DesignSize.x, 0);
}

}  // namespace
}  // namespace Corvane::Interface
