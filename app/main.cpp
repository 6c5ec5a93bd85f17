#include <utility>

#include "engine/bridge/desktop/DesktopServices.h"
#include "engine/runtime/Runtime.h"
#include "ui/menu_search_text/Localization.h"

int main(int argc, char** argv) {
    Engine::Options options = Engine::ParseOptions(argc, argv);
    // A scene's texts are looked up when it is made, so none is made before they are there.
    if (!options.scene.empty())
        options.settings.emplace_back("StartScene", std::exchange(options.scene, {}));
    Engine::Desktop::DesktopServices desktop(options);
    Engine::Runtime runtime(options);
    desktop.Install();
    Corvane::Localization::Install();
    return runtime.Run();
}
