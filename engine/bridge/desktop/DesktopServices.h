#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "engine/bridge/desktop/DesktopBus.h"
#include "engine/bridge/desktop/DesktopEntry.h"
#include "engine/bridge/desktop/OneProgram.h"
#include "engine/runtime/Options.h"

namespace Engine::Android {
class Activity;
}

namespace Engine::Desktop {

/// What the desktop does for the program, from its start to its end. A program without a window
/// does without, unless the setting "DesktopServices" says otherwise.
class DesktopServices {
public:
    /// Before the layer starts, and so before there is a window.
    explicit DesktopServices(const Options& options);
    ~DesktopServices();

    /// The person's program runs already and does what this one was started for: there is nothing
    /// left to do.
    bool IsHandedOver() const { return isHandedOver_; }

    /// True for the one program that the person has on this desktop: it hears of links and menus,
    /// and keeps their entry and the list of planned notices. A run with options or variables of
    /// its own leaves all that alone, so that developers and tests can have many at once.
    bool IsPersonsProgram() const { return isPersonsProgram_; }

    /// Puts them behind the bridge of the layer that has started. `texts` as `KeepDesktopEntry`.
    void Install(const std::function<MenuTexts()>& texts);
    /// The program is about to end.
    void Leave();

private:
    void BeOneProgram(const Launch& launch, bool hasServices);
    void Open(const Launch& launch);

    std::shared_ptr<DesktopBus> session_;  // null: no services
    bool isPersonsProgram_ = false;
    bool isHandedOver_ = false;

    std::mutex mutex_;
    Android::Activity* activity_ = nullptr;  // once there is one
    std::vector<Launch> early_;
    std::unique_ptr<OneProgram> program_;
};

}  // namespace Engine::Desktop
