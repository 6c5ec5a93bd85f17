/*
 * Checks the captions and clicks of the install button on a bare node, without a screen around it.
 * A runtime is stepped by hand, so the tests decide how far the change of a caption has come when
 * they click.
 */
#include "app/screens/packs/StoreActionButton.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"

using namespace Engine;
using namespace Corvane::Interface;

namespace Corvane::Kelvara2 {
namespace {

using State = StoreActionButtonState;

class StoreActionButtons : public testing::Test {
protected:
    StoreActionButtons() : runtime_(FixedTime(400, 200)) {
        Node* node = Node::Create("Install");
        // The child for the caption is there before the button is added to its parent.
        Node::Create("Text", node)->Add<SpriteText>();
        button_ = node->Add<StoreActionButton>();
        runtime_.Step();
    }

    Runtime runtime_;
    Ref<StoreActionButton> button_;
};

}  // namespace

// Without a language texts are their keys.
TEST_F(StoreActionButtons, TellHowFarThePackIs) {
    struct Case {
        float progress;
        bool prevInstalled;
        const char *loading, *waiting;
    };
    // Without progress the waiting caption depends on prevInstalled, in between it resumes with a
    // percentage, and at 1 only the extracting is left. The percentage is rounded, not cut: 0.426
    // gives 43, while the half in 0.425 goes to 42.
    const Case cases[] = {{0, false, "COMMON_PAUSE (0%)", "COMMON_INSTALL"},
                          {0, true, "COMMON_PAUSE (0%)", "COMMON_UPDATE"},
                          {0.425f, false, "COMMON_PAUSE (42%)", "COMMON_RESUME (42%)"},
                          {0.426f, false, "COMMON_PAUSE (43%)", "COMMON_RESUME (43%)"},
                          {1, false, "COMMON_EXTRACTING", "COMMON_EXTRACT"}};
    for (const Case& c : cases) {
        button_->prevInstalled = c.prevInstalled;
        button_->SetProgress(c.progress);
        EXPECT_EQ(button_->GetText(State::Download), c.loading) << c.progress;
        EXPECT_EQ(button_->GetText(State::Pause), c.waiting) << c.progress;
    }
}

TEST_F(StoreActionButtons, TakeNoClickWhileTheCaptionChanges) {
    std::vector<std::string> clicks;
    const Subscription clicked =
        button_->Clicked.Add([&](const std::string& name) { clicks.push_back(name); });
    button_->SetState(State::Open, false);
    // Comes before any step, so the caption is still changing and the click is dropped, not kept
    // for later.
    button_->OnButtonClick.Raise(*button_);
    EXPECT_TRUE(clicks.empty());
    // The limit keeps an animation that never ends from hanging the test; the caption is checked
    // next.
    for (int i = 0; i < 200 && button_->IsAnimating(); ++i)
        runtime_.Step();
    EXPECT_EQ(button_->Text(), "COMMON_OPEN");
    button_->OnButtonClick.Raise(*button_);
    // Exactly one click, and it carries the name of the button's node.
    EXPECT_EQ(clicks, std::vector<std::string>{"Install"});

    button_->GetNode()->SetActive(false);  // Nobody sees it.
    // On an inactive node the new state holds at once, without a step of the runtime.
    button_->SetState(State::Pause, false);
    EXPECT_EQ(button_->State(), State::Pause);
}

}  // namespace Corvane::Kelvara2
