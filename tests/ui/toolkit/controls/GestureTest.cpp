/*
 * Feeds fingers, mouse, wheel and stick into a runtime frame by frame and checks which controls
 * are told what, and in which order. Play queues the events of a frame and steps the runtime; Root
 * then lays out the tree and runs MouseManager, and the Recorders write each call they get into
 * one shared trace. Positions are pixels from the lower left corner of the screen. The expected
 * lists are complete, so a call too many fails a test just as a missing one does.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fmt/format.h>

#include "engine/input/InputState.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/BridgeControl.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Interface {
namespace {

using Engine::Node;
using Engine::Vector2;
using namespace Engine::InputEvents;
using testing::ElementsAre;

// Shared by all recorders, so that the order between controls shows, and kept outside them, so
// that it outlives a control destroyed in its own click.
std::vector<std::string> trace;

/// Writes down what it is told, with its name.
class Recorder : public Control {
public:
    // Answers for the queries overridden below. All are off by default, and a test switches on
    // what it needs.
    bool scrollable = false;
    bool vertical = false;
    bool horizontal = false;
    bool priority = false;
    bool wheel = false;
    bool diesWhenClicked = false;

    void OnBegin(Vector2 p) override { Write("begin", p); }
    void OnEnd() override { trace.push_back(GetNode()->Name() + " end"); }
    void OnClick(Vector2 p) override {
        Write("click", p);
        // Comes last, because neither the recorder nor its node may be used after it.
        if (diesWhenClicked)
            Engine::DestroyNow(GetNode());
    }
    void OnMove(Vector2, Vector2 d) override { Write("move", d); }
    void OnMoveRight(Vector2, Vector2 d) override { Write("right", d); }
    void OnMove2(const Fingers&, const Fingers& d) override { Write("move2", d[0], d[1]); }
    void OnSlide(Vector2, Vector2 d, float) override { Write("slide", d); }
    void OnSlide2(const Fingers&, const Fingers& s) override { Write("slide2", s[0], s[1]); }
    void OnLoseFocus() override { trace.push_back(GetNode()->Name() + " unfocus"); }
    void OnWheel(float notches) override { Write("wheel", {0, notches}); }
    bool TakesWheel() const override { return wheel; }
    bool IsScrollable() const override { return scrollable; }
    bool HasVerticalRespond() const override { return vertical; }
    bool HasHorizontalRespond() const override { return horizontal; }
    bool ScrollMousePriority() const override { return priority; }

private:
    void Write(const char* what, Vector2 v) {
        trace.push_back(fmt::format("{} {} {},{}", GetNode()->Name(), what, v.x, v.y));
    }
    void Write(const char* what, Vector2 a, Vector2 b) {
        trace.push_back(
            fmt::format("{} {} {},{} {},{}", GetNode()->Name(), what, a.x, a.y, b.x, b.y));
    }
};

class Root : public Control {
public:
    void OnFrame() override {
        // Layout comes first, so that the hit test sees controls where they are in this frame.
        Layout(nullptr);
        MouseManager::Update();
    }
};

/// A screen of 1280 × 720 at 96 dpi: a point is a pixel, and 19.2 pixels are too far for a click.
class GestureTest : public testing::Test {
protected:
    GestureTest() : runtime_(FixedTime("desktop")) {
        // The trace is global and would still hold the calls of the test before.
        trace.clear();
        root_ = Node::Create("Root")->Add<Root>();
        root_->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    }

    /// Its lower left corner is (x, y) away from that of the parent.
    template <class T = Recorder>
    T* Add(const std::string& name, Control* parent, float x, float y, float width, float height) {
        Node* node = Node::Create(name, parent->GetNode());
        T* control = node->Add<T>();
        control->Anchor = {anchor::MIN_SIDE, anchor::MIN_SIDE};
        control->BorderMin = {x, y};
        control->DesignSize = {width, height};
        // Without it the control can't be hit.
        control->SetMouseControl(true);
        return control;
    }

    /// What controls are told while these events come before one frame each, and in two more.
    std::vector<std::string> Play(const std::vector<std::vector<Any>>& frames) {
        // Lays out controls added since the last call, before an event can look for them. What
        // this frame tells them is dropped.
        runtime_.Step();
        trace.clear();
        for (const auto& events : frames) {
            // All events of one frame are queued before the step. An empty list is a frame in
            // which nothing new happens, which matters for fingers and sticks that are still held.
            for (const Any& event : events)
                Engine::InputState::Current().Add(event);
            runtime_.Step();
        }
        // Some calls follow only after the last event, so a gesture gets time to finish.
        runtime_.Step();
        runtime_.Step();
        return trace;
    }

    std::vector<std::string> Tap(float x, float y) {
        // Press and release come in separate frames, so a begin is seen before the click.
        return Play({{FingerPressed{1, {x, y}}}, {FingerReleased{1, {x, y}}}});
    }

    Engine::Runtime runtime_;
    Root* root_;
};

// Ten pixels are within the click limit, so the second gesture still clicks, and at the point of
// the press, 50, not at that of the release, 60. The slide at the end carries the finger's
// movement in the frame of its release, here none.
TEST_F(GestureTest, TapClicksWhereItBeganAndFlingsAndEnds) {
    Add("A", root_, 0, 0, 100, 100);
    EXPECT_THAT(Tap(50, 50), ElementsAre("A begin 50,50", "A click 50,50", "A slide 0,0", "A end"));
    EXPECT_THAT(
        Play({{FingerPressed{1, {50, 50}}},
              {FingerMoved{1, {60, 50}}},
              {FingerReleased{1, {60, 50}}}}),
        ElementsAre("A begin 50,50", "A move 10,0", "A click 50,50", "A slide 0,0", "A end"));
    EXPECT_THAT(Tap(150, 50), ElementsAre());
}

TEST_F(GestureTest, DragFromAButtonGoesOverToTheListBeyondTheClickLimit) {
    Recorder* list = Add("List", root_, 0, 0, 200, 600);
    list->scrollable = list->vertical = true;
    Add("Row", list, 0, 200, 200, 50);
    // The list gets the movement from the first pixel on, while the row keeps the press. At 25
    // pixels, beyond the limit of 19.2, the row ends without a click and the list begins where the
    // finger is by then, at 235. So a list must be ready for moves that come before its begin. The
    // sideways step is dropped, but the gesture goes on.
    EXPECT_THAT(Play({{FingerPressed{1, {50, 210}}},
                      {FingerMoved{1, {50, 225}}},  // 15: the row still has the gesture
                      {FingerMoved{1, {50, 235}}},  // 25
                      {FingerMoved{1, {80, 235}}},  // sideways: nobody's any more
                      {FingerMoved{1, {80, 245}}},
                      {FingerReleased{1, {80, 250}}}}),
                ElementsAre("Row begin 50,210", "List move 0,15", "List move 0,10", "Row end",
                            "List begin 50,235", "Row unfocus", "List move 0,10", "List move 0,5",
                            "List slide 0,5", "List end"));
}

TEST_F(GestureTest, DragsGoToTheResponderOfTheirDirection) {
    Recorder* pages = Add("Pages", root_, 0, 0, 600, 600);
    pages->horizontal = true;
    Recorder* list = Add("List", pages, 0, 0, 600, 600);
    list->vertical = true;
    Add("Row", list, 0, 0, 600, 50);
    // A movement of (40, 10) is mostly horizontal, so it passes the nearer list and goes to the
    // pages. It is beyond the click limit at once, and they take over in the same frame. With (30,
    // 30) neither direction wins: the row gets the move itself, and no click, because it went too
    // far.
    EXPECT_THAT(Play({{FingerPressed{1, {10, 10}}},
                      {FingerMoved{1, {50, 20}}},
                      {FingerReleased{1, {90, 20}}}}),
                ElementsAre("Row begin 10,10", "Pages move 40,10", "Row end", "Pages begin 50,20",
                            "Row unfocus", "Pages move 40,0", "Pages slide 40,0", "Pages end"));
    // Neither more one nor the other: the pressed control's own.
    EXPECT_THAT(Play({{FingerPressed{1, {10, 10}}},
                      {FingerMoved{1, {40, 40}}},
                      {FingerReleased{1, {40, 40}}}}),
                ElementsAre("Row begin 10,10", "Row move 30,30", "Row slide 0,0", "Row end"));
}

TEST_F(GestureTest, ASliderInAListKeepsItsOwnDirection) {
    Recorder* list = Add("List", root_, 0, 0, 600, 600);
    list->vertical = list->scrollable = true;
    Recorder* slider = Add("Slider", list, 0, 0, 600, 50);
    slider->scrollable = slider->horizontal = true;
    // The slider is already the pressed control, so it needs no second begin. The step of (2, 20)
    // is mostly vertical and dropped whole, including its 2 pixels sideways: the slider is told 30
    // + 38 = 68 of 70.
    EXPECT_THAT(Play({{FingerPressed{1, {10, 10}}},
                      {FingerMoved{1, {40, 10}}},
                      {FingerMoved{1, {42, 30}}},  // No finger moves along a ruler.
                      {FingerMoved{1, {80, 30}}},
                      {FingerReleased{1, {80, 30}}}}),
                ElementsAre("Slider begin 10,10", "Slider move 30,0", "Slider move 38,0",
                            "Slider slide 0,0", "Slider end"));
    // A first movement straight up isn't in the slider's direction, so the list takes over
    // although the slider is scrollable too.
    EXPECT_THAT(Play({{FingerPressed{1, {10, 10}}},
                      {FingerMoved{1, {10, 40}}},
                      {FingerReleased{1, {10, 40}}}}),
                ElementsAre("Slider begin 10,10", "List move 0,30", "Slider end",
                            "List begin 10,40", "Slider unfocus", "List slide 0,0", "List end"));
}

TEST_F(GestureTest, AFlickThatNeverMovedFarIsTheLists) {
    Recorder* list = Add("List", root_, 0, 0, 200, 600);
    list->vertical = true;
    Add("Row", list, 0, 200, 200, 50);
    // The 10 pixels come in the frame of the release and stay within the limit, so the row clicks
    // and the list still gets the fling. The list's move and slide come before its begin here, so
    // its handlers can't count on a begin first.
    EXPECT_THAT(
        Play({{FingerPressed{1, {50, 210}}}, {FingerReleased{1, {50, 220}}}}),
        ElementsAre("Row begin 50,210", "List move 0,10", "Row click 50,210", "List slide 0,10",
                    "Row end", "List begin 50,220", "Row unfocus", "List end"));
}

TEST_F(GestureTest, TwoFingersNeitherClickNorFling) {
    Add("A", root_, 0, 0, 500, 500);
    // Two fingers begin at the point between them, (100 + 200) / 2 = 150, and move2 tells the
    // movement of each. Neither a click nor a slide follows.
    EXPECT_THAT(Play({{FingerPressed{1, {100, 100}}, FingerPressed{2, {200, 100}}},
                      {FingerMoved{1, {90, 100}}, FingerMoved{2, {210, 100}}},
                      {FingerReleased{1, {90, 100}}, FingerReleased{2, {210, 100}}}}),
                ElementsAre("A begin 150,100", "A move2 -10,0 10,0", "A end"));
    // One stays: it goes on as a drag, without a new begin and without a click.
    EXPECT_THAT(Play({{FingerPressed{1, {100, 100}}},
                      {FingerPressed{2, {200, 100}}},
                      {FingerReleased{2, {200, 100}}},
                      {FingerMoved{1, {110, 100}}},
                      {FingerMoved{1, {115, 100}}},
                      {FingerReleased{1, {115, 100}}}}),
                ElementsAre("A begin 100,100", "A move 5,0", "A slide 0,0", "A end"));
}

TEST_F(GestureTest, FingersOfSeveralPeopleMoveNothingBySurprise) {
    Add("A", root_, 0, 0, 500, 500);
    // When finger 1 leaves, 2 and 3 are the pair. Only the 1 pixel that 3 moved is told, not the
    // 300 between the places of 1 and 3.
    EXPECT_THAT(Play({{FingerPressed{1, {100, 100}}},
                      {FingerPressed{2, {200, 100}}},
                      {FingerPressed{3, {400, 400}}},
                      {FingerReleased{1, {100, 100}}},
                      {FingerMoved{3, {401, 400}}},
                      {FingerReleased{2, {200, 100}}, FingerReleased{3, {401, 400}}}}),
                ElementsAre("A begin 100,100", "A move2 0,0 1,0", "A end"));
    // The first pixel after the change to finger 3 is swallowed, as it only gives the new starting
    // point; the second is told.
    EXPECT_THAT(Play({{FingerPressed{1, {100, 100}}},
                      {FingerPressed{2, {200, 100}}, FingerPressed{3, {400, 400}}},
                      {FingerReleased{1, {100, 100}}, FingerReleased{2, {200, 100}}},
                      {FingerMoved{3, {401, 400}}},
                      {FingerMoved{3, {402, 400}}},
                      {FingerReleased{3, {402, 400}}}}),
                ElementsAre("A begin 100,100", "A move 1,0", "A slide 0,0", "A end"));
    // Three fingers at once begin nothing. The begin comes when the third is left alone, at its
    // place, and its release is no click.
    EXPECT_THAT(Play({{FingerPressed{1, {100, 100}}, FingerPressed{2, {200, 100}},
                       FingerPressed{3, {400, 400}}},
                      {FingerReleased{1, {100, 100}}, FingerReleased{2, {200, 100}}},
                      {},
                      {FingerReleased{3, {400, 400}}}}),
                ElementsAre("A begin 400,400", "A slide 0,0", "A end"));
    // Two are there in each frame, but not the same ones.
    EXPECT_THAT(Play({{FingerPressed{1, {100, 100}}},
                      {FingerPressed{2, {200, 100}}},
                      {FingerReleased{1, {100, 100}}},
                      {FingerPressed{3, {400, 400}}, FingerReleased{2, {200, 100}}},
                      {},
                      {FingerReleased{3, {400, 400}}}}),
                ElementsAre("A begin 100,100", "A slide 0,0", "A end"));
    // One that never was on the control leaves it alone.
    EXPECT_THAT(Play({{FingerPressed{1, {100, 100}}},
                      {FingerPressed{2, {600, 100}}},
                      {FingerReleased{1, {100, 100}}},
                      {FingerMoved{2, {600, 200}}},
                      {FingerMoved{2, {600, 300}}},
                      {FingerReleased{2, {600, 300}}}}),
                ElementsAre("A begin 100,100", "A end"));
}

TEST_F(GestureTest, AControlMayDieInItsClick) {
    Recorder* list = Add("List", root_, 0, 0, 200, 600);
    list->scrollable = true;
    Add("Row", list, 0, 0, 200, 50)->diesWhenClicked = true;
    // The row still hears that it loses the focus while it is destroyed, but gets no end. The list
    // around it takes over and finishes the gesture, although the finger never moved.
    EXPECT_THAT(Tap(50, 20), ElementsAre("Row begin 50,20", "Row click 50,20", "Row unfocus",
                                         "List slide 0,0", "List begin 50,20", "List end"));
    // Neither the dead row nor the list may stay behind as the current control.
    EXPECT_EQ(MouseManager::CurrentControl(), nullptr);
}

TEST_F(GestureTest, HitsTheNearestOfThoseThatCanBeSeen) {
    const auto hit = [&](float x, float y) -> std::string {
        // Lays out first, so that controls and opacity changed since the last query count.
        runtime_.Step();
        MouseManager::HitTest({x, y});
        const Control* control = MouseManager::CurrentControl();
        // Finishes the touch that HitTest began, before the next query.
        MouseManager::OnEnd();
        return control ? control->GetNode()->Name() : "";
    };
    Recorder* first = Add("First", root_, 0, 0, 100, 100);
    Recorder* second = Add("Second", root_, 0, 0, 100, 100);
    EXPECT_EQ(hit(50, 50), "First");  // Equally near: who came first.
    // A smaller z is nearer.
    second->GetNode()->SetLocalPosition({0, 0, -1});
    EXPECT_EQ(hit(50, 50), "Second");
    // Both children lie behind their parent at 0, yet a child goes before its parent. Depth
    // decides between the two, and 4 is nearer than 5.
    Add("Child", first, 0, 0, 50, 50)->GetNode()->SetLocalPosition({0, 0, 5});
    Add("Sibling", first, 0, 0, 50, 50)->GetNode()->SetLocalPosition({0, 0, 4});
    second->alpha = 0.49f;  // Too faint
    EXPECT_EQ(hit(20, 20), "Sibling");
    // The children end at 50, and their upper and right edges no longer belong to them.
    EXPECT_EQ(hit(50, 50), "First");  // Behind its children, but alone there
    second->alpha = 0.5f;
    EXPECT_EQ(hit(50, 50), "Second");
    second->GetNode()->SetActive(false);
    EXPECT_EQ(hit(50, 50), "First");
    // Its children reach only to 50, so nothing is left to hit at 99.
    first->SetMouseControl(false);
    EXPECT_EQ(hit(99, 99), "");
}

TEST_F(GestureTest, RowsAreOnlyHitInsideTheirClippingPanel) {
    // The panel is 40 high and the row 100, so a tap at 60 hits the row but not the panel. The row
    // isn't a child of the panel: its layer is what ties it to the clipping.
    auto* panel = Add<ClippingPanel>("Panel", root_, 0, 0, 100, 40);
    // Keeps the panel from taking the taps itself.
    panel->SetMouseControl(false);
    Add("Row", root_, 0, 0, 100, 100)->GetNode()->SetLayer(Engine::Layers::Number("List"));
    EXPECT_THAT(Tap(50, 60), ElementsAre());
    // The four calls are begin, click, slide and end.
    EXPECT_EQ(Tap(50, 30).size(), 4u);
    panel->GetNode()->SetActive(false);  // A layer without panels is open everywhere.
    EXPECT_EQ(Tap(50, 60).size(), 4u);
}

TEST_F(GestureTest, PriorityTakesThePressAndABridgeHandsItOn) {
    Recorder* list = Add("List", root_, 0, 0, 200, 200);
    // With priority the list takes the press before its own child, and the row hears nothing.
    list->scrollable = list->priority = true;
    Add("Row", list, 0, 0, 200, 50);
    EXPECT_THAT(Tap(20, 20),
                ElementsAre("List begin 20,20", "List click 20,20", "List slide 0,0", "List end"));
    Recorder* knob = Add("Knob", root_, 600, 0, 20, 20);
    Add<BridgeControl>("Bridge", root_, 300, 0, 50, 50)->destination = knob;
    // The list kept the focus after its tap and loses it now that another control is pressed. The
    // knob gets the point as it was tapped, 310, although that lies outside its own 600 to 620.
    EXPECT_THAT(Tap(310, 20), ElementsAre("List unfocus", "Knob begin 310,20", "Knob click 310,20",
                                          "Knob slide 0,0", "Knob end"));
}

TEST_F(GestureTest, AStickDragsFromTheMiddle) {
    Add("A", root_, 600, 300, 100, 100);
    // The stick keeps its last value, so one event drags on through the empty frame, 50 pixels a
    // time, until it returns to 0. It ends without a click or a slide.
    EXPECT_THAT(Play({{StickMoved{0, {1, 0}}}, {}, {StickMoved{0, {0, 0}}}}),
                ElementsAre("A begin 640,360", "A move 50,0", "A move 50,0", "A end"));
    // The wheel interrupts it only while it turns.
    EXPECT_THAT(
        Play({{StickMoved{0, {1, 0}}}, {WheelTurned{{0, 0}, 1}}, {}, {StickMoved{0, {0, 0}}}}),
        ElementsAre("A begin 640,360", "A move 50,0", "A end", "A begin 640,360", "A move 50,0",
                    "A end"));
    // A click meanwhile is one like any other.
    Add("B", root_, 0, 0, 100, 100);
    // The finger ends the stick's drag and moves the focus to B. The stick is still held over, so
    // after the tap it begins again from the middle.
    EXPECT_THAT(Play({{StickMoved{0, {1, 0}}},
                      {FingerPressed{1, {50, 50}}},
                      {FingerReleased{1, {50, 50}}},
                      {},
                      {},
                      {StickMoved{0, {0, 0}}}}),
                ElementsAre("A begin 640,360", "A move 50,0", "A end", "A unfocus", "B begin 50,50",
                            "B click 50,50", "B slide 0,0", "B end", "B unfocus", "A begin 640,360",
                            "A move 50,0", "A end"));
}

TEST_F(GestureTest, TheWheelTurnsWhatTakesItBelowThePointer) {
    const auto turn = [&](float x, float y) { return Play({{WheelTurned{{x, y}, -1}}}); };
    Recorder* sky = Add("Sky", root_, 0, 0, 1280, 720);
    sky->wheel = true;
    // Puts the sky behind everything else, so that it gets only what the others let through.
    sky->GetNode()->SetLocalPosition({0, 0, 10});
    Add("Button", root_, 0, 0, 50, 50);
    auto* panel = Add<Panel>("Panel", root_, 0, 0, 300, 600);
    // Centred, the panel covers 490 to 790 across the screen. The list fills its upper half, from
    // 300 to 600.
    panel->Anchor[0] = anchor::CENTER;  // Slides in from no side
    Recorder* list = Add("List", panel, 0, 300, 300, 300);
    list->wheel = true;
    Add("Row", list, 0, 0, 300, 50);
    EXPECT_THAT(turn(200, 200), ElementsAre("Sky wheel 0,-1"));
    EXPECT_THAT(turn(20, 20), ElementsAre("Sky wheel 0,-1"));  // through a button
    // The pointer is on the row, which doesn't take the wheel, so the list around it does.
    EXPECT_THAT(turn(640, 320), ElementsAre("List wheel 0,-1"));
    // Unlike the button, a panel stops the wheel, so the sky behind it gets nothing.
    EXPECT_THAT(turn(640, 100), ElementsAre());  // The panel has nothing to scroll there.
    Recorder* strip = Add("Strip", list, 0, 200, 300, 50);
    // The strip lies at 500 to 550 and nearer than the list, but it is horizontal: the list goes
    // first as long as it takes the wheel itself.
    strip->wheel = strip->horizontal = true;
    EXPECT_THAT(turn(640, 520), ElementsAre("List wheel 0,-1"));
    list->wheel = false;
    EXPECT_THAT(turn(640, 520), ElementsAre("Strip wheel 0,-1"));
}

TEST_F(GestureTest, RightButtonDragsTheScrolledControl) {
    Add("A", root_, 0, 0, 100, 100);
    // The movement goes to OnMoveRight instead of OnMove, while begin, click and end stay the
    // same. The slide still carries the 5 pixels of the frame before the release, where a finger
    // that stopped would give 0.
    EXPECT_THAT(
        Play({{ButtonPressed{1, {10, 10}, {}}},
              {PointerMoved{{15, 10}}},
              {ButtonReleased{1, {15, 10}}}}),
        ElementsAre("A begin 10,10", "A right 5,0", "A click 10,10", "A slide 5,0", "A end"));
}

}  // namespace
}  // namespace Corvane::Interface
