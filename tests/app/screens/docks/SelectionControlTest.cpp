/*
 * Tests a control made of two docks: a horizontal one that selects a section and a vertical one
 * that shows the items of that section. The fixture fills in both docks and the callbacks before
 * Init, then runs frames until the first strip is open. When the section changes, the old items
 * fold, are destroyed and reported closed before the new ones are made and unfold. Tests therefore
 * check in the middle of a fold as well as after it, and compare the order of the reports.
 */
#include "app/screens/docks/SelectionControl.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/screens/docks/PrimitiveItem.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace Corvane::Kelvara2 {
namespace {

/// Four sections with 3, 0, 2 and 5 items.
class SelectionControlTest : public testing::Test {
protected:
    SelectionControlTest() {
        control_->DesignSize = {800, 600};
        control_->forcedScale = 1;
        control_->horizontal = Strip("Horizontal", {0, 100}, 0);
        control_->vertical = Strip("Vertical", {100, 0}, 1);
        // An item index of -1 means that no item is selected, only the section. Without this
        // minimum the vertical dock would stop at item 0.
        control_->vertical->minSelection = control_->vertical->selection = -1;
        control_->SectionCount = [] { return 4; };
        // The array isn't checked for its bounds, so the control must bring a section into 0 to 3
        // before it asks for the count.
        control_->ItemCount = [](int section) { return std::array{3, 0, 2, 5}[section]; };
        control_->CreateSection = [](int) { return PrimitiveItem::CreateSphere("Section", {}); };
        control_->CreateItem = [](int section, int item) {
            return PrimitiveItem::CreateSphere(fmt::format("{}/{}", section, item), {});
        };
        control_->VerticalWillOpen = [this](int section) { Tell("open {}", section); };
        control_->VerticalDidClose = [this](int section) { Tell("closed {}", section); };
        // Comes after the docks and callbacks are set, as it works with them. The strip opened
        // here isn't reported: tests find told_ empty afterwards.
        control_->Init();
        Frames(100);
    }

    static Options FrameTime() {
        Options options;
        options.frameTime = 0.02;
        return options;
    }
    Dock* Strip(const char* name, Vector2 size, int direction) {
        Dock* dock = Node::Create(name, control_->GetNode())->Add<Dock>();
        dock->DesignSize = size;
        dock->direction = direction;
        return dock;
    }
    void Tell(const char* event, int section) {
        told_.push_back(fmt::format(fmt::runtime(event), section));
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            runtime_.Step();
            control_->Layout(nullptr);
        }
    }
    /// The section and the item that are selected.
    std::pair<int, int> Selected() const {
        return {control_->ShownIndex(), control_->vertical->SelectedIndex()};
    }

    Runtime runtime_{FrameTime()};
    Ref<SelectionControl> control_ = Node::Create("Control")->Add<SelectionControl>();
    std::vector<std::string> told_;
};

TEST_F(SelectionControlTest, StaysWithinWhatThereIs) {
    using Interface::DPad;
    // Sections are limited to 0 to 3 and items to -1 up to the last of the section. For {-3, 7}
    // that is section 0, whose three items end at index 2.
    const std::tuple<int, int, std::pair<int, int>> cases[] = {
        {2, 1, {2, 1}}, {9, 2, {3, 2}}, {-3, 7, {0, 2}}, {0, -5, {0, -1}}};
    for (const auto& [section, item, expected] : cases) {
        control_->SetSelection(section, item);
        Frames(100);
        EXPECT_EQ(Selected(), expected) << section << ", " << item;
        EXPECT_EQ(control_->horizontal->SelectedIndex(), expected.first);
    }
    // The presses build on one another, starting at section 0 without an item. Left can't go below
    // section 0 but still drops the item, and Right reaches section 1, which has no items at all.
    const std::pair<DPad, std::pair<int, int>> presses[] = {{DPad::Up, {0, 0}},
                                                            {DPad::Up, {0, 1}},
                                                            {DPad::Down, {0, 0}},
                                                            {DPad::Left, {0, -1}},
                                                            {DPad::Right, {1, -1}}};
    for (const auto& [direction, expected] : presses) {
        control_->OnDPadPressed(direction);
        Frames(100);
        EXPECT_EQ(Selected(), expected) << int(direction);
    }
}

TEST_F(SelectionControlTest, FoldsTheItemsBeforeOthersUnfold) {
    // This reference shows when the old strip is really destroyed, as it becomes empty then.
    const Ref<DockItem> old = control_->vertical->GetItem(0);
    control_->SetSelection(0, 2);
    Frames(100);
    EXPECT_THAT(told_, IsEmpty()) << "the same strip stays";

    control_->SetSelection(2, 0);
    // A tenth of a second: the fold has begun, but the old items are still needed for it and
    // nothing may be reported yet.
    Frames(5);
    EXPECT_LT(control_->vertical->appearance, 1);
    EXPECT_TRUE(old);
    EXPECT_THAT(told_, IsEmpty());
    Frames(100);
    EXPECT_FALSE(old);
    EXPECT_EQ(control_->vertical->GetItem(0)->GetNode()->Name(), "2/0");
    EXPECT_THAT(told_, ElementsAre("closed 0", "open 2"));
    // Section 1 has no items, so the old strip is closed and no opening is told.
    control_->SetSelection(1, -1);
    Frames(100);
    EXPECT_THAT(told_, ElementsAre("closed 0", "open 2", "closed 2")) << "one without items";
}

TEST_F(SelectionControlTest, AnInterruptedFoldDoesFirstWhatWasToFollowIt) {
    bool closed = false;
    control_->CloseVertical([&] { closed = true; });
    Frames(3);
    EXPECT_FALSE(closed);
    // Opening during the fold runs the waiting callback at once, within this call. If it were
    // dropped, work that depends on the strip having closed would not be done.
    control_->OpenVertical();
    EXPECT_TRUE(closed);
    Frames(100);
    EXPECT_EQ(control_->vertical->appearance, 1);
    EXPECT_TRUE(control_->vertical->GetItem(2));
    // Without a callback and without a later opening the fold runs to its end, and the items are
    // cleared.
    control_->CloseVertical();
    Frames(100);
    EXPECT_FALSE(control_->vertical->GetItem(0)) << "nobody makes them again";
}

TEST_F(SelectionControlTest, TheItemsFollowADraggedSection) {
    control_->horizontal->OnSlide({}, {100, 0}, 0.5f);
    // Three seconds, enough for the glide of the sections and then for the old items to fold and
    // the new ones to open.
    Frames(150);
    EXPECT_EQ(control_->ShownIndex(), control_->horizontal->SelectedIndex());
    // Without this check the test would also pass if the drag had moved nothing and both indices
    // were still 0.
    EXPECT_GT(control_->ShownIndex(), 0);
}

}  // namespace
}  // namespace Corvane::Kelvara2
