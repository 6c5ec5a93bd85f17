/*
 * Measures single parts of the main screen's frame, the captions among many spacecraft, the
 * calendar's drums and the reading of texts. MainScreen loads the scene and lets it settle;
 * PerFrame then steps it once, calls the part by hand and takes the time and allocations of that
 * call alone, over and over. What a part needs, such as a hidden interface or an open panel, is
 * set up before PerFrame, with some steps to let the change finish. The texts are measured with a
 * runtime only.
 */
#include <fmt/format.h>

#include <algorithm>
#include <chrono>

#include "app/calendar/screens/CalendarTimePickView.h"
#include "app/calendar/screens/CalendarView.h"
#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/time/DrumTimePicker.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "app/screens/captions/CaptionsScript.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/assets/Scenes.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/MouseManager.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using Engine::Node;

namespace {

// Copies get the ids from here upwards, so id minus FirstCopy is the index of a copy. The
// original, 200604701, gives a negative number and is passed over in SpreadCopies.
constexpr int FirstCopy = 300000000;

/// The main scene, looking at the Earth among copies of a satellite. Parts of the frame run once
/// more by hand, so that each can be measured.
class MainScreen {
public:
    explicit MainScreen(int copies) {
        Engine::Application::SetFolders({.data = folder_ / "data", .config = folder_ / "config"});
        Localization::Install();
        auto& missions = Sky::MissionDataProvider::Instance().AllMissions();
        const auto stereo = std::ranges::find(missions, 200604701, &Sky::MissionData::id);
        // Copied by value before the loop, because push_back may move the list's storage and leave
        // the iterator dangling. The list is complete before the scene is loaded.
        Sky::MissionData copy = *stereo;  // It flies round the Sun for ever.
        for (int i = 0; i < copies; ++i) {
            copy.id = FirstCopy + i;
            missions.push_back(copy);
        }
        Engine::Scenes::Load("Main");
        runtime_.Step();
        SkyCore::BreakInitialFlight();
        SkyCore::selection->SetSelectedObject(Sky::Objects::earth());
        Step(600);
        screen = Node::FindFirst<InterfaceScript>();
        captions = Node::FindFirst<CaptionsScript>();
    }

    void Step(int frames) {
        while (frames-- > 0)
            runtime_.Step();
    }

    /// Lets the copies stand side by side, and nothing move any more.
    void SpreadCopies(int copies) {
        // With SkyCore switched off, the positions set by hand below are not overwritten by the
        // next frame.
        SkyCore::Instance->SetEnabled(false);
        SkyViewerScript& viewer = *SkyCore::skyViewer;
        // The smallest square grid that holds all copies: 50 need 8 columns, 200 need 15 and 1000
        // need 32.
        const int columns = static_cast<int>(std::ceil(std::sqrt(copies)));
        // Nearer than the camera's own distance, so the copies stand in front of what it looks at.
        const double distance = 0.7 * viewer.cameraManager->CameraDistance();
        for (Sky::MissionSolarObject* mission : Sky::Objects::Instance().missionObjects) {
            const int i = mission->id - FirstCopy;
            if (i < 0 || i >= copies)
                continue;
            // Gives the middle of cell n, between -0.5 and 0.5: with 8 columns, n = 0 gives
            // -0.4375 and n = 7 gives 0.4375. Tan() scales this to the view, and as every way has
            // a depth of 1, the copies lie in one plane.
            const auto place = [&](int n) { return (n + 0.5) / columns - 0.5; };
            const MathLib::Vector3D way(place(i % columns) * viewer.Tan(),
                                        place(i / columns) * viewer.Tan(), 1);
            mission->position = viewer.Position() + viewer.Rotation() * (way * distance);
        }
        Step(100);
    }

    Engine::Ref<InterfaceScript> screen;
    Engine::Ref<CaptionsScript> captions;

private:
    static Engine::Options Fixed() {
        Engine::Options options;
        options.frameTime = 0.02;
        options.offline = true;
        options.size = {1280, 720};
        return options;
    }

