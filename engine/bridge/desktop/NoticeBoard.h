#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <vector>

#include "engine/bridge/desktop/DesktopBus.h"
#include "engine/bridge/desktop/ScheduledNotices.h"

namespace Engine::Desktop {

/// Shows notices through the desktop's service for them, and hears when the person clicks one.
/// Any thread.
class NoticeBoard {
public:
    explicit NoticeBoard(std::shared_ptr<DesktopBus> bus);
    ~NoticeBoard();

    /// Whether there is a service, or would be as soon as it is asked.
    bool Here() const { return service_->Here(); }

    /// Returns at once.
    void Show(const Notice& notice);
    /// Notices that the service surely hasn't seen, since their `Show`.
    std::vector<Notice> TakeRefused();

    /// The payload of a notice that was clicked; waits for one.
    std::optional<std::string> AwaitClick(const std::stop_token& ending,
                                          std::chrono::milliseconds longest);
    /// Whether something is open that may be clicked, or isn't answered yet.
    bool IsBusy() const;

private:
    struct State;

    std::shared_ptr<DesktopBus> bus_;
    std::shared_ptr<State> state_;  // shared with answers that are still to come
    std::shared_ptr<const DesktopBus::Presence> service_;
    std::vector<DesktopBus::Listener> listeners_;
};

}  // namespace Engine::Desktop
