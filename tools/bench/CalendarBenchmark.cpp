/*
 * Measures what the calendar costs inside the main scene: at the start, in searches and while its
 * list scrolls. Each function builds its own MainScene, which sets up folders and texts, loads the
 * scene and times that together with the first frame. The scene is destroyed when the function or
 * expression that made it ends, so the measurements follow each other with one runtime at a time.
 */
#include <fmt/format.h>

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarEventList.h"
#include "app/core/scene/SceneLinks.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/assets/Scenes.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/PanelManager.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;

namespace {

Engine::Options SmallWindow() {
    Engine::Options options;
    options.frameTime = 0.02;
    options.offline = true;
    options.size = {1280, 720};
    return options;
}

// Everything that loading depends on is set before the clock starts; `start` then covers the
// loading and one step, in milliseconds.
struct MainScene {
    explicit MainScene(bool withCalendar) {
        Engine::Application::SetFolders({.data = folder / "data", .config = folder / "config"});
        Localization::Install();
        // An empty function takes the place of the calendar's connection. It has to be there
        // before Load, or the timed start would include the calendar.
        if (!withCalendar)
            SceneLinks::Current().ConnectCalendar = [](SceneLinks::ShowEvent) {};
        start = Benchmark::Milliseconds([&] {
            Engine::Scenes::Load("Main");
            runtime.Step();
        });
    }

    // Declared before the runtime, so the folder is made first and removed only after the runtime
    // has gone.
    const TemporaryFolder folder{};
    Engine::Runtime runtime{SmallWindow()};
    double start = 0;
};

void MeasureStart() {
    // The least of three runs counts, since other work on the machine can only add time. 1e9 is
    // merely larger than a real result.
    double with = 1e9, without = 1e9;
    for (int i = 0; i < 3; ++i) {
        without = std::min(without, MainScene(false).start);
        with = std::min(with, MainScene(true).start);
    }
    fmt::print("the scene's start: {:.0f} ms, without the calendar {:.0f} ms\n", with, without);
}

void MeasureQuestions() {
    const MainScene scene(true);
    // Times the construction of a second provider, and its destruction at the end of the lambda as
    // well.
    fmt::print("reading all files: {:.0f} ms\n",
               Benchmark::Milliseconds([] { const CalendarProvider another; }));
    CalendarProvider& calendar = CalendarProvider::Instance();
    // Each text is searched once, so a row includes whatever the provider prepares at that
    // question. The first three grow letter by letter, as in typing.
    for (const char* text : {"m", "ma", "mar", "s"})
        fmt::print("search \"{}\": {:.1f} ms\n", text,
                   Benchmark::Milliseconds([&] { calendar.GetEvents(text); }));
}

/// All events, beside a list of 20.
void MeasureFling() {
    MainScene scene(true);
    const CalendarProvider& calendar = CalendarProvider::Instance();
    Engine::Node::FindFirst<InterfaceScript>()->panelManager->Open("CalendarView");
    // Gives the opened view 100 frames before its list is looked up and measured.
    for (int i = 0; i < 100; ++i)
        scene.runtime.Step();
    auto& list = *Engine::Node::FindFirst<CalendarEventList>();
    const auto all = calendar.GetEvents();
    // Copies the first 20 pointers, so both lists share the events. There must be at least 20.
    const auto few = std::make_shared<const std::vector<std::shared_ptr<CalendarEvent>>>(
        all->begin(), all->begin() + 20);
    for (const auto& events : {all, few}) {
        list.SetEvents(events);
        scene.runtime.Step();
        const double frame = Benchmark::MicrosecondsPerCall([&](int i) {
            // Moves on by 100 a call and starts again after 200 calls: i = 199 gives 19900, i =
            // 200 gives 0. The step belongs to the measured call, as it does the frame's work.
            list.ScrollToPos(static_cast<float>(i * 100 % 20000), false, false);
            scene.runtime.Step();
        });
        fmt::print("a frame while {} events fly past: {:.0f} µs\n", events->size(), frame);
    }
}

const Benchmark::Group Calendar("calendar", "start, search and scrolling with all events", [] {
    MeasureStart();
    MeasureQuestions();
    MeasureFling();
});

}  // namespace
