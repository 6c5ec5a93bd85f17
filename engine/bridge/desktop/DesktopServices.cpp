#include "engine/bridge/desktop/DesktopServices.h"

#include "engine/bridge/Bridge.h"
#include "engine/bridge/desktop/DesktopNotifications.h"
#include "engine/bridge/desktop/DesktopPlaces.h"
#include "engine/bridge/desktop/DesktopTextToSpeech.h"

namespace Engine::Desktop {

namespace {

bool AreWanted(const Options& options) {
    for (const auto& [name, value] : options.settings)
        if (name == "DesktopServices")
            return value != "0";
    return options.display == DisplayMode::Window;
}

}  // namespace

DesktopServices::DesktopServices(const Options& options) {
    if (AreWanted(options))
        session_ = std::make_shared<DesktopBus>(DesktopBus::Which::Session);
}

void DesktopServices::Install() {
    if (!session_)
        return;
    Bridge& bridge = Bridge::Current();
    bridge.Install<Android::LocalNotifications>(std::make_shared<DesktopNotifications>(session_));
    bridge.Install<Android::TextToSpeech>(std::make_shared<DesktopTextToSpeech>());
    bridge.Install<Android::Places>(std::make_shared<DesktopPlaces>());
}

}  // namespace Engine::Desktop
