/*
 * Drives buttons, switches, tabs, sliders and a curve roll by calling their touch handlers
 * directly, without real input. Callbacks write what they hear into calls_, so a test can compare
 * the order of events as well as their content. The fixture builds each widget on a detached node
 * and attaches it to a laid out screen. Animations move on only when a test calls Step, which runs
 * one frame of fixed time and lays the screen out again.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/widgets/CurveRoll.h"
#include "ui/toolkit/widgets/RangeSlider.h"
#include "ui/toolkit/widgets/Slider.h"
#include "ui/toolkit/widgets/Switcher.h"
#include "ui/toolkit/widgets/TabControl.h"
#include "ui/toolkit/widgets/TextButton.h"

using namespace Engine;
using testing::ElementsAre;

namespace Corvane::Interface {
namespace {

/// A screen of 400 × 200 pixels, one of which is a point.
class ButtonsTest : public testing::Test {
protected:
    ButtonsTest() : runtime_(FixedTime(400, 200)) {
        runtime_.Step();
        screen_ = Node::Create("Interface")->Add<Control>();
        screen_->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        screen_->forcedScale = 1;
    }

    /// A control in the middle of the screen with children that all its kind may have.
    template <class T>
    T& Add(Vector2 size, std::initializer_list<const char*> children = {}) {
        Node* node = Node::CreateDetached("Widget");
        for (const char* name : children)
            AddChild<Control>(*node, name);
        return Finish<T>(*node, size);
    }
    template <class T>
    T& AddChild(Node& node, const char* name, Vector2 size = {20, 20}) {
        T& child = *Node::Create(name, &node)->Add<T>();
        child.DesignSize = size;
        child.forcedScale = 1;
        return child;
    }
    // Adds the widget after its children and sets its size before the node joins the screen, so it
    // finds its parts by name once it is attached. Tests that need children of special types build
    // the node themselves and call this.
    template <class T>
    T& Finish(Node& node, Vector2 size) {
        T& control = *node.Add<T>();
        control.DesignSize = size;
        control.forcedScale = 1;
        Node::Attach(node, *screen_->GetNode());
        Layout();
        return control;
    }
    void Layout() { screen_->Layout(nullptr); }
    void Step() {
        runtime_.Step();
        Layout();
    }
    // Reads the child's own flag, whatever its parents are set to. The child has to exist.
    static bool IsShown(const Control& control, const char* child) {
        return control.GetNode()->Find(child)->ActiveSelf();
    }

    Runtime runtime_;
    Ref<Control> screen_;
    std::vector<std::string> calls_;
};

TEST_F(ButtonsTest, AButtonShowsWhatTheFingerDoes) {
    auto& button = Add<Button>({100, 40}, {"normal", "pressed"});
    button.OnButtonDown.Set([&](Button&) { calls_.push_back("down"); });
    button.OnButtonUp.Set([&](Button&) { calls_.push_back("up"); });
    button.OnButtonClick.Set([&](Button& who) {
        calls_.push_back(IsShown(who, "pressed") ? "click while pressed" : "click");
    });
    button.OnButton3DTouch.Set([&](Button&, float pressure, float) {
        calls_.push_back(fmt::format("pressure {}", pressure));
    });
    EXPECT_FALSE(IsShown(button, "pressed"));
    button.OnBegin({});
    button.On3DTouch({}, 1, 3);
    // Only this touch is reported; the one before, with a pressure of 1, must stay silent.
    button.On3DTouch({}, 2, 3);
    // The click comes before the end of the touch, so its callback still sees the pressed look.
    button.OnClick({});
    button.OnEnd();
    EXPECT_TRUE(IsShown(button, "normal"));
    EXPECT_THAT(calls_, ElementsAre("down", "pressure 2", "click while pressed", "up"));
}

TEST_F(ButtonsTest, ATapAndAFlickMoveASwitch) {
    Node* node = Node::CreateDetached("Widget");
    auto& track = AddChild<Sprite>(*node, "normal", {48, 28});
    AddChild<Button>(*node, "off", {28, 28});
    AddChild<Button>(*node, "on", {28, 28});
    auto& switcher = Finish<Switcher>(*node, {60, 28});
    EXPECT_EQ(track.DesignSize.x, 48);
    const auto note = [&](const char* what) {
        // Copies what, because the callback outlives the call of note that made it.
        return [this, what](Switcher&, bool on) {
            calls_.push_back(fmt::format("{} {}", what, on ? "on" : "off"));
        };
    };
    switcher.OnSwitcherDown.Set(note("down"));
    switcher.OnSwitcherClick.Set(note("click"));
    switcher.OnStateChanged.Set(note("changed"));
    const auto* on = node->Find("on")->Get<Control>();

    // The touch begins with the old state, and the change is reported before the click.
    switcher.OnBegin({});
    switcher.OnClick({});
    switcher.OnSlide({}, {-5, 0}, 0.1f);  // Not while the knob moves.
    switcher.OnEnd();
    EXPECT_THAT(calls_, ElementsAre("down off", "changed on", "click on"));
    Layout();
    // The track of 48 lies in the middle of 60 points, which leaves 6 on each side. The knob of 28
    // thus travels from 6 to 60 - 6 - 28 = 26, and it has not moved yet right after the click.
    EXPECT_EQ(on->BorderMin.x, 6);
    for (int i = 0; i < 15; ++i)
        Step();
    EXPECT_EQ(on->BorderMin.x, 26);

    calls_.clear();
    // In the same time, a way of 0.9 points is too little to switch and 1.1 is enough. A flick
    // reports the change but no click.
    switcher.OnSlide({}, {-0.9f, 0}, 0.1f);
    EXPECT_TRUE(switcher.GetOn());
    switcher.OnSlide({}, {-1.1f, 0}, 0.1f);
    EXPECT_FALSE(switcher.GetOn());
    EXPECT_THAT(calls_, ElementsAre("changed off"));
}

TEST_F(ButtonsTest, WhatWasSetOnASleepingWidgetShowsLater) {
    Node* node = Node::CreateDetached("Widget");
    // The node sleeps before the widget is added, so SetOn works on a box that has not woken yet.
    // Its look has to catch up on waking.
    node->SetActive(false);
    AddChild<Control>(*node, "off");
    AddChild<Control>(*node, "on");
    auto& box = Finish<CheckBox>(*node, {44, 44});
    box.SetOn(true);
    node->SetActive(true);
    EXPECT_TRUE(IsShown(box, "on"));
    EXPECT_FALSE(IsShown(box, "off"));
    // The box switches before it calls back, so the callback already reads the new state.
    box.OnButtonClick.Set([&](Button&) { calls_.push_back(box.GetOn() ? "on" : "off"); });
    box.OnClick({});
    EXPECT_THAT(calls_, ElementsAre("off"));
}

TEST_F(ButtonsTest, OneTabIsOn) {
    Node* node = Node::CreateDetached("Widget");
    for (const char* name : {"Day", "Month"})
        AddChild<CheckBox>(*node, name);
    auto& tabs = Finish<TabControl>(*node, {100, 30});
    tabs.OnElementSelected.Set(
        [&](TabControl&, CheckBox& element) { calls_.push_back(element.Name()); });
    // Lists all tabs that are on, so two at once would show up as "Day Month ".
    const auto onTabs = [&] {
        std::string on;
        for (auto* box : node->GetAllInChildren<CheckBox>(true))
            on += box->GetOn() ? box->Name() + " " : "";
        return on;
    };
    tabs.SelectElement("Month");
    EXPECT_EQ(onTabs(), "Month ");
    // A click on the selected tab must neither turn it off nor report it again.
    node->Find("Month")->Get<CheckBox>()->OnClick({});
    EXPECT_EQ(onTabs(), "Month ");
    node->Find("Day")->Get<CheckBox>()->OnClick({});
    EXPECT_EQ(onTabs(), "Day ");
    EXPECT_THAT(calls_, ElementsAre("Month", "Day"));
    // An unknown name clears the selection but leaves the look of Day as it was. The tab added
    // next still has to turn Day off.
    tabs.SelectElement("Week");
    EXPECT_EQ(onTabs(), "Day ");
    EXPECT_FALSE(tabs.GetSelected());
    auto* year = Node::Create("Year")->Add<CheckBox>();
    tabs.AddElement(year, true);
    EXPECT_EQ(onTabs(), "Year ");
    EXPECT_EQ(year->parent(), &tabs);
}

TEST_F(ButtonsTest, ATextButtonIsAMultipleOfFourPointsWide) {
    auto& button = Add<TextButton>({100, 40});
    // Width, least width and result. 127 goes down to 31 × 4 = 124, while a least width of 130
    // wins and is taken without rounding.
    const std::tuple<float, float, float> cases[] = {{127, 0, 124}, {127, 130, 130}, {128, 0, 128}};
    for (const auto& [width, least, expected] : cases) {
        button.MinWidth = least;
        button.SetWidth(width);
        EXPECT_EQ(button.Width(), expected);
    }
    Log::Capture log;
    // The button was made without a text child, which must end in a logged error and not in a
    // crash.
    button.SetText("Mars");
    EXPECT_THAT(log.Texts(LogLevel::Error), ElementsAre("Error: _text is null in TextButton"));
}

// The widgets below lie from x = 100 to 300 and from y = 90 to 110.

TEST_F(ButtonsTest, ASliderFollowsTheFinger) {
    auto& slider = Add<Slider>({200, 20}, {"normal", "pressed", "track"});
    slider.OnChanged.Set([&](Slider&, double value, bool moving) {
        calls_.push_back(fmt::format("{:.2f}{}", value, moving ? " moving" : ""));
    });
    // The touch area reaches about 10 points past the left edge at 100, which is half of a knob 20
    // wide.
    EXPECT_TRUE(slider.HitTest({91, 100}));
    EXPECT_FALSE(slider.HitTest({89, 100}));
    slider.OnBegin({100, 100});
    EXPECT_TRUE(IsShown(slider, "pressed"));
    slider.OnMove({150, 100}, {50, 0});
    // Values are (x - 100) / 200, so 150 gives 0.25, and 305 would give 1.025 but is held at 1.
    slider.OnMove({305, 100}, {155, 0});
    slider.OnEnd();
    EXPECT_THAT(calls_, ElementsAre("0.00", "0.25 moving", "1.00 moving", "1.00"));
    // A value set from code reaches the parts with the next layout: the track is 0.25 × 200 = 50
    // wide, and the knob starts half its width earlier, at 40.
    slider.Progress = 0.25;
    Layout();
    EXPECT_EQ(slider.GetNode()->Find("normal")->Get<Control>()->BorderMin.x, 40);
    EXPECT_EQ(slider.GetNode()->Find("track")->Get<Control>()->DesignSize.x, 50);
}

TEST_F(ButtonsTest, TheNearerKnobOfARangeFollowsTheFinger) {
    auto& slider = Add<RangeSlider>({200, 20}, {"normalLow", "normalHigh", "track"});
    slider.OnChanged.Set([&](RangeSlider&, const FloatRange& range, bool) {
        calls_.push_back(fmt::format("{:.2f}-{:.2f}", range.Low(), range.High()));
    });
    // The knobs start at 0.25 and 0.75, and x = 200 means 0.5. Later, x = 220 means 0.6, which is
    // 0.15 from the high knob but 0.35 from the low one.
    slider.OnBegin({200, 100});  // Exactly between the knobs: the low one.
    slider.OnMove({150, 100}, {-50, 0});
    slider.OnMove({220, 100}, {70, 0});  // The high knob takes over: reversed for one move.
    slider.OnMove({210, 100}, {-10, 0});
    slider.OnEnd();
    EXPECT_THAT(calls_,
                ElementsAre("0.50-0.75", "0.25-0.75", "0.75-0.60", "0.55-0.75", "0.55-0.75"));
    calls_.clear();
    // Without a width no value can be worked out from a place, so the touch must report nothing.
    slider.DesignSize.x = 0;
    Layout();
    slider.OnBegin({200, 100});
    slider.OnMove({200, 100}, {});
    slider.OnEnd();
    EXPECT_TRUE(calls_.empty());
}

TEST_F(ButtonsTest, AMissingPartIsReportedOnceAndTheRestWorks) {
    // Has to exist before the widgets, as they report absent parts while they are being added.
    Log::Capture log;
    auto& slider = Add<Slider>({200, 20}, {"pressed"});
    // "off" is added here as a plain Control, not as the Button the switch test uses, and is
    // therefore reported like the absent "on".
    auto& switcher = Add<Switcher>({60, 28}, {"normal", "off"});
    slider.OnBegin({150, 100});
    switcher.OnClick({});
    Layout();
    EXPECT_FLOAT_EQ(slider.Progress, 0.25);
    EXPECT_TRUE(switcher.GetOn());
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("/Interface/Widget: Corvane.Interface.Slider has no child \"normal\"",
                            "/Interface/Widget: Corvane.Interface.Switcher has no child \"off\"",
                            "/Interface/Widget: Corvane.Interface.Switcher has no child \"on\""));
}

/// A straight curve with items 40 points wide.
class TestRoll : public CurveRoll {
public:
    // Indexes in the order in which the roll asked for them.
    std::string created;

    Control* CreateItem(int index) override {
        created += fmt::format("{} ", index);
        return Node::Create("Item")->Add<Control>();
    }
    Vector2 CurveOffset(float progress) const override { return {progress * 200, 10}; }
    Vector2 CurveSize(float) const override { return {40, 20}; }
};

TEST_F(ButtonsTest, ACurveRollRestsOnWholeItems) {
    auto& roll = Add<TestRoll>({200, 20});
    // Five items of 40 points fill the 200 points of the roll, and no more are made.
    EXPECT_EQ(roll.created, "0 1 2 3 4 ");
    EXPECT_NEAR(roll.GetItem(1)->position.x, -40, 1e-3);
    // The curve shifts the items by 10, to y from 100 to 120, so they can be touched outside the
    // control's own area.
    EXPECT_TRUE(roll.HitTest({200, 118}));
    EXPECT_FALSE(roll.HitTest({200, 170}));

    // How many items the fling would coast, and the item where it has to rest. For 2.4 the finger
    // moves 96 points in 0.2 s, a speed of 480; a fifth of that is 96 points or 2.4 items, and the
    // nearest whole item is 2.
    const std::pair<float, int> flings[] = {{2.4f, 2}, {2.6f, 3}, {-1.4f, -1}};
    for (const auto& [coasts, rest] : flings) {
        roll.ScrollToItem(0, false);
        // A finger that drags by an item moves 40 points; a fling coasts a fifth of its speed.
        roll.OnSlide({200, 100}, {-coasts * 40, 0}, 0.2f);
        for (int i = 0; i < 200; ++i)
            Step();
        EXPECT_NEAR(roll.ScrollPosition(), rest, 1e-3) << "coasts " << coasts;
    }
    // The roll rests at -1 and shows items -1 to 3. Item 5, which was in view when the fling
    // before rested at 3, is gone.
    EXPECT_TRUE(roll.GetItem(-1));
    EXPECT_FALSE(roll.GetItem(5));
    // Both turns add up although the first has not settled: from -1 they lead 3 items on, to
    // exactly 2.
    roll.OnWheel(-2);
    roll.OnWheel(-1);
    for (int i = 0; i < 200; ++i)
        Step();
    EXPECT_EQ(roll.ScrollPosition(), 2);
}

}  // namespace
}  // namespace Corvane::Interface
