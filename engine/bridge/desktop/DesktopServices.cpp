#include "engine/bridge/desktop/DesktopServices.h"

#include "engine/bridge/Bridge.h"
#include "engine/bridge/desktop/DesktopNotifications.h"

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
    Bridge::Current().Install<Android::LocalNotifications>(
        std::make_shared<DesktopNotifications>(session_));
}

}  // namespace Engine::Desktop
