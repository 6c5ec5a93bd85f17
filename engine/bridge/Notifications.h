#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/core/Event.h"
#include "engine/culture/DateTime.h"

namespace Engine::Android {

/// Notifications that the device shows at a set time. Not available here.
class LocalNotifications {
public:
    virtual ~LocalNotifications() = default;

    virtual bool AreEnabled() { return false; }
    virtual void Init() {}
    /// Replaces one with the same id. False when it wasn't taken.
    virtual bool Schedule(int id, const DateTime& localTime, const std::string& title,
                          const std::string& text, const std::string& payload,
                          const std::string& sound) {
        (void)id, (void)localTime, (void)title, (void)text, (void)payload, (void)sound;
        return false;
    }
    virtual void Cancel(int id) { (void)id; }

    /// The payload of a notification that the person opened. From any thread.
    Event<std::string> Clicked;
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
