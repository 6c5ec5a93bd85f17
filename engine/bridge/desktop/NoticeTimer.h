#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "engine/bridge/desktop/DesktopBus.h"
#include "engine/culture/DateTime.h"

namespace Engine::Desktop {

/// Has the person's systemd start `kelvara2-notify` for a list of notices, also while the program
/// isn't running, and as soon as they come back if a time has passed meanwhile. It waits for
/// systemd: nothing for the main thread.
class NoticeTimer {
public:
    NoticeTimer(std::shared_ptr<DesktopBus> session, std::filesystem::path list)
        : session_(std::move(session)), list_(std::move(list)) {}

    /// Replaces all earlier times. Without any, nothing of the timer stays.
    void Set(const std::vector<DateTime>& times);

private:
    /// Why nobody wakes.
    void TellOnce(const std::string& reason);

    std::shared_ptr<DesktopBus> session_;
    std::filesystem::path list_;
    bool hasTold_ = false;
};

}  // namespace Engine::Desktop
