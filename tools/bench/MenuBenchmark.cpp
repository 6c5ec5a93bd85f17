/*
 * Times how long each page of the menu takes to open, and then a frame with that page on show. One
 * runtime, host and menu serve all pages, which are opened one after another in the same view. For
 * each, the opening is timed first and handed to print, which measures the frames and writes the
 * row.
 */
#include <fmt/format.h>

#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/device/Paths.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/menu/MenuHost.h"
#include "tools/bench/Benchmark.h"
#include "ui/menu/MenuBuilder.h"
#include "ui/menu/NewMenuView.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/UIUtils.h"

using namespace Corvane;
using Interface::Menu::NewMenuView;

namespace {

/// Each page of the program's menu, once built and then open for some frames.
void MeasurePages() {
    const TemporaryFolder folder;
    Engine::Application::SetFolders({.data = folder / "data", .config = folder / "config"});
    Engine::Options options;
    options.frameTime = 0.02;
    options.offline = true;
    options.size = {1280, 720};
    Engine::Runtime runtime(options);
    Localization::Install();
    Paths::InitEngineApplicationPaths();
    MenuHost host;
    auto& menu = *Interface::UIUtils::MakeStyled<NewMenuView>("Templates/Interface/Menu/MenuView");
    menu.Init(host, Interface::Menu::MenuBuilder::Instance(),
              Paths::StreamingAssetsPath() + "/menu.json");
    fmt::print("{:<16}{:>12}{:>18}\n", "page", "built in ms", "a frame of it, µs");
    // The opening is timed in the argument of this lambda, so the page is already open when its
    // body runs. The first layout is done before the frames are timed, and so stays out of their
    // mean.
    const auto print = [&](const char* page, double built) {
        menu.Layout(nullptr);
        const double frame = Benchmark::MicrosecondsPerCall([&](int) {
            runtime.Step();
            menu.Layout(nullptr);
        });
        fmt::print("{:<16}{:>12.1f}{:>18.0f}\n", page, built, frame);
    };
    // The time of the menu itself includes one step of the runtime; the pages below are timed for
    // OpenItem alone.
    print("MENU", Benchmark::Milliseconds([&] { menu.Open(), runtime.Step(); }));
    for (const char* page : {"SETTINGS", "HOWTO_VIEW", "HOWTO_TIME", "HOWTO_FIND", "HELP_FAQ",
                             "menuGlossary", "HELP_CREDITS"})
        print(page, Benchmark::Milliseconds([&] { menu.OpenItem(page, {}, true, true); }));
}

const Benchmark::Group Menu("menu", "building each page of the menu, and a frame of it",
                            MeasurePages);

}  // namespace
