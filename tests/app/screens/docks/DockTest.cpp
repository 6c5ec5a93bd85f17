/*
 * Drives a strip of items frame by frame with a fixed frame time and checks its layout, fading,
 * gliding and the life of its items. The fixture creates the dock on a node, gives it five plain
 * spheres and records the index passed on whenever the selection is about to change. Tests set the
 * dock's fields or send it slides and wheel turns, then run frames, because sizes, places and
 * items are only brought up to date by Layout.
 */
#include "app/screens/docks/Dock.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/screens/docks/PrimitiveItem.h"
#include "engine/render/MeshRenderer.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

using namespace Engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace Corvane::Kelvara2 {
namespace {

// Pointwise also compares the lengths, so a missing or surplus item fails as well as a wrong
// value.
testing::Matcher<std::vector<float>> Near(std::initializer_list<float> values) {
    return Pointwise(FloatNear(1e-3f), std::vector<float>(values));
}

/// Five items of 50 on a strip of 500 points, one of which is a pixel.
class DockTest : public testing::Test {
protected:
    DockTest() {
        runtime_.Step();
        dock_->itemCount = 5;
        dock_->DesignSize = {500, 50};
        dock_->forcedScale = 1;
        dock_->CreateItem = [](int) { return PrimitiveItem::CreateSphere("Sphere", {}); };
        dock_->SelectionWillChange = [this](int index) { told_.push_back(index); };
    }

    // Static, because it is called to initialise runtime_ before the fixture is complete. With
    // 0.02 seconds a frame, 100 frames are two seconds of gliding.
    static Options FrameTime() {
        Options options;
        options.frameTime = 0.02;
        return options;
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            runtime_.Step();
            dock_->Layout(nullptr);
        }
    }
    std::vector<float> All(const std::function<float(const DockItem&)>& property) const {
        std::vector<float> values;
        for (int i = 0; i < dock_->itemCount; ++i)
            values.push_back(property(*dock_->GetItem(i)));
        return values;
    }
    std::vector<float> Sizes() const {
        return All([](const DockItem& item) { return item.DesignSize.x; });
    }
    std::vector<float> Places() const {
        return All([](const DockItem& item) { return item.BorderMin.x; });
    }

    // Declared before the dock, so that the runtime exists when the node is created and is still
    // there when the reference to the dock goes.
    Runtime runtime_{FrameTime()};
    Ref<Dock> dock_ = Node::Create("Dock")->Add<Dock>();
    std::vector<int> told_;
};

TEST_F(DockTest, MagnifiesAndLightsTheSelection) {
    // Halfway between items 1 and 2, so both get half of the effect: 75 points wide, and lit by
    // 0.65, halfway from 0.3 to 1.
    dock_->selection = 1.5f;
    Frames(1);
    EXPECT_THAT(Sizes(), Near({50, 75, 75, 50, 50}));
    // Items touch each other: 100 + 75 = 175, and 175 + 75 = 250.
    EXPECT_THAT(Places(), Near({50, 100, 175, 250, 300}));
    EXPECT_THAT(All([](const DockItem& item) { return item.lightColorComponent; }),
                Near({0.3f, 0.65f, 0.65f, 0.3f, 0.3f}));
    EXPECT_THAT(All([](const DockItem& item) { return item.selected; }),
                Near({0.0f, 0.5f, 0.5f, 0.0f, 0.0f}));
    // Now the row as it stands is centred: it is 50 + 75 + 75 + 50 + 50 = 300 wide, which leaves
    // 100 on either side of it in 500.
    dock_->centering = true;
    Frames(1);
    EXPECT_FLOAT_EQ(Places()[0], 100);
}

TEST_F(DockTest, FoldsIntoAStackThatRecedes) {
    dock_->increase = 1;
    dock_->appearance = 0;
    dock_->minInset = 100;
    dock_->zStep = 10;
    Frames(1);
    // The sizes are 50 divided by 1.3, 1.6, 1.9, 2.2 and 2.5, as in perspective, and the depth
    // grows by zStep: 4 * 10 = 40 for the last item.
    EXPECT_THAT(Sizes(), Near({38.462f, 31.25f, 26.316f, 22.727f, 20}));
    EXPECT_THAT(Places(), Near({50, 50, 50, 50, 50}));
    EXPECT_FLOAT_EQ(dock_->GetItem(4)->GetNode()->LocalPosition().z, 40);
}

TEST_F(DockTest, KeepsTheSelectionInSightAndFadesWhatLiesBeyondTheEnds) {
    dock_->DesignSize.x = 250;
    dock_->increase = 1;
    // A fade of 0 is the edge case: alpha then has to jump from 1 to 0 at the border, with the
    // same result as a fade one item wide.
    for (const float fade : {50.0f, 0.0f}) {
        dock_->minFade = dock_->maxFade = fade;
        // Room for three: the selected one is the last of them.
        dock_->selection = 3;
        Frames(1);
        EXPECT_THAT(Places(), Near({0, 50, 100, 150, 200}));
        EXPECT_THAT(All([](const DockItem& item) { return item.alpha; }), Near({0, 1, 1, 1, 0}))
            << "fades over " << fade;
        // An item with an alpha of 0 is also switched off, not merely drawn invisibly.
        EXPECT_FALSE(dock_->GetItem(0)->GetNode()->ActiveSelf());
    }
    dock_->minFade = 100;
    Frames(1);
    // The item is 50 into a fade of 100, yet its alpha is a third and not a half: the fade isn't
    // linear.
    EXPECT_NEAR(dock_->GetItem(0)->alpha, 1.0 / 3, 1e-3) << "half of the way";
}

TEST_F(DockTest, ComesToRestOnWholeItems) {
    Frames(1);
    struct Case {
        float from, way, speed;  // items, items a second
        int end;
    };
    const Case cases[] = {{2.047f, 0.003f, 0.3f, 2},
                          {2.18f, 0.12f, 12, 4},
                          {1.9f, -0.1f, -1, 1},
                          {0.5f, -0.4f, -30, 0},
                          {3.5f, 0.4f, 30, 4}};
    for (const Case& c : cases) {
        dock_->selection = c.from;
        told_.clear();
        // The time is the way divided by the speed, so the last slide has exactly the speed of the
        // case: 0.12 items at 12 a second take 0.01 seconds. A quick one runs on over several
        // items but stops at the first or the last.
        dock_->OnSlide({}, {c.way * dock_->itemSize, 0}, c.way / c.speed);
        // The end is known and told once as the finger lifts, before any frame has run.
        EXPECT_THAT(told_, ElementsAre(c.end));
        Frames(5);
        EXPECT_NE(dock_->selection, static_cast<float>(c.end)) << "it glides";
        Frames(100);
        // Compared exactly, since the glide has to land on the whole number and not just near it.
        EXPECT_EQ(dock_->selection, static_cast<float>(c.end)) << "from " << c.from;
    }
    for (const float notches : {1.0f, 0.5f, 0.5f})  // The last two by a touchpad
        dock_->OnWheel(notches);
    Frames(100);
    // The last case ended at 4, and the notches add up to 2, so each whole one goes back by an
    // item and the halves aren't lost.
    EXPECT_EQ(dock_->selection, 2);
    // An index below the range ends at the first item.
    dock_->ScrollToIndex(-1);
    Frames(100);
    EXPECT_EQ(dock_->SelectedIndex(), 0);
    EXPECT_EQ(dock_->SelectedItem(), dock_->GetItem(0));
}

TEST_F(DockTest, ATapBeforeAnyDragChangesNothing) {
    dock_->selection = 2;
    Frames(1);
    // A slide without any way, on a dock that has seen no drag before, must not bring in a speed
    // or move the selection.
    dock_->OnSlide({}, {}, 0.1f);
    Frames(100);
    EXPECT_EQ(dock_->selection, 2);
}

TEST_F(DockTest, ForgetsItsItems) {
    Frames(1);
    const Ref<DockItem> first = dock_->GetItem(0);
    dock_->ClearItems(true);
    EXPECT_EQ(dock_->GetItem(0), nullptr);
    // GetItem forgets the item at once, but the object itself is only required to be gone after
    // the next step.
    runtime_.Step();
    EXPECT_FALSE(first);
    dock_->itemCount = 2;
    Frames(1);
    EXPECT_NE(dock_->GetItem(1), nullptr);
    EXPECT_EQ(dock_->GetItem(2), nullptr);
}

TEST_F(DockTest, SpheresHaveColoursOfTheirOwn) {
    const auto material = Make<Material>(Shader::Find("Engine/Lit"));
    dock_->CreateItem = [&](int) { return PrimitiveItem::CreateSphere("Sphere", material); };
    Frames(1);
    const auto colorOf = [&](int index) {
        return dock_->GetItem(index)->GetNode()->Get<MeshRenderer>()->SharedMaterial()->MainColor();
    };
    const auto& second = dynamic_cast<const PrimitiveItem&>(*dock_->GetItem(1));
    EXPECT_NE(colorOf(0), colorOf(1));
    // The colour shown is the item's own, dimmed by its light, with the alpha kept at 1. Both
    // spheres were given the same material, so each must not paint over the other's colour.
    EXPECT_EQ(colorOf(1), (second.ownColor * second.lightColorComponent).WithAlpha(1));
    // Half of the item's 50 points.
    EXPECT_EQ(second.GetNode()->LocalScale().x, 25);
}

}  // namespace
}  // namespace Corvane::Kelvara2
