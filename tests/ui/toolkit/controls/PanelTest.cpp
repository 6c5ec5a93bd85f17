/*
 * Opens, closes, resizes and registers panels through a PanelManager in a running engine. The
 * fixture writes a template for three panel classes, then Start creates the runtime and the
 * manager, subscribes to the panel events and registers the classes. Events, analytics and screen
 * names go into one shared trace in the order they happen, and Step hands that trace out and
 * empties it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fmt/format.h>

#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Orientation.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/PanelManager.h"

namespace Corvane::Interface {

/// Three classes with one behaviour.
class TestSidePanel : public Panel {
    ENGINE_CLASS(TestSidePanel)
};
class TestRightPanel : public Panel {
    ENGINE_CLASS(TestRightPanel)
};
class TestFullPanel : public Panel {
    ENGINE_CLASS(TestFullPanel)
};
// The name given here is the one WriteTemplate puts into "class", so the two must change together.
ENGINE_REGISTER(TestSidePanel, "Corvane.Interface.Test.TestSidePanel")
void TestSidePanel::Describe(Engine::ClassBuilder<TestSidePanel>&) {}
ENGINE_REGISTER(TestRightPanel, "Corvane.Interface.Test.TestRightPanel")
void TestRightPanel::Describe(Engine::ClassBuilder<TestRightPanel>&) {}
ENGINE_REGISTER(TestFullPanel, "Corvane.Interface.Test.TestFullPanel")
void TestFullPanel::Describe(Engine::ClassBuilder<TestFullPanel>&) {}

namespace {

using Engine::Node;
using testing::ElementsAre;

// The constructor writes the templates before a test calls Start, so they are on disk when the
// runtime comes up.
class PanelTest : public testing::Test {
protected:
    PanelTest() {
        WriteTemplate("Side", "TestSidePanel", "MIN_SIDE");
        WriteTemplate("Right", "TestRightPanel", "MAX_SIDE");
        WriteTemplate("Full", "TestFullPanel", "BOTH_SIDE");
    }

    // Doubled braces are literal ones for fmt. The node is called "Any" in the file, yet the trace
    // shows "Side": a loaded panel goes by the last part of its registered path. An opening time
    // of 0.04 s is two frames of the fixed clock, which the tests below count on.
    void WriteTemplate(const std::string& name, const std::string& panelClass,
                       const std::string& anchorX) {
        content_.Write("resources/Templates/Interface/Test/" + name + ".template.json",
                       fmt::format(R"({{ "name": "Any", "layer": "Interface", "components": [
                           {{ "class": "Corvane.Interface.Test.{}",
                              "Anchor": ["{}", "BOTH_SIDE"], "_openingTime": 0.04 }} ] }})",
                                   panelClass, anchorX));
    }

    /// 1080 × 2340 pixels, 3 a point.
    void Start(const std::string& profile = "phone") {
        runtime_ = std::make_unique<Engine::Runtime>(FixedTime(profile));
        LaterServices::Current().LogEvent =
            [this](const std::string& category, const std::string& action, const std::string& label,
                   bool) { trace_.push_back(category + " " + action + " " + label); };
        LaterServices::Current().LogScreen = [this](const std::string& name) {
            trace_.push_back("screen " + name);
        };
        // The log callbacks and the watchers are in place before a panel is registered, so nothing
        // a panel does escapes the trace.
        manager_ = Node::Create("PanelManager")->Add<PanelManager>();
        Watch(manager_->OnPanelLoaded, "loaded");
        Watch(manager_->OnPanelWillOpen, "will open");
        Watch(manager_->OnPanelDidOpen, "did open");
        Watch(manager_->OnPanelWillClose, "will close");
        Watch(manager_->OnPanelDidClose, "did close");
        manager_->RegisterPanel<TestSidePanel>("Test/Side");
        manager_->RegisterPanel<TestRightPanel>("Test/Right");
        manager_->RegisterPanel("TestFullPanel", "Test/Full");
    }

    // The subscription has to be kept in watching_, as an event stops calling once its
    // subscription is gone.
    void Watch(Engine::Event<Panel*>& event, const std::string& what) {
        watching_.push_back(event.Add([this, what](Panel* panel) {
            trace_.push_back(panel->GetNode()->Name() + " " + what);
        }));
    }

    // Step(0) runs no frame and returns what the calls since the last Step caused at once. Step(n)
    // adds what n frames bring. Either way the trace is empty afterwards, so an expectation never
    // sees older entries.
    std::vector<std::string> Step(int frames) {
        while (frames-- > 0)
            runtime_->Step();
        return std::exchange(trace_, {});
    }

    // Members go in reverse order: the subscriptions before the runtime whose events they watch,
    // and the content folder last, after the runtime that reads from it.
    ContentFolder content_{"resources"};
    std::vector<std::string> trace_;
    std::unique_ptr<Engine::Runtime> runtime_;
    PanelManager* manager_ = nullptr;
    std::vector<Engine::Subscription> watching_;
};

TEST_F(PanelTest, OpensClosesAndTurnsBackHalfway) {
    Start();
    manager_->Open<TestSidePanel>();
    EXPECT_THAT(Step(0), ElementsAre("Side loaded", "Screen Open TestSidePanel", "Side will open",
                                     "screen TestSidePanel"));
    auto* panel = manager_->GetPanel<TestSidePanel>(false);
    ASSERT_NE(panel, nullptr);
    EXPECT_TRUE(manager_->IsAnyAnimating());
    // The phone is 1080 / 3 = 360 points wide and so is the panel, which starts one full width to
    // the left. After one of two frames it is halfway, at -180.
    EXPECT_EQ(panel->BorderMin.x, -360);  // Beside the screen
    Step(1);
    EXPECT_NEAR(panel->BorderMin.x, -180, 1e-3);
    panel->Close();
    EXPECT_THAT(Step(0), ElementsAre("Screen Close TestSidePanel", "Side will close"));
    panel->Open();  // From where it is
    EXPECT_NEAR(panel->BorderMin.x, -180, 1e-3);
    EXPECT_THAT(Step(2),
                ElementsAre("Screen Open TestSidePanel", "Side will open", "screen TestSidePanel"));
    EXPECT_EQ(panel->BorderMin.x, 0);
    EXPECT_THAT(Step(1), ElementsAre("Side did open"));  // A frame after the last movement
    EXPECT_TRUE(manager_->IsOpen("TestSidePanel"));

    // Opening a panel that is already open raises no event and logs nothing.
    panel->Open();
    EXPECT_THAT(Step(1), ElementsAre());
    panel->Close();
    // Two frames of movement and one more for "did close". After that the node is inactive.
    EXPECT_THAT(Step(3),
                ElementsAre("Screen Close TestSidePanel", "Side will close", "Side did close"));
    EXPECT_FALSE(panel->GetNode()->ActiveSelf());
}

TEST_F(PanelTest, BackKeyClosesAllThatAreOpen) {
    Start();
    EXPECT_FALSE(manager_->OnBackButtonPressed());
    manager_->Open<TestRightPanel>();
    manager_->Open("TestFullPanel");
    EXPECT_FALSE(manager_->OnBackButtonPressed());  // Only what has arrived
    // The returned trace is dropped on purpose: it holds the loading and opening entries, which
    // would otherwise stand before the closing ones expected below.
    Step(3);
    // The full panel is open too, so leaving out the right one still finds a panel.
    EXPECT_TRUE(manager_->IsAnyOpenExceptOne<TestRightPanel>());
    EXPECT_TRUE(manager_->OnBackButtonPressed());
    // One press closes both panels, in the order they were opened, and both finish within the same
    // three frames.
    EXPECT_THAT(Step(3), ElementsAre("Screen Close TestRightPanel", "Right will close",
                                     "Screen Close TestFullPanel", "Full will close",
                                     "Right did close", "Full did close"));
    EXPECT_FALSE(manager_->IsAnyOpened());
}

TEST_F(PanelTest, ClosingWhatNeverExistedLoadsIt) {
    Start();
    // Closing needs the panel object and so loads it, but a panel that isn't open raises no
    // closing events.
    manager_->Close<TestSidePanel>();
    EXPECT_THAT(Step(1), ElementsAre("Side loaded"));
    // A class can be registered once. A second registration and an unknown name both throw rather
    // than being passed over.
    EXPECT_THROW(manager_->RegisterPanel<TestSidePanel>("Test/Side"), Engine::ArgumentError);
    EXPECT_THROW(manager_->Open("Nobody"), Engine::ArgumentError);
}

TEST_F(PanelTest, WidthFollowsTheScreen) {
    Start();
    // With true the panel is loaded although nobody has opened it.
    auto* panel = manager_->GetPanel<TestRightPanel>(true);
    EXPECT_EQ(panel->PanelWidth(), 360);  // 320 would leave little beside it.
    // The limit is a share of the screen width: 0.5 × 360 = 180.
    panel->SetMaxPanelWidth(0.5f);
    EXPECT_EQ(panel->PanelWidth(), 180);
    panel->SetMaxPanelWidth(1);
    panel->Open();
    Step(3);
    // Turned to landscape the screen is 2340 / 3 = 780 points wide, where 320 leaves enough room.
    // The width must change while the panel is open, without a new call to Open.
    Engine::Screen::SetSize(2340, 1080);
    Step(2);
    EXPECT_EQ(panel->PanelWidth(), 320);
    EXPECT_EQ(panel->DesignSize.x, panel->PanelWidthSafeZones());
    EXPECT_GE(panel->DesignSize.x, 320);
}

TEST_F(PanelTest, IsWiderOnTablets) {
    Start("tablet");  // 2048 × 1536
    EXPECT_EQ(manager_->GetPanel<TestRightPanel>(true)->PanelWidth(), 400);
}

}  // namespace
}  // namespace Corvane::Interface
