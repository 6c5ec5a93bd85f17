/*
 * Measures the search of the main scene: making and opening its panel, filing rows into the index,
 * queries, scrolling a list, and also the layout of the licences page. The index is one shared
 * instance, which MeasureFiling fills and MeasureQueries reads, so these two have to keep their
 * order. The group at the end sets up folders, runtime and scene, and steps frames between the
 * parts so that one does not spill into the next.
 */
#include <fmt/format.h>

#include "app/core/scene/SkyCore.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/assets/Scenes.h"
#include "engine/gui/WebPage.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "ui/search/SearchView.h"
#include "ui/texts/Localization.h"

using namespace Corvane;
using namespace Corvane::Interface;
using Kelvara2::InterfaceScript;

namespace {

// The second call files what the first has left over, so the two times together are the cost of
// the whole index. The size of the trie is read after both.
void MeasureFiling() {
    SearchIndex& index = SearchIndex::Instance();
    fmt::print("filing 100 rows: {:.2f} ms, ",
               Benchmark::Milliseconds([&] { index.UpdateIndex(100); }));
    fmt::print("all others: {:.1f} ms\n", Benchmark::Milliseconds([&] { index.UpdateIndex(); }));
    fmt::print("trie: {} nodes, {:.1f} MB\n", index.NodeCount(), double(index.Memory()) / 1e6);
}

// Expects a filled index. The texts go from one letter to five, as if someone were typing, and end
// with a digit.
void MeasureQueries() {
    fmt::print("\n{:<12}{:>8}{:>12}\n", "query", "rows", "µs");
    for (const char* text : {"j", "ju", "jupit", "1"}) {
        // New for each query but reused by its repeated calls, so the number printed is what
        // stands there after the last call.
        SearchRows rows;
        const double time = Benchmark::MicrosecondsPerCall(
            [&](int) { SearchIndex::Instance().FindExactSubsting(text, rows); });
        fmt::print("{:<12}{:>8}{:>12.0f}\n", text, rows.size(), time);
    }
}

/// The interface's part of a frame, at rest and while the stars fly past.
void MeasureScrolling(Engine::Runtime& runtime, InterfaceScript& screen, SearchView& view) {
    // At 20 points a frame the 300 frames reach position 5,980, and at 200 they reach 59,800.
    constexpr int Frames = 300;
    fmt::print("\n{:<12}{:>12}\n", "star list", "µs a frame");
    for (const float speed : {0.f, 20.f, 200.f}) {
        double time = 0;
        for (int i = 0; i < Frames; ++i) {
            // The step and the change of position stay outside the clock, and only the layout is
            // added up.
            runtime.Step();
            view.CurrentList().ScrollToPos(speed * float(i), false, false);
            time += Benchmark::Milliseconds([&] { screen.Layout(nullptr); });
        }
        fmt::print("{:<12}{:>12.0f}\n", speed == 0 ? "at rest" : fmt::format("{} points", speed),
                   time * 1000 / Frames);
    }
}

void MeasureLicences() {
    const auto file = Engine::Application::PackagedDataPath() / "HTML/licences.html";
    // The second argument gives the page its own address, from which relative links can be
    // resolved.
    Engine::WebPage page(Engine::Files::Read(file), "file://" + file.string());
    page.SetSize(400, 640, 1);
    // Both updates are inside the clock; the size was set before, so the text is laid out once for
    // a width of 400.
    fmt::print("\nlaying out the licences: {:.1f} ms\n", Benchmark::Milliseconds([&] {
                   page.Update(0);
                   page.Update(10);  // It waits a moment for its style sheet.
               }));
}

const Benchmark::Group Group("search", "opening, filing, queries and scrolling of the search", [] {
    const TemporaryFolder folder;
    Engine::Application::SetFolders({.data = folder / "data", .config = folder / "config"});
    Engine::Options options;
    options.size = {1280, 720};
    options.frameTime = 0.02;
    options.offline = true;
    Engine::Runtime runtime(options);
    Localization::Install();
    Engine::Scenes::Load("Main");
    // One second of scene time at 0.02 s a frame, for the scene to start up.
    for (int i = 0; i < 50; ++i)
        runtime.Step();
    Kelvara2::SkyCore::BreakInitialFlight();
    auto& screen = *Engine::Node::FindFirst<Kelvara2::InterfaceScript>();
    // Set inside the timed lambda and needed again for the tabs below. The cast gives null if the
    // panel is of another type.
    SearchView* view = nullptr;
    fmt::print("making panel and rows: {:.1f} ms, ", Benchmark::Milliseconds([&] {
                   view =
                       dynamic_cast<SearchView*>(screen.panelManager->GetPanel("SearchView", true));
               }));
    // The panel exists by now, so this is the price of opening it alone.
    fmt::print("opening it: {:.1f} ms\n",
               Benchmark::Milliseconds([&] { screen.panelManager->Open("SearchView"); }));
    // No frame runs between the opening and the filing, so no work done in a frame can file rows
    // beforehand.
    MeasureFiling();
    MeasureQueries();
    for (int i = 0; i < 30; ++i)
        runtime.Step();
    // Shows the tab whose list the scrolling measures; the 30 frames after it let the change
    // finish first.
    view->OpenTab(view->SearchProvider()->GetTab(1), true);
    for (int i = 0; i < 30; ++i)
        runtime.Step();
    MeasureScrolling(runtime, screen, *view);
    MeasureLicences();
});

}  // namespace
