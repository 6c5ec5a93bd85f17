/*
 * Runs the alert manager in a small scene and checks what callers hear, which view is shown and
 * how large it gets. Replaced services, the rate center and the answer callbacks write to one
 * trace, so a test can check the order of events across all of them. Time moves only through Step,
 * which also hands over the trace and empties it. An alert needs a run of frames to open before it
 * takes the back key, and another to close before the next one can be shown.
 */
#include "ui/toolkit/alerts/AlertManager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/Scenes.h"
#include "engine/core/EnumNames.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Node.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/alerts/SpeechRecognitionAlert.h"

namespace Corvane::Interface {
namespace {

using Engine::Node;
using testing::ElementsAre;

// A rate center that agrees at a single place. It keeps a reference to the caller's trace, which
// therefore has to outlive each use of it.
class TestRateCenter : public IRateCenter {
public:
    TestRateCenter(std::vector<std::string>& trace, std::string place)
        : trace_(trace), place_(std::move(place)) {}

    bool TryShow(const std::string& place, const std::function<void()>& action) override {
        if (place != place_)
            return false;
        // This is written before the action runs, so it stands ahead of whatever the action
        // causes.
        trace_.push_back("asked at " + place);
        action();
        return true;
    }
    bool AvailableToShow(const std::string& place) override { return place == place_; }
    bool IsNativeRateSupported() override { return false; }
    bool TryShowNativeRate(const std::string&, const std::function<void()>&) override {
        return false;
    }
    void ChangeState(UserActionType action) override {
        trace_.push_back(std::string(Engine::EnumName(action)));
    }

private:
    std::vector<std::string>& trace_;
    std::string place_;
};

// Stands in for a dialog with stars. Submit serves whichever handlers are set, so a handler left
// over from an earlier caller would show up in the trace.
class TestRateDialog : public Engine::Component, public IRateDialog {
public:
    void Submit(int stars) {
        if (OnSubmit)
            OnSubmit(stars > 3 ? UserActionType::Like : UserActionType::Feedback);
        if (OnSubmitWithValue)
            OnSubmitWithValue(stars);
    }
};

class AlertManagerTest : public testing::Test {
protected:
    AlertManagerTest() : runtime_(FixedTime("phone")) {
        // The rate view uses the plain OkCancel template, which has no stars; a test that needs
        // them adds TestRateDialog to it.
        content_.Write("scenes/Test.json", R"({ "nodes": [
            { "name": "Interface", "components": [
                { "class": "Corvane.Interface.Control", "Anchor": ["BOTH_SIDE", "BOTH_SIDE"] } ] },
            { "name": "PanelManager", "components": [
                { "class": "Corvane.Interface.AlertManager", "_parentTransform": "/Interface",
                  "_okTemplate": "Templates/Interface/Alerts/Ok",
                  "_okCancelTemplate": "Templates/Interface/Alerts/OkCancel",
                  "_rateTemplate": "Templates/Interface/Alerts/OkCancel" } ] } ] })");
        // The services are replaced before any scene is loaded, because the manager already asks
        // the rate center in its first frames.
        AlertServices& services = AlertServices::Current();
        services.MakeRateCenter = [this] {
            // ratePlace_ is read when the center is made, not here, so Start can still choose it.
            return std::make_unique<TestRateCenter>(trace_, ratePlace_);
        };
        services.OpenMarket = [this](auto&&...) { trace_.push_back("store"); };
        services.OpenMarketToRate = [this](auto&&...) { trace_.push_back("store to rate"); };
        services.ShareEmail = [this](const std::string&, const std::string&,
                                     const std::string& subject, const std::string& addressee) {
            trace_.push_back("mail to " + addressee + ": " + subject);
        };
        Engine::Settings::Set("SupportAddress", "help@example.org");
    }

    /// The first frame asks at the place "launch".
    AlertManager& Start(const std::string& ratePlace = "") {
        ratePlace_ = ratePlace;
        Engine::Scenes::Load("Test");
        // What these frames trace is thrown away, including "asked at launch".
        Step(2);
        return *Node::FindFirst<AlertManager>();
    }

