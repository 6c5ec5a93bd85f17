#include <utility>

#include "engine/bridge/desktop/DesktopServices.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "sky/model/database/ObjectsDB.h"
#include "ui/texts/Localization.h"

namespace {

Engine::Desktop::MenuTexts TextsOfMenu() {
    using Corvane::Localization::FindInAllLanguages;
    Engine::Desktop::MenuTexts texts{{},
                                     FindInAllLanguages("PROGRAM_COMMENT"),
                                     {{"Search", FindInAllLanguages("SEARCH")},
                                      {"Sun", FindInAllLanguages("name_Sun", "name")},
                                      {"Earth", FindInAllLanguages("name_Earth", "name")}}};
    for (const auto& [language, comment] : texts.comment)
        texts.name[language] = Engine::Application::ProductName();
    return texts;
}

}  // namespace

int main(int argc, char** argv) {
    Engine::Options options = Engine::ParseOptions(argc, argv);
    // A scene's texts are looked up when it is made, so none is made before they are there.
    if (!options.scene.empty())
        options.settings.emplace_back("StartScene", std::exchange(options.scene, {}));
    Engine::Desktop::DesktopServices desktop(options);
    if (desktop.IsHandedOver()) {
        Engine::Log::Info("The program runs already, and comes to the front");
        return 0;
    }
    Corvane::Sky::ObjectsDB::KeepCopy(true);
    Engine::Runtime runtime(options);
    Corvane::Localization::Install();
    desktop.Install(TextsOfMenu);
    const int exitCode = runtime.Run();
    desktop.Leave();
    return exitCode;
}
