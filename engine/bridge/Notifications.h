#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/culture/DateTime.h"

namespace Engine::Android {

/// Notifications that the device shows at a set time. Not available here.
class LocalNotifications {
public:
    virtual ~LocalNotifications() = default;

    virtual bool AreEnabled() { return false; }
    /// `Clicked` has its listener: what was opened before is raised now.
    virtual void Init();
    /// Replaces one with the same id. False when it wasn't taken.
    virtual bool Schedule(int id, const DateTime& localTime, const std::string& title,
                          const std::string& text, const std::string& payload,
                          const std::string& sound) {
        (void)id, (void)localTime, (void)title, (void)text, (void)payload, (void)sound;
        return false;
    }
    /// False when there is no way to reach it; it may still be shown.
    virtual bool Cancel(int id) {
        (void)id;
        return false;
    }

    /// The person opened a notification, here or with the program closed. Any thread.
    void Open(const std::string& payload);
    /// Its payload. From any thread.
    Event<std::string> Clicked;

private:
    std::mutex mutex_;
    bool isHeard_ = false;
    std::vector<std::string> early_;
};

/// Messages of a push service. Not available here.
class PushService {
public:
    /// Called with the message's id and data when the person opens one. Any thread.
    using Opened = std::function<void(std::string id, std::map<std::string, std::string> data)>;

    virtual ~PushService() = default;

    virtual void Start(const std::string& appId, Opened opened) { (void)appId, (void)opened; }
};

struct PushMessage {
    std::string id;
    std::map<std::string, std::string> data;
    std::string title;
    std::string text;
    std::string badge;
};

/// Messages of the program's own servers. Not available here.
class Messaging {
public:
    virtual ~Messaging() = default;

    virtual void Subscribe(const std::string& topic) { (void)topic; }
    virtual void Unsubscribe(const std::string& topic) { (void)topic; }

    /// Both from any thread. `Token` names this device.
    Event<std::string> Token;
    Event<PushMessage> Message;
};

/// Web links that lead into the program. None come here.
class DynamicLinks {
public:
    virtual ~DynamicLinks() = default;

    /// From any thread.
    Event<std::string> Link;
};

}  // namespace Engine::Android
