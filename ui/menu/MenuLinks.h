#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Event.h"

namespace Corvane::Interface::Menu {

/// What rows of the menu need of areas that stand on `ui/`. Those install the real functions each
/// time the layer starts; its end brings these defaults back. Main thread.
struct MenuLinks {
    /// One of our other programs.
    struct App {
        std::string Title;
        std::string IconName;  // Template below "Menu/Icons/"
        std::string Name;
    };

    /// Plans the notices of events anew; `force` also when nothing seems to have changed.
    std::function<void(bool on, bool force)> UpdateCalendarNotifications = [](bool, bool) {};

    std::function<int()> UnreadNews = [] { return 0; };
    Engine::Event<int> UnreadNewsChanged;
    std::function<void()> OpenNews = [] {};

    /// By its place among those that this machine doesn't have; none past the last.
    std::function<std::optional<App>(int index)> OurApp = [](int) { return std::nullopt; };

    static MenuLinks& Current();
};

}  // namespace Corvane::Interface::Menu
