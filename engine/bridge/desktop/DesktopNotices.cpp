#include "engine/bridge/desktop/DesktopNotices.h"

namespace Engine::Desktop {

namespace {

/// As systemd sees it: the person may set it, and it goes on while the computer sleeps.
DateTime Now() {
    return DateTime::From(std::chrono::system_clock::now());
}

}  // namespace

void DesktopNotices::Apply(const ScheduledNotices::Changes& changes) {
    list_.Apply(changes);
    timer_.Set(list_.Times());
}

void DesktopNotices::ShowDue() {
    KeepRefused();
    if (!board.Here() || std::chrono::steady_clock::now() < nextTry_)
        return;
    const DateTime now = Now();
    const std::vector<Notice> due = list_.TakeDue(now);
    for (const Notice& notice : due)
        if (now - notice.time < std::chrono::days(1))  // Nobody wants last week's eclipse.
            board.Show(notice);
    if (!due.empty() && list_.Times().empty())
        timer_.Set({});
}

void DesktopNotices::KeepRefused() {
    const std::vector<Notice> refused = board.TakeRefused();
    if (refused.empty())
        return;
    list_.PutBack(refused);
    nextTry_ = std::chrono::steady_clock::now() + std::chrono::seconds(10);
}

bool DesktopNotices::HasDue() const {
    return std::ranges::any_of(list_.Times(), [](const DateTime& time) { return time <= Now(); });
}

}  // namespace Engine::Desktop
