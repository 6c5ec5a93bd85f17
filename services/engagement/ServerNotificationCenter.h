#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/JsonForward.h"

namespace Corvane::Service {

/// Messages that the maker puts on a server, each for certain places of the program and after some
/// visits there. Each is shown once, and only one in a run. Nothing in this program makes one of
/// these; without an address it asks nothing. Main thread.
class ServerNotificationCenter {
public:
    /// Shows a message; `answer` takes the name of the pressed button.
    using NotificationAction = std::function<void(
        const std::string& place, const std::string& title, const std::string& text,
        const std::string& okTitle, const std::string& cancelTitle,
        std::function<void(const std::string& button)> answer)>;

    ServerNotificationCenter(std::string applicationIdentifier, std::string serverURL);
    ~ServerNotificationCenter();

    /// Somebody is at this place. True: a message is shown.
    bool TryShowAlert(const std::string& identifier, const NotificationAction& handler);

private:
    struct Notification;

    void LoadAlreadySeenNotifications();
    void UpdateAlreadySeenNotifications(const std::string& identifier);
    void LoadNotifications();
    void SaveNotifications() const;
    void RequestNotifications();
    void DownloadNotification(const std::string& identifier);
    /// None for a message that isn't for this device, or not any more.
    std::optional<Notification> ParseNotification(const Json& message) const;
    bool IsKnown(const std::string& identifier) const;
    void Answer(const std::string& identifier, const std::string& button);

    std::string applicationIdentifier_, serverURL_;
    std::vector<std::string> alreadySeenNotifications_;
    std::vector<Notification> notifications_;
    bool alreadyShow_ = false;                         // Somebody answered one in this run.
    std::shared_ptr<ServerNotificationCenter*> self_;  // Answers come late: they hold it weakly.
};

}  // namespace Corvane::Service
