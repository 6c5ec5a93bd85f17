/*
 * Holds payloads back until `Init` says that somebody listens, then raises them in the order they
 * came. Flag and list change under one lock, so a payload is either stored in time for `Init` or
 * raised directly.
 */
#include "engine/bridge/Notifications.h"

namespace Engine::Android {

void LocalNotifications::Init() {
    std::vector<std::string> early;
    {
        const std::scoped_lock lock(mutex_);
        isHeard_ = true;
        early.swap(early_);
    }
    // Raised without the lock, so a listener may call `Open` itself.
    for (const std::string& payload : early)
        Clicked.Raise(payload);
}

void LocalNotifications::Open(const std::string& payload) {
    {
        const std::scoped_lock lock(mutex_);
        if (!isHeard_) {
            early_.push_back(payload);
            return;
        }
    }
    Clicked.Raise(payload);
}

}  // namespace Engine::Android
