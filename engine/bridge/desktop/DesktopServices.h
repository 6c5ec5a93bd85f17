#pragma once

#include <memory>

#include "engine/bridge/desktop/DesktopBus.h"
#include "engine/runtime/Options.h"

namespace Engine::Desktop {

/// What the desktop does for the program, from its start to its end. A program without a window
/// does without, unless the setting "DesktopServices" says otherwise.
class DesktopServices {
public:
    /// Before the layer starts, and so before there is a window.
    explicit DesktopServices(const Options& options);

    /// Puts them behind the bridge of the layer that has started.
    void Install();

private:
    std::shared_ptr<DesktopBus> session_;  // null: no services
};

}  // namespace Engine::Desktop
