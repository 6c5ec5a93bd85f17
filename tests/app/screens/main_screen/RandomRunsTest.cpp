// Whatever people do, and whatever comes from outside meanwhile, the screen answers the next tap.
// RANDOM_RUNS=24 tries that many seeds, from RANDOM_SEED on.

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "engine/bridge/Bridge.h"
#include "engine/runtime/Application.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "tests/support/Environment.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {
namespace {

namespace MouseManager = Interface::MouseManager;
using Engine::Vector2;
using Interface::Button;
using Interface::Control;

/// Somebody who does what a seed says. The history is for who looks for a fault.
struct Person : MainScreenInTest {
    // The same seed and options repeat the same choices. An added or removed draw of a random
    // number shifts all choices after it, so known seeds then lead elsewhere.
    Person(int seed, const Engine::Options& options) : MainScreenInTest(options), random(seed) {}

    // From 0 to end - 1. The end must be above 0, or the remainder is undefined.
    int Below(int end) { return static_cast<int>(random() % end); }
    Vector2 Place() {
        return {float(Below(Engine::Screen::Width())), float(Below(Engine::Screen::Height()))};
    }
    // Positions of controls count from the middle of the screen, taps from its corner. On 360 by
    // 780, a control at 0, 0 is tapped at 180, 390.
    static Vector2 MiddleOf(const Control& control) {
        return control.position +
               Vector2(float(Engine::Screen::Width()), float(Engine::Screen::Height())) / 2;
    }

    /// Those that can be seen.
    std::vector<Button*> Buttons() const {
        std::vector<Button*> buttons = screen->GetNode()->GetAllInChildren<Button>(false);
        std::erase_if(buttons, [](const Button* button) {
            const Vector2 middle = MiddleOf(*button);
            // Faint buttons, and those whose middle has been scrolled or moved off the screen, are
            // left out, since a tap goes to the middle.
            return button->FinalAlpha() < 0.5f || middle.x < 0 || middle.y < 0 ||
                   middle.x > float(Engine::Screen::Width()) ||
                   middle.y > float(Engine::Screen::Height());
        });
        return buttons;
    }
    static bool GetsTaps(const Button* button) {
        // The hit test changes the shared current control. The second test, at a place outside the
        // screen, keeps the button from staying current after the question.
        MouseManager::HitTest(MiddleOf(*button));
        const bool isHit = MouseManager::CurrentControl() == button;
        MouseManager::HitTest({-1, -1});
        return isHit;
    }
    bool LeadsBack(const Button& button) const {
        const std::string& name = button.GetNode()->Name();
        // In the top bar only the information button counts, and only while information is shown.
        // Its BackButton is excluded here, before the test for names that start with "Back".
        if (button.GetNode()->Path().starts_with("/Interface/TopBar"))
            return name == "InfoButton" && screen->IsInfo;
        return name.starts_with("Back") || name == "Close" || name == "Skip" ||
               name == "ButtonCancel" || name == "ButtonOk";
    }
    void Tap(const Control& control) {
        history += "tap " + control.GetNode()->Path() + "\n";
        // A drag of no length within one frame is a tap.
        Drag(MiddleOf(control), {}, 1);
    }
    void DragAnywhere(int frames) {
        // With one frame there is no way to go, so this taps a random place and draws just one
        // place from the generator.
        const Vector2 from = Place(), way = frames > 1 ? Place() - from : Vector2();
        history += fmt::format("drag {} {} by {} {}\n", from.x, from.y, way.x, way.y);
        Drag(from, way, frames);
    }
    void ComeFromOutside() {
        const std::string event = "event_2_LunarEclipse_2026-03-03";
        const std::string app = Engine::Application::BundleId();
        // Each entry fills one of the three fields, so the joined text in the history names
        // exactly what came.
        const Engine::Launch launches[] = {
            {"kelvara2://select/typeID=2&objectID=3", "", ""},
            {"kelvara2://select/typeID=2&objectID=6", "", ""},
            {"kelvara2://openCalendar/" + event, "", ""},
            {"kelvara2://news/", "", ""},
            {"", app + ".Search", ""},
            {"", app + ".Sun", ""},
            {"", "", R"({"KLV2_CalendarEventID": ")" + event + "\"}"}};
        const Engine::Launch& launch = launches[Below(std::size(launches))];
        history += launch.link + launch.shortcut + launch.notification + "\n";
        Engine::Bridge::Current().Activity().Open(launch);
    }
    void DoSomething() {
        std::vector<Button*> buttons = Buttons();
        std::erase_if(buttons, [](const Button* button) { return !GetsTaps(button); });
        const int what = Below(10);
        // Of ten values, two bring something from outside, three drag and five tap a button.
        // Without a button it drags instead, which also keeps Below from getting 0.
        if (what < 2)
            ComeFromOutside();
        else if (what < 5 || buttons.empty())
            DragAnywhere(1 + Below(8));
        else
            Tap(*buttons[Below(static_cast<int>(buttons.size()))]);
        // From 0 to 39 frames: the next action may come at once or in the middle of an animation.
        Frames(Below(40));
    }

    /// By what people see: a button that leads back, or the sky beside a panel. Then the search.
    bool FindsTheSearch() {
        // Each round takes one step back. The limit ends a run that goes in circles, and that
        // counts as a failure.
        for (int i = 0; i < 20; ++i) {
            Arrive();
            Frames(60);
            if (screen->IsSearchButtonVisible() && !screen->alertManager->IsAnyOpened()) {
                // The Tap of this struct hides those of the base that take a path, hence At.
                Tap(At("MainSafeZone/SearchButton"));
                Frames(40);
                // The search must be the only open panel; one left open behind it is a failure.
                return OpenPanels() == std::vector<std::string>{"SearchView"};
            }
            std::vector<Button*> ways = Buttons();
            std::erase_if(ways, [this](const Button* button) { return !LeadsBack(*button); });
            // Buttons that lead back but lie under something else are no way out. If there are
            // such buttons and none can be hit, the screen is stuck; if there are none at all, a
            // random tap may close the panel.
            const auto way = std::ranges::find_if(ways, GetsTaps);
            if (way != ways.end())
                Tap(**way);
            else if (ways.empty())
                DragAnywhere(1);
            else
                return false;  // Something lies over all that would lead back.
        }
        return false;
    }

    std::minstd_rand random;
    std::string history;
};

// An unset variable gives the default, but a text that isn't a number gives 0, which for
// RANDOM_RUNS means no run at all.
int Number(const char* variable, int otherwise) {
    const char* text = std::getenv(variable);
    return text ? std::atoi(text) : otherwise;
}

TEST(RandomRuns, EndInAScreenThatAnswers) {
    const Environment noBrowser{"PATH", "/nowhere"};
    const std::pair<int, int> sizes[] = {{1280, 720}, {360, 780}, {780, 360}};
    const int first = Number("RANDOM_SEED", 8), runs = Number("RANDOM_RUNS", 3);
    for (int seed = first; seed < first + runs; ++seed) {
        Engine::Options options = SceneInTest::Options();
        // The seed also picks the size, so repeating one seed alone gives the same screen. The
        // default seeds 8, 9 and 10 take 780 by 360, 1280 by 720 and 360 by 780.
        options.size = sizes[seed % std::size(sizes)];
        Person person(seed, options);
        for (int i = 0; i < 40; ++i)
            person.DoSomething();
        EXPECT_TRUE(person.FindsTheSearch()) << "seed " << seed << ":\n" << person.history;
    }
}

}  // namespace
}  // namespace Corvane::Kelvara2