    const TemporaryFolder folder_;
    Engine::Runtime runtime_{Fixed()};
};

/// Means over some frames, the first call in each.
struct Figures {
    // Allocations are a mean too, and so need not be whole: 500 in 200 frames give 2.5.
    double microseconds = 0, allocations = 0;
};

Figures PerFrame(MainScreen& scene, const std::function<void()>& part) {
    using Clock = std::chrono::steady_clock;
    constexpr int Frames = 200;
    Figures sum;
    for (int i = 0; i < Frames; ++i) {
        scene.Step(1);
        // The count is read outside the two clock readings, so reading it adds nothing to the
        // time.
        const size_t before = Benchmark::Allocations();
        const auto start = Clock::now();
        part();
        sum.microseconds += std::chrono::duration<double, std::micro>(Clock::now() - start).count();
        sum.allocations += static_cast<double>(Benchmark::Allocations() - before);
    }
    return {sum.microseconds / Frames, sum.allocations / Frames};
}

void MeasureFrame() {
    MainScreen scene(0);
    KelvaraTimeManager::Instance().SetProgress(0);  // The clock's texts would change all the time.
    InterfaceScript& screen = *scene.screen;
    const std::pair<const char*, std::function<void()>> parts[] = {
        {"input",
         [] {
             Interface::MouseManager::Update();
             Interface::HardwareInputManager::Update();
         }},
        {"layout", [&] { screen.Layout(nullptr); }},
        {"visibility", [&] { screen.UpdateVisibility(true); }},
        {"all of the screen", [&] { screen.OnFrame(); }},
        {"labels", [&] { scene.captions->OnFrame(); }}};
    fmt::print("{:<24}{:>14}{:>14}{:>14}{:>14}\n", "", "shown µs", "allocations", "hidden µs",
               "allocations");
    for (const auto& [name, part] : parts) {
        fmt::print("{:<24}", name);
        // Both states are measured for one part before the next part begins. Fifty frames, or one
        // second, pass after each switch, so that the change itself stays out of the figures.
        for (const bool isShown : {true, false}) {
            screen.IsInterfaceVisible = isShown;
            scene.Step(50);
            const Figures figures = PerFrame(scene, part);
            fmt::print("{:>14.1f}{:>14.1f}", figures.microseconds, figures.allocations);
        }
        fmt::print("\n");
    }
}

void MeasureLabels() {
    fmt::print("\n{:<24}{:>14}{:>14}{:>14}\n", "spacecraft in view", "labels", "µs", "allocations");
    for (const int count : {50, 200, 1000}) {
        MainScreen scene(count);
        scene.SpreadCopies(count);
        // Without this, the captions would also run inside scene.Step, and the call by hand would
        // be the second in its frame.
        scene.captions->SetEnabled(false);
        const Figures figures = PerFrame(scene, [&] { scene.captions->OnFrame(); });
        fmt::print("{:<24}{:>14}{:>14.1f}{:>14.1f}\n", count, scene.captions->Labels().size(),
                   figures.microseconds, figures.allocations);
    }
}

void MeasureDrums() {
    MainScreen scene(0);
    scene.screen->panelManager->Open("CalendarView");
    scene.Step(50);
    auto& calendar = *Node::FindFirst<CalendarView>();
    calendar.PresentWithoutAnimation(*calendar.GetCalendarSubview<CalendarTimePickView>());
    scene.Step(50);
    DrumTimePicker& picker = *Node::FindFirst<DrumTimePicker>();
    const auto run = [&] {
        for (TextDrum* drum : {picker.Year.Get(), picker.Month.Get(), picker.Day.Get()})
            drum->OnFrame();
    };
    const Figures rest = PerFrame(scene, run);
    int year = picker.Year->CurrentIndex();
    const Figures turning = PerFrame(scene, [&] {
        // The index goes up by one in each of the 200 frames, so the drum is given no time to
        // rest. Setting it is part of the measured time.
        picker.Year->SetCurrentIndex(++year);
        run();
    });
    fmt::print(
        "\nthree drums at rest: {:.1f} µs, {:.1f} allocations; a new year in each frame: "
        "{:.1f} µs, {:.1f}\n",
        rest.microseconds, rest.allocations, turning.microseconds, turning.allocations);
}

void MeasureTables() {
    const TemporaryFolder folder;
    Engine::Application::SetFolders({.data = folder / "data", .config = folder / "config"});
    const Engine::Runtime runtime{Engine::Options()};
    const double time = Benchmark::MicrosecondsPerCall([](int i) {
        // Even calls take German and odd ones Japanese, so no call asks for the same language as
        // the one before.
        Localization::SetActiveLanguage(i % 2 ? "ja" : "de");
        for (const char* table : {"main", "common", "name", "comment", "info", "store"})
            Localization::GetTranslations(table);
    });
    fmt::print("all texts of one language: {:.1f} ms\n", time / 1000);
}

const Benchmark::Group Group("mainscreen", "the main screen's frame, labels, drums, texts", [] {
    MeasureFrame();
    MeasureLabels();
    MeasureDrums();
    MeasureTables();
});

}  // namespace
