#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "services/engagement/NotificationEventArgs.h"

namespace Corvane::Kelvara2 {

class InterfaceScript;

/// Drives the main screen by notices that people tap, messages of a server and shortcuts of the
/// desktop. What they open is up to `LaunchLinks` beside it.
class LaunchMessages : public Engine::Component {
    ENGINE_CLASS(LaunchMessages)
public:
    void InitExternalLaunch();

    /// A notice of the calendar opens its event.
    void LocalPushAccepted(const NotificationEventArgs& args);
    /// A message may name an object, a date and a piece of news.
    void RemotePushAccepted(const NotificationEventArgs& args);
    /// "com.corvane.kelvara2.Search", "….Sun" or "….Earth".
    void OnShortcutCall(const std::string& type);
    /// One that opened the program: it waits for the end of the start.
    static void OnShortcutBroadcastCall(const std::string& type);

    void OnCreate() override;

private:
    void FollowDesktop();
    void CheckShortcutBroadcast();
    void SelectByMessage(const Json& message);

    Engine::Ref<InterfaceScript> screen_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