    // The trace gets the prefix and the name of the button, such as "first ButtonOk".
    AlertManager::Answer Answer(const std::string& alert = "") {
        return [this, alert](const std::string& button) { trace_.push_back(alert + button); };
    }

    // Returns what has been traced since the last call, so Step(0) reads the trace without moving
    // time.
    std::vector<std::string> Step(int frames) {
        while (frames-- > 0)
            runtime_.Step();
        return std::exchange(trace_, {});
    }

    ContentFolder content_{"scenes"};
    Engine::Runtime runtime_;
    std::vector<std::string> trace_;
    std::string ratePlace_;
};

// Fifteen frames make 0.3 s. The tests wait this long both for opening and for closing.
constexpr int Opening = 16;  // Frames of 0.02 s, and one more

TEST_F(AlertManagerTest, ShowsOneAtATime) {
    AlertManager& manager = Start();
    EXPECT_TRUE(manager.ShowAlertOk("A", "Title", "Text", Answer("first ")));
    // While one alert is open others are refused, not queued: neither "second" nor "third" ever
    // reaches the trace.
    EXPECT_FALSE(manager.ShowAlertOk("B", "Title", "Text", Answer("second ")));
    EXPECT_EQ(manager.ShowCustomAlert("C", "Templates/Interface/Alerts/Ok", Answer("third ")),
              nullptr);
    EXPECT_FALSE(manager.OnBackButtonPressed());  // Still opening
    Step(Opening);
    EXPECT_TRUE(manager.OnBackButtonPressed());
    EXPECT_THAT(Step(Opening), ElementsAre("first ButtonOk"));
    EXPECT_FALSE(manager.IsAlertOpened());

    // The caller may show the next one as soon as it hears the answer.
    manager.ShowAlert("A", "", "Text", "Yes", "", [&](const std::string& button) {
        trace_.push_back(button);
        // This runs inside the answer of the first alert, so the manager must already count that
        // one as closed.
        EXPECT_TRUE(manager.ShowAlertOk("B", "", "Text", Answer()));
    });
    Step(Opening);
    manager.OkCancel()->buttonOk->OnClick({});
    // The click only starts the closing; the answer comes in one of the next frames.
    EXPECT_TRUE(manager.IsAlertOpened());
    EXPECT_THAT(Step(Opening), ElementsAre("ButtonOk"));
    EXPECT_TRUE(manager.Ok()->IsOpened());
}

TEST_F(AlertManagerTest, BackKeyAnswersAsWasAskedFor) {
    AlertManager& manager = Start();
    // Without a cancel title there is one button, and the back key presses it. With a title the
    // key means cancel, unless the caller asked to have it reported as "ButtonBack".
    const std::tuple<std::optional<std::string>, bool, std::string> cases[] = {
        {std::nullopt, false, "ButtonOk"},
        {"", false, "ButtonCancel"},  // An empty title is a second button, too.
        {"No", false, "ButtonCancel"},
        {"No", true, "ButtonBack"}};
    for (const auto& [cancelTitle, report, answer] : cases) {
        // This also shows that the alert of the case before has closed, or it would be refused.
        ASSERT_TRUE(manager.ShowAlert("", "", "Text", "Yes", cancelTitle, report, Answer()));
        Step(Opening);
        EXPECT_TRUE(manager.OnBackButtonPressed());
        EXPECT_THAT(Step(Opening), ElementsAre(answer));
    }
}

TEST_F(AlertManagerTest, BoxIsAsHighAsItsTexts) {
    AlertManager& manager = Start();
    // Shows an alert, measures it and closes it again, so that the next call isn't refused.
    const auto heightOf = [&](const std::string& title, const std::string& text) {
        manager.ShowAlertOk("", title, text, Answer());
        Step(Opening);
        const Alert& alert = *manager.Ok();
        const float height = alert.boxControl->DesignSize.y;
        // The text stands above the button, below the title.
        const auto top = [](const Control& c) { return c.position.y + c.size.y / 2; };
        // The top of the text minus its height is its lower edge, which must not reach below the
        // top of the button.
        EXPECT_LE(top(*alert.buttonOk), top(*alert.alertText) - alert.alertText->size.y);
        EXPECT_LE(top(*alert.alertText), top(*alert.boxControl));
        manager.OnBackButtonPressed();
        Step(Opening);
        return height;
    };
    const float shortOne = heightOf("", "Text");
    EXPECT_GT(heightOf("Title", "Text"), shortOne);
    std::string longText;
    for (int i = 0; i < 200; ++i)
        longText += "many words ";
    EXPECT_GT(heightOf("", longText), 2 * shortOne);
    // The box grows with its text, but only up to a limit, even with a title added.
    EXPECT_LE(heightOf("Title", longText), 330);
    // Nothing of the long text's size may be left in the view, which is used again.
    EXPECT_EQ(heightOf("", "Text"), shortOne);
}

