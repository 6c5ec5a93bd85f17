#pragma once

#include <thread>

#include "engine/bridge/Notifications.h"
#include "engine/bridge/desktop/DesktopNotices.h"

namespace Engine::Desktop {

/// Notifications that the desktop shows, also while the program isn't running. Only for the
/// person's one program, since it keeps their list of planned ones.
class DesktopNotifications : public Android::LocalNotifications {
public:
    explicit DesktopNotifications(std::shared_ptr<DesktopBus> bus);

    bool AreEnabled() override;
    bool Schedule(int id, const DateTime& localTime, const std::string& title,
                  const std::string& text, const std::string& payload,
                  const std::string& sound) override;
    bool Cancel(int id) override;

private:
    bool Change(int id, std::optional<Notice> notice);
    void ApplyChanges();
    void Work(const std::stop_token& ending);

    std::shared_ptr<DesktopBus> bus_;
    DesktopNotices notices_;
    std::mutex mutex_;
    ScheduledNotices::Changes changes_;
    std::jthread thread_;  // Files and waiting are its business, so that no frame is held up.
};

}  // namespace Engine::Desktop
