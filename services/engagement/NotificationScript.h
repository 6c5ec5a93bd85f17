#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/bridge/Notifications.h"
#include "engine/core/Event.h"
#include "engine/culture/DateTime.h"
#include "foundation/threads/Singleton.h"
#include "services/engagement/LocalNotification.h"
#include "services/engagement/NotificationEventArgs.h"

namespace Corvane {

/// The one place where the program meets the device's notifications: it plans its own, and hands on
/// what people opened. Planned ones outlive the run. Main thread.
class NotificationScript : public Singleton<NotificationScript> {
    ENGINE_CLASS(NotificationScript)

public:
    using LocalNotification = Corvane::LocalNotification;
    using Received =
        std::function<void(NotificationScript& sender, const NotificationEventArgs& args)>;

    /// How Julian dates become UTC; set by the start-up.
    static std::function<Engine::DateTime(double jd)>& ConvertJDToUTC();

    // --- Notices at a set time ---

    /// Those whose id is known already are left alone. What the device doesn't take isn't
    /// scheduled.
    void ScheduleLocalNotifications(std::vector<LocalNotification> notifications);
    /// One that the device can't cancel now stays known, so that a later run can.
    void CancelLocalNotifications(const std::vector<LocalNotification>& notifications);
    /// By their ids.
    std::vector<LocalNotification> ScheduledLocalNotifications();
    /// Null when there is none. Valid until the next change.
    const LocalNotification* GetScheduledLocalNotification(int id);

    // --- What people opened ---

    /// What came while nobody listened is handed over one at a time: the oldest now, the next one
    /// when another comes.
    [[nodiscard]] Engine::Subscription OnLocalNotificationReceived(Received handler);
    /// The same for messages of a server.
    [[nodiscard]] Engine::Subscription OnRemoteNotificationReceived(Received handler);
    /// These may come before there is an instance.
    static void OnLocalPushAccepted(const std::string& userInfo);
    static void OnRemotePushAccepted(const Json& values);

    // --- Permission ---

    /// Joins the device's services, once in a run.
    void RegisterForNotifications();
    /// Whether the device shows notifications: asked once, and again after each pause.
    bool IsRegisteredNotifications();
    bool IsAskedForRegistration() const { return true; }
    void SetIsAskedForRegistration(bool value);
    Engine::Event<> OnRegisterNotificationStateChanged;

    void OnCreate() override;
    void OnEnable() override;
    void OnPause(bool paused) override;

private:
    using Handlers = Engine::Event<NotificationScript&, const NotificationEventArgs&>;
    using Pool = std::deque<NotificationEventArgs>;
    struct Pools {
        Pool local;
        Pool remote;
    };

    static Pools& Waiting();
    static void Accept(Pool& pool, NotificationEventArgs args, Handlers NotificationScript::*to);
    void Resend(Pool& pool, Handlers& handlers);

    using Scheduled = std::map<int, LocalNotification>;
    Scheduled& LocalNotifications();
    int NextLocalNotificationId();
    void SaveLocalNotifications();

    void UpdateRegisterNotifications();
    Engine::Routine AwaitPermission();
    void InitCloudMessaging();
    void TokenReceived(const std::string& token);
    void MessageReceived(const Engine::Android::PushMessage& message);
    /// False for one that has just been passed on.
    bool IsNew(const std::string& id);

    Handlers localNotificationReceived_;
    Handlers remoteNotificationReceived_;
    std::optional<Scheduled> idToLocalNotification_;  // none before they are needed
    bool isRegisterFunctionCalled_ = false;
    std::optional<bool> isRegisteredNotifications_;
    std::string lastNotificationId_;
    Engine::Subscription clicked_;
    Engine::Subscription token_;
    Engine::Subscription message_;
};

}  // namespace Corvane