TEST_F(AlertManagerTest, TextsShrinkWithTheBox) {
    AlertManager& manager = Start();
    // At three pixels a unit the screen is 260 units wide, too narrow for the title on one line.
    Engine::Screen::SetSize(3 * 260, 3 * 500);
    Step(1);
    // The root is laid out by hand so that the alert is opened against the new size.
    Node::FindGlobal("Interface")->Get<Control>()->Layout(nullptr);
    manager.ShowAlertOk("", "A title that has no room at all", "A text that is wrapped twice",
                        Answer());
    Step(Opening);
    const Alert& alert = *manager.Ok();
    const float box = alert.boxControl->DesignSize.x;
    EXPECT_LE(box, 260);
    // The widths that are really drawn count here: both texts stay at least 40 units narrower than
    // the box.
    EXPECT_LE(alert.alertTitle->RealTextWidth(), box - 40);
    EXPECT_LE(alert.alertText->RealTextWidth(), box - 40);
}

TEST_F(AlertManagerTest, SettingsAlertTakesThePlaceOfAnOpenOne) {
    AlertManager& manager = Start();
    manager.ShowAlertOk("", "", "Text", Answer("first "));
    Step(Opening);
    // Unlike ShowAlertOk, this one isn't refused: the open alert is closed first, and its caller
    // hears "ButtonOk".
    EXPECT_TRUE(manager.ShowSettingsAlert("", "", "Text", Answer("second ")));
    EXPECT_THAT(Step(Opening), ElementsAre("first ButtonOk"));
    EXPECT_TRUE(manager.Ok()->IsOpened());  // There are no settings to open.
    manager.OnBackButtonPressed();
    // The answer of the second alert is dropped here, so that it doesn't appear in the last check.
    Step(Opening);

    // Now that settings can be opened, the alert has two buttons. Its caller hears the answer
    // before the settings open.
    AlertServices::Current().CanOpenSettings = [] { return true; };
    AlertServices::Current().OpenSettings = [this] { trace_.push_back("settings"); };
    manager.ShowSettingsAlert("", "", "Text", Answer());
    Step(Opening);
    manager.OkCancel()->buttonOk->OnClick({});
    EXPECT_THAT(Step(Opening), ElementsAre("ButtonOk", "settings"));
}

TEST_F(AlertManagerTest, RatingsLeadToTheStoreOrToAMail) {
    AlertManager& manager = Start();
    struct Case {
        int rating;
        bool filtering;
        std::vector<std::string> steps;
    };
    const std::string mail = "mail to help@example.org: COMMON_RATE_MAIL_SUBJECT";
    // Four and five stars lead to the store with or without filtering. Three lead to the store's
    // plain page as "NoFeedback", or with filtering to a mail whose outcome is still unknown.
    // Ratings outside 1 to 5, here 0 and 6, count as "Ignore".
    const Case cases[] = {{5, true, {"store to rate", "Like"}},
                          {4, false, {"store to rate", "Like"}},
                          {3, false, {"store", "NoFeedback"}},
                          {3, true, {mail}},
                          {0, true, {"Ignore"}},
                          {6, true, {"Ignore"}}};
    for (const Case& c : cases) {
        manager.RateResultWithValue(c.rating, c.filtering);
        EXPECT_EQ(Step(0), c.steps) << c.rating;
    }
    // The last mail is still on its way.
    AlertServices::Current().SharingFinished.Raise(SharingMode::Twitter, SharingResult::Success);
    AlertServices::Current().SharingFinished.Raise(SharingMode::Email, SharingResult::Success);
    // Sharing by another way doesn't count, and only the first finished mail is taken as
    // "Feedback"; this second one changes nothing.
    AlertServices::Current().SharingFinished.Raise(SharingMode::Email, SharingResult::Success);
    EXPECT_THAT(Step(0), ElementsAre("Feedback"));
}

