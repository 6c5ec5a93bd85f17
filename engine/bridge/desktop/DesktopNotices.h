#pragma once

#include <chrono>

#include "engine/bridge/desktop/NoticeBoard.h"
#include "engine/bridge/desktop/NoticeTimer.h"
#include "engine/bridge/desktop/ScheduledNotices.h"

namespace Engine::Desktop {

/// The person's notices: planned ones lie in a list, due ones are shown. The program sees to them
/// while it runs, and `kelvara2-notify` at other times. One thread.
class DesktopNotices {
public:
    DesktopNotices(const std::shared_ptr<DesktopBus>& bus, const std::filesystem::path& list)
        : board(bus), list_(list), timer_(bus, list) {}

    void Apply(const ScheduledNotices::Changes& changes);
    void ShowDue();
    /// Those that the desktop didn't take come again later, perhaps in another run.
    void KeepRefused();
    /// Whether something is due that can't be shown yet.
    bool HasDue() const;

    NoticeBoard board;

private:
    ScheduledNotices list_;
    NoticeTimer timer_;
    std::chrono::steady_clock::time_point nextTry_;
};

}  // namespace Engine::Desktop
