#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "foundation/threads/Singleton.h"

namespace Corvane {

/// Hears when a desktop's menu, its search or another device opens the program at some place. Main
/// thread.
class ExternalActivity : public Singleton<ExternalActivity> {
    ENGINE_CLASS(ExternalActivity)
public:
    enum class Type : int32_t { Shortcut = 0, Spotlight = 1, UserActivity = 2 };

    /// `action` gets a shortcut's type, and of the others all they say.
    [[nodiscard]] Engine::Subscription Subscribe(Type type,
                                                 std::function<void(std::string)> action);

    /// For the device. Dropped when nobody has subscribed yet.
    static void OnShortcutHandler(const std::string& userInfo);
    static void OnSpotlightHandler(const std::string& userInfo);
    static void OnUserActivityHandler(const std::string& userInfo);

private:
    void ShortcutCallAccepted(const std::string& userInfo);

    Engine::Event<std::string> onShortcut_, onSpotlight_, onUserActivity_;
};

}  // namespace Corvane
