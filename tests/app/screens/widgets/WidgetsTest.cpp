/*
 * Puts single widgets under a root control and steps a runtime with a fixed frame time, so that
 * sizes, places and animations come out as exact numbers. Layout happens in the root's frame
 * handler: a control that was just added or changed has its new geometry after the next step. The
 * tests call the widgets' input methods directly and let frames run until an animation is half
 * done or over. Animated values are compared at both moments.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/screens/widgets/AnimatedCheckBox.h"
#include "app/screens/widgets/DynamicButton.h"
#include "app/screens/widgets/PageIndicator.h"
#include "app/screens/widgets/PanelMenuFade.h"
#include "app/screens/widgets/ScrollView.h"
#include "app/screens/widgets/SlideView.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {
namespace {

using Engine::Node;
using Engine::Vector2;
using testing::ElementsAre;

// Starts a layout of the whole tree in each frame, with no parent above it.
class Root : public Control {
public:
    void OnFrame() override { Layout(nullptr); }
};

/// One pixel a point, 50 frames a second.
class WidgetsTest : public testing::Test {
protected:
    // The runtime has to exist before the first node, which the order of the members ensures. The
    // root is stretched to both sides, so it takes its size from the screen.
    WidgetsTest() : runtime_(FixedTime("desktop")) {
        root_ = Node::Create("Root")->Add<Root>();
        root_->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    }

    // At 50 frames a second, 40 frames are 0.8 seconds. Zero or a negative count runs nothing.
    void Run(int frames) {
        while (frames-- > 0)
            runtime_.Step();
    }

    // Without a parent, the control hangs under the root. The size given is the design size; the
    // laid out size follows with the next frame.
    template <class T>
    T* Add(const std::string& name, Vector2 size, Control* parent = nullptr) {
        T* control = Node::Create(name, (parent ? parent : root_)->GetNode())->Add<T>();
        control->DesignSize = size;
        return control;
    }

    Engine::Runtime runtime_;
    Root* root_;
};

// One item serves for three slides. It is made on the first update, and the list of indices tells
// how often the view asked for new content.
class ThreeSlides : public SlideView {
public:
    int ItemCount() override { return 3; }
    void UpdateItem(int index) override {
        if (!item) {
            item = Node::Create("Item")->Add<Control>();
            item->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        }
        shown.push_back(index);
    }
    // The sign is turned, so content moved to the right has a negative position.
    float Position() const { return -item->BorderMin.x; }

    std::vector<int> shown;
};

TEST_F(WidgetsTest, SlidesFollowTheFingerAndSnap) {
    auto* slides = Add<ThreeSlides>("Slides", {200, 100});
    Run(1);
    // The way is the distance moved, the fling what is reported as movement at the moment of
    // letting go. The 0.02 seconds are one frame.
    const auto drag = [&](float way, float fling) {
        slides->OnMove({}, {way, 0});
        slides->OnSlide({}, {fling, 0}, 0.02f);
        slides->OnEnd();
    };
    slides->OnMove({}, {30, 0});  // Beyond the first one it gets harder.
    slides->OnMove({}, {30, 0});
    Run(1);
    // The finger went 60 pixels, the slide 45. Letting go brings it back to 0, since there is
    // nothing before the first slide.
    EXPECT_EQ(slides->Position(), -45);
    slides->OnEnd();
    Run(40);
    EXPECT_EQ(slides->Position(), 0);

    // The slide is 200 wide, so the limit is 100: 90 pixels spring back, 110 turn to the next
    // slide.
    drag(-90, 0);  // Less than half
    Run(40);
    EXPECT_EQ(slides->CurrentSlide(), 0);
    drag(-110, 0);
    Run(40);
    EXPECT_EQ(slides->CurrentSlide(), 1);
    drag(-10, -1);  // A flick is enough.
    Run(40);
    drag(-200, -1);  // There is none behind the last one.
    Run(40);
    EXPECT_EQ(slides->CurrentSlide(), 2);
    drag(10, 1);
    Run(40);
    // Slides that sprang back asked for no new content, nor did the long drag on the last one. The
    // position is 0 on any slide at rest, because the one item is moved back to the middle with
    // its new content.
    EXPECT_THAT(slides->shown, ElementsAre(0, 1, 2, 1));
    EXPECT_EQ(slides->Position(), 0);
}

TEST_F(WidgetsTest, PageDotsStandAroundTheMiddle) {
    auto* dots = Add<PageIndicator>("Dots", {100, 10});
    dots->space = 10;
    dots->SetPageCount(5);
    dots->SetCurPage(2);
    Run(1);
    std::vector<std::pair<float, std::string>> places;
    // The order of the children needn't be the order on the screen, so the dots are sorted by
    // place before they are compared.
    for (int i = 0; i < dots->GetNode()->ChildCount(); ++i) {
        const Node* dot = dots->GetNode()->Child(i);
        places.emplace_back(dot->Position().x, dot->Name());
    }
    std::sort(places.begin(), places.end());
    ASSERT_EQ(places.size(), 5u);
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(places[i].first, 10 * i - 20);
    EXPECT_EQ(places[2].second, "PageDotActive(Clone)");
    // The dots are replaced at once, without a frame in between, and even though page 2 was
    // current.
    dots->SetPageCount(1);
    EXPECT_EQ(dots->GetNode()->ChildCount(), 1);
}

TEST_F(WidgetsTest, CheckBoxWipesItsNewFaceInFromTheLeft) {
    Node* node = Node::Create("Box", root_->GetNode());
    // The node stays inactive until both faces hang under it, so the check box starts up with its
    // faces in place.
    node->SetActive(false);
    auto* box = node->Add<AnimatedCheckBox>();
    box->DesignSize = {40, 20};
    Sprite* faces[] = {Node::Create("off", node)->Add<Sprite>(),
                       Node::Create("on", node)->Add<Sprite>()};
    for (Sprite* face : faces) {
        face->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        face->uv_width = 24;
    }
    node->SetActive(true);
    box->SetOn(true, true);
    // The progress is set by hand and laid out without a step of the runtime, which would move the
    // animation on.
    box->SetProgress(0.25f);
    root_->Layout(nullptr);
    const Sprite& off = *faces[0];
    const Sprite& on = *faces[1];
    // A quarter of 40 is 10. The new face starts at the left edge, -20, so its middle is at -15,
    // and it shows a quarter of its 24 texture units, 6. The old face keeps the other 30 and
    // starts at unit 6, so neither picture is squeezed.
    EXPECT_EQ(on.size.x, 10);
    EXPECT_EQ(on.position.x, -15);
    EXPECT_EQ(on.uv_width, 6);
    EXPECT_EQ(off.size.x, 30);
    EXPECT_EQ(off.uv_left, 6);
    Run(20);
    EXPECT_EQ(on.size.x, 40);
    EXPECT_EQ(off.size.x, 0);
}

TEST_F(WidgetsTest, ScrollViewTellsOfHiddenContentAndArrowsLeadThere) {
    auto* view = Add<ScrollView>("View", {100, 100});
    auto* clipping = Add<FadeClippingPanel>("ClippingPanel", {}, view);
    clipping->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    view->clippingPanel = clipping;
    auto* fade = view->GetNode()->Add<PanelMenuFade>();
    fade->clippingPanel = clipping;
    fade->scrollView = view;
    fade->btnTop = Add<Button>("Up", {10, 10});
    fade->btnBottom = Add<Button>("Down", {10, 10});
    // Content of 90 fits into a view of 100: there is nothing to scroll to, hence neither arrow
    // nor fade.
    view->SetContentSize(90);
    Run(10);
    EXPECT_FALSE(fade->btnBottom->GetNode()->ActiveSelf());
    EXPECT_EQ(clipping->bottomFade, 0);

    view->SetContentSize(300);
    // Goes back to the start of the content, where just the lower end is hidden.
    view->ResetContent();
    Run(10);
    EXPECT_EQ(view->Displacement(), 0);
    EXPECT_EQ(clipping->bottomFade, 50);
    EXPECT_EQ(clipping->topFade, 0);
    fade->btnBottom->OnClick({});
    Run(300);
    // The content moves up, so the displacement is negative. Its end is reached at 100 - 300 =
    // -200.
    EXPECT_NEAR(view->Displacement(), -200, 1);
    EXPECT_TRUE(fade->btnTop->GetNode()->ActiveSelf());
    EXPECT_FALSE(fade->btnBottom->GetNode()->ActiveSelf());
}

TEST_F(WidgetsTest, ButtonSwapsItsCaption) {
    auto* button = Utils::CreateComponent<DynamicButton>("Templates/Interface/DynamicButton");
    ASSERT_NE(button, nullptr);
    button->GetNode()->SetParent(root_->GetNode(), false);
    UIUtils::ApplyStyles(button->GetNode());
    button->interfaceAnimationSpeed = 10;
    button->SetWidthLimit(300);
    // While the button can't be seen, a new caption and its width apply without animation.
    button->alpha = 0;
    button->SetCaptionText("Mars");
    Run(1);
    const float narrow = button->DesignSize.x;  // At once: nobody saw it.
    EXPECT_GT(narrow, 0);
    button->SetAlpha(1, true);
    Run(20);
    EXPECT_EQ(button->Caption->Text(), "Mars");
    EXPECT_EQ(button->Caption->alpha, 1);

    button->SetCaptionText("The moons of Jupiter");
    // A visible button changes in steps: the old text fades, the width grows, then the new text
    // appears. After 2 frames nothing but the fade has begun, after 17 the width is on its way,
    // after 117 it is finished.
    Run(2);
    EXPECT_EQ(button->Caption->Text(), "Mars");  // It fades first.
    EXPECT_EQ(button->DesignSize.x, narrow);
    Run(15);
    EXPECT_GT(button->DesignSize.x, narrow);
    Run(100);
    EXPECT_EQ(button->Caption->Text(), "The moons of Jupiter");
    EXPECT_EQ(button->Caption->alpha, 1);
    EXPECT_GT(button->DesignSize.x, 2 * narrow);
}

}  // namespace
}  // namespace Corvane::Interface