TEST_F(AlertManagerTest, StarsGoToTheirCallerOnly) {
    AlertManager& manager = Start();
    const auto show = [&](const std::string& caller) {
        return manager.ShowRate("Title", "Text", "Send", "No", [this, caller](int stars) {
            trace_.push_back(fmt::format("{}: {} stars", caller, stars));
        });
    };
    EXPECT_FALSE(show("nobody"));  // The alert has no stars.
    // From here on the rate view has stars, and ShowRate can succeed.
    auto& dialog = *manager.RateView()->GetNode()->Add<TestRateDialog>();
    EXPECT_TRUE(manager.ShowRate("Title", "Text", "Send", "No", [&](UserActionType action) {
        trace_.push_back(std::string(Engine::EnumName(action)));
    }));
    // The refused call must not replace the handler of the alert that is open.
    EXPECT_FALSE(show("too early"));
    dialog.Submit(4);
    EXPECT_THAT(Step(Opening), ElementsAre("Like"));
    EXPECT_TRUE(show("menu"));
    dialog.Submit(3);
    // Three stars would also trace "Feedback" if the first caller's handler were still set.
    EXPECT_THAT(Step(Opening), ElementsAre("menu: 3 stars"));
}

TEST_F(AlertManagerTest, AsksForARatingWhereNothingElseIsOpen) {
    AlertManager& manager = Start("launch");
    EXPECT_TRUE(manager.IsAlertOpened());
    // The rating alert of the launch is still opening, so the place asked for next must not be
    // announced.
    const auto subscription = manager.TryToShow.Add(
        [this](const std::string& place) { trace_.push_back("at " + place); });
    manager.ShowServerAlert("launch");  // It would count as asked, and nobody would see it.
    EXPECT_THAT(Step(Opening), ElementsAre());
    manager.OnBackButtonPressed();
    EXPECT_THAT(Step(Opening), ElementsAre("Ignore"));
    manager.ShowServerAlert("menu");
    // A place that the filter names is passed over before anyone is told, so only "menu" is
    // announced.
    manager.IgnoreAlert = [](const std::string& place) { return place == "launch"; };
    manager.ShowServerAlert("launch");
    EXPECT_THAT(Step(1), ElementsAre("at menu"));
}

TEST_F(AlertManagerTest, SpeechAlertEndsByItselfOnce) {
    AlertManager& manager = Start();
    RecognitionState state = RecognitionState::Listen;
    // The Ref turns empty once the alert is destroyed, which the last check relies on.
    const Engine::Ref<SpeechRecognitionAlert> alert = dynamic_cast<SpeechRecognitionAlert*>(
        manager.ShowCustomAlert("Speech", "Templates/Interface/Alerts/Speech", Answer()));
    ASSERT_TRUE(alert);
    // The alert asks for its state through this function, so changing the local variable is enough
    // to steer it.
    alert->ChangeRecognitionState = [&] { return state; };
    Node* root = Node::FindGlobal("/Interface");
    const auto step = [&](int frames) {
        while (frames-- > 0) {
            // This test lays out the interface before every frame, which the fixture's Step
            // doesn't do.
            Control::GetComponent(root)->Layout(nullptr);
            runtime_.Step();
        }
        return std::exchange(trace_, {});
    };
    step(Opening);
    // The button is hidden while listening and appears only after an error.
    EXPECT_FALSE(alert->buttonOk->GetNode()->ActiveSelf());
    state = RecognitionState::Error;
    EXPECT_THAT(step(1), ElementsAre());
    EXPECT_TRUE(alert->buttonOk->GetNode()->ActiveSelf());
    state = RecognitionState::Finishing;
    // The state stays at Finishing for all these frames, yet the answer comes once and without a
    // click.
    EXPECT_THAT(step(Opening), ElementsAre("ButtonOk"));
    EXPECT_FALSE(alert);  // Made for once
}

}  // namespace
}  // namespace Corvane::Interface
