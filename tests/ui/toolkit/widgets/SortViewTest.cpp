/*
 * Checks a bar of segments of which at most one is on. Apply takes the captions and the index of
 * the chosen one, makes segments from three templates or takes up those it has, and divides the
 * width of the bar among them. A click on a segment switches the others off and tells
 * OnItemSelected its index. Layout then brings all captions to one character size.
 */
#include "ui/toolkit/widgets/SortView.h"

#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/runtime/Runtime.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

// Builds a segment outside the scene, for the bar to copy. The caption may shrink from 16 down to
// 6 points, and its scale is fixed at 1, so that sizes don't depend on the screen.
Ref<Template> SegmentTemplate(const char* name) {
    Node* node = Node::CreateDetached(name);
    auto* button = node->Add<CheckBox>();
    button->Anchor = {anchor::MIN_SIDE, anchor::CENTER};
    button->forcedScale = 1;
    auto* caption = Node::Create("Text", node)->Add<SpriteText>();
    caption->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    caption->forcedScale = 1;
    caption->SetFont(Resources::Load<SpriteFontDefinition>("Fonts/Regular"));
    caption->SetBaseCharacterSize(16);
    caption->SetMinCharacterSize(6);
    return Make<Template>(node, std::unordered_set<const Node*>());
}

class SortViewTest : public testing::Test {
protected:
    SortViewTest() {
        view = Node::Create("Bar")->Add<SortView>();
        view->forcedScale = 1;
        view->DesignSize = {300, 30};
        view->sortButtonLeftTemplate = SegmentTemplate("Left");
        view->sortButtonCenterTemplate = SegmentTemplate("Centre");
        view->sortButtonRightTemplate = SegmentTemplate("Right");
    }

    // Asked anew after each Apply, because the number of segments in view changes with it.
    std::vector<CheckBox*> Shown() { return view->GetNode()->GetAllInChildren<CheckBox>(false); }

    Runtime runtime_;
    Ref<SortView> view;
};

TEST_F(SortViewTest, SegmentsShareTheBar) {
    view->Apply({"A", "B", "C"}, 1);
    const std::pair<const char*, float> expected[] = {
        {"Left(Clone)", 0}, {"Centre(Clone)", 100}, {"Right(Clone)", 200}};
    // Stops the test here when the count is wrong, before the loop reads past the end of the
    // vector.
    ASSERT_EQ(Shown().size(), 3);
    for (size_t i = 0; i < 3; ++i) {
        EXPECT_EQ(Shown()[i]->Name(), expected[i].first);
        EXPECT_EQ(Shown()[i]->BorderMin.x, expected[i].second);
        EXPECT_EQ(Shown()[i]->DesignSize.x, 100);
        EXPECT_EQ(Shown()[i]->GetOn(), i == 1);
    }
    // Two segments share 300 points, so the second starts at 150. The index -1 chooses none.
    view->Apply({"D", "E"}, -1);
    ASSERT_EQ(Shown().size(), 2);
    EXPECT_EQ(Shown()[1]->Name(), "Centre(Clone)");  // Used again with its look
    EXPECT_EQ(Shown()[1]->BorderMin.x, 150);
    EXPECT_FALSE(Shown()[0]->GetOn() || Shown()[1]->GetOn());
}

TEST_F(SortViewTest, AClickChoosesOne) {
    view->Apply({"A", "B", "C"}, 0);
    std::vector<int> chosen;
    const Subscription choice = view->OnItemSelected.Add([&](int i) { chosen.push_back(i); });
    // The second click on 2 meets a segment that is already on. It has to stay on, where a lone
    // check box might switch off, and the choice is reported once more.
    for (const int i : {2, 2, 1}) {
        Shown()[i]->OnClick({});
        for (int other = 0; other < 3; ++other)
            EXPECT_EQ(Shown()[other]->GetOn(), other == i);
    }
    EXPECT_EQ(chosen, (std::vector{2, 2, 1}));
}

TEST_F(SortViewTest, CaptionsHaveTheSizeOfTheSmallest) {
    // The sizes are read after two layouts; nothing is asked of the state after the first alone.
    const auto sizesOf = [&](const std::vector<std::string>& captions) {
        view->Apply(captions, 0);
        view->Layout(nullptr);
        view->Layout(nullptr);
        std::vector<float> sizes;
        for (const SpriteText* text : view->GetNode()->GetAllInChildren<SpriteText>(false))
            sizes.push_back(text->RealCharacterSize());
        return sizes;
    };
    const std::vector<float> sizes = sizesOf({"A", "Distance from the Sun", "C"});
    ASSERT_EQ(sizes.size(), 3);
    EXPECT_LT(sizes[1], 16);
    // Each segment has 100 points, too few for the long caption at size 16. It shrinks, and the
    // two short ones have to follow it.
    EXPECT_EQ(sizes, std::vector(3, sizes[1]));
    // The segments are used again, so this also shows that the smaller size doesn't stick to them.
    EXPECT_EQ(sizesOf({"A", "B", "C"}), std::vector(3, 16.0f));
}

}  // namespace
}  // namespace Corvane::Interface
