/*
 * Receives notifications and shortcuts and passes them to LaunchLinks or straight to the main
 * screen. A start step adds the component, and InitExternalLaunch first subscribes, then takes
 * what the desktop already holds. Local notifications lead to a calendar event, remote ones to an
 * object, a date or news, shortcuts to the search, the Sun or the Earth. A shortcut that was there
 * at the start is parked in a text kept for the run and acted on at the end of that method; later
 * ones come through ExternalActivity. A LaunchLinks has to exist by then, since the handlers use
 * LaunchLinks::Current() without a check.
 */
#include "app/screens/main_screen/LaunchMessages.h"

#include <utility>

#include "app/calendar/CalendarProvider.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "app/screens/main_screen/LaunchLinks.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/threads/Dispatcher.h"
#include "services/engagement/ExternalActivity.h"
#include "services/engagement/NotificationScript.h"

namespace Corvane::Kelvara2 {

using Engine::Bridge;
using Engine::Log::Info;

ENGINE_REGISTER(Corvane::Kelvara2::LaunchMessages, "Corvane.Kelvara2.LaunchMessages")
void LaunchMessages::Describe(Engine::ClassBuilder<LaunchMessages>&) {}

namespace {

// Holds at most one shortcut: OnShortcutBroadcastCall overwrites it and CheckShortcutBroadcast
// empties it.
std::string& ShortcutBroadcastCallType() {
    static auto& type = Engine::Application::PerRun<std::string>();
    return type;
}

void LogEvent(const std::string& action, const std::string& label = "", bool useScreen = false) {
    LaterServices::Current().LogEvent("External", action, label, useScreen);
}

/// Services send ids as numbers or as texts.
int64_t IdOf(const Json& value) {
    // 6 and "6" both give 6. A text that doesn't start with a number, or a value such as an
    // object, throws; RemotePushAccepted catches that.
    return value.is_string() ? std::stoll(value.get<std::string>()) : value.get<int64_t>();
}

std::string TakeShortcut() {
    return Bridge::Current().Activity().TakeShortcut();
}

void TakeNotice() {
    const std::string payload = Bridge::Current().Activity().TakeNotification();
    if (!payload.empty())
        Bridge::Current().LocalNotifications().Open(payload);
}

void RequestNotificationPermission(InterfaceScript&) {
    NotificationScript& notices = *NotificationScript::Instance();
    if (!notices.IsRegisteredNotifications())
        notices.RegisterForNotifications();
}

[[maybe_unused]] const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    MainScreenParts::Current().StartSteps[MainScreenParts::Notifications] =
        RequestNotificationPermission;
    MainScreenParts::Current().StartSteps[MainScreenParts::LaunchMessages] =
        [](InterfaceScript& screen) {
            // Adds without looking for an existing component, so the step should run once for a
            // screen; a second one would handle each message again.
            screen.GetNode()->Add<LaunchMessages>()->InitExternalLaunch();
        };
    SceneLinks::Current().SubscribeShortcuts = [](std::function<void(std::string)> action) {
        // The caller gets nothing back that it could hold, so the subscription is kept here for
        // the run.
        static auto& kept = Engine::Application::PerRun<std::vector<Engine::Subscription>>();
        using Type = ExternalActivity::Type;
        kept.push_back(ExternalActivity::Instance()->Subscribe(Type::Shortcut, std::move(action)));
    };
});

}  // namespace

void LaunchMessages::OnCreate() {
    screen_ = GetNode()->Get<InterfaceScript>();
}

void LaunchMessages::InitExternalLaunch() {
    // Subscribing comes before FollowDesktop, so the handlers are in place when a waiting notice
    // is opened there. CheckShortcutBroadcast comes after it, because FollowDesktop parks the
    // shortcut that the check picks up.
    subscriptions_.push_back(ExternalActivity::Instance()->Subscribe(
        ExternalActivity::Type::Shortcut,
        [this](const std::string& type) { OnShortcutCall(type); }));
    NotificationScript& notices = *NotificationScript::Instance();
    subscriptions_.push_back(notices.OnLocalNotificationReceived(
        [this](auto&, const NotificationEventArgs& args) { LocalPushAccepted(args); }));
    subscriptions_.push_back(notices.OnRemoteNotificationReceived(
        [this](auto&, const NotificationEventArgs& args) { RemotePushAccepted(args); }));
    FollowDesktop();
    CheckShortcutBroadcast();
}

/// What opened the program is there already; later the desktop says when there is more.
void LaunchMessages::FollowDesktop() {
    // The work is handed to the Dispatcher and not done inside the event. Neither lambda captures
    // anything, so they don't depend on this component. The type is wrapped as {"type": ...}
    // because OnShortcutHandler is given JSON text.
    subscriptions_.push_back(Bridge::Current().Activity().Opened.Add([] {
        Dispatcher::Add([] {
            TakeNotice();
            if (const std::string type = TakeShortcut(); !type.empty())
                ExternalActivity::OnShortcutHandler(Json{{"type", type}}.dump());
        });
    }));
    TakeNotice();
    // Only parked here, not acted on; InitExternalLaunch picks it up as its last step.
    if (const std::string type = TakeShortcut(); !type.empty())
        OnShortcutBroadcastCall(type);
}

// --- Messages ---

void LaunchMessages::LocalPushAccepted(const NotificationEventArgs& args) {
    LogEvent("LocalPush - Call");
    Info("LocalPushAccepted: " + args.Json);
    const std::string eventId =
        args.dict.is_object() ? TextOrEmpty(args.dict, CalendarProvider::CalendarEventIDKey) : "";
    if (eventId.empty())
        return;
    // Comes before OpenCalendar, which may wait for the end of the flight: news waiting for the
    // same moment then find externalLaunch set and stay closed.
    LaunchLinks::Current()->BeginExternalLaunch();
    LogEvent("LocalPush", eventId);
    LaunchLinks::Current()->OpenCalendar(eventId);
}

void LaunchMessages::RemotePushAccepted(const NotificationEventArgs& args) {
    LogEvent("RemotePush - Call");
    Info("RemotePushAccepted: " + args.Json);
    if (!args.dict.is_object())
        return;
    for (const auto& [name, value] : args.dict.items())
        Info(fmt::format("OnPushAccepted: Key = {}, Value = {} of type {}", name,
                         NotificationEventArgs::FromValues(value).Json, value.type_name()));
    if (const std::string id = TextOrEmpty(args.dict, "pushID"); !id.empty())
        LogEvent("RemotePushID", id, true);
    try {
        // A message may name both an object and news. The selection has to come first, since it
        // closes all panels and would take the news with them. If its ids can't be read, the
        // exception skips the news as well.
        SelectByMessage(args.dict);
        if (args.dict.contains("newsId")) {
            LaunchLinks::Current()->BeginExternalLaunch();
            LaunchLinks::Current()->OpenNewsFeed(TextOrEmpty(args.dict, "newsId"));
        }
    } catch (const std::exception& exception) {
        Info(std::string("OnPushAccepted.Can't parse push data: ") + exception.what());
    }
}

void LaunchMessages::SelectByMessage(const Json& message) {
    // The two ids count only as a pair; a typeID alone is ignored. A message with nothing but a jd
    // passes 0 and 0, which applies the date to the current selection.
    const bool hasObject = message.contains("typeID") && message.contains("objectID");
    if (!hasObject && !message.contains("jd"))
        return;
    const int64_t typeID = hasObject ? IdOf(message["typeID"]) : 0;
    const int64_t objectID = hasObject ? IdOf(message["objectID"]) : 0;
    const double jd = message.value("jd", 0.0);
    // Only after the ids and the date have been read, so a message that can't be parsed closes no
    // alert and doesn't hold back the news.
    LaunchLinks::Current()->BeginExternalLaunch();
    LaunchLinks::Current()->SelectObjectFromExternal(typeID, objectID, jd, "Push");
    LogEvent("RemotePush", std::to_string(typeID) + "-" + std::to_string(objectID));
}

// --- Shortcuts ---

void LaunchMessages::OnShortcutBroadcastCall(const std::string& type) {
    ShortcutBroadcastCallType() = type;
}

void LaunchMessages::CheckShortcutBroadcast() {
    // The exchange empties the slot before the shortcut is acted on, so it can't be handled a
    // second time.
    if (const std::string type = std::exchange(ShortcutBroadcastCallType(), ""); !type.empty())
        OnShortcutCall(type);
}

void LaunchMessages::OnShortcutCall(const std::string& type) {
    if (type.empty())
        return Engine::Log::Error("NotificationScript.OnShortcutCall: can't parse type");
    Info("InterfaceScript.OnShortcutCall: " + type);
    // A type has to begin with the program's own bundle id; after that only its ending counts, so
    // the id followed by ".Sun" selects the Sun. An ending that isn't known does nothing further,
    // but has already begun an external launch.
    if (!type.starts_with(Engine::Application::BundleId()))
        return;
    LaunchLinks::Current()->BeginExternalLaunch();
    if (type.ends_with("Search")) {
        // The search ends the flight at the start, which would leave people far from all worlds.
        if (SkyCore::Instance->InitialFlight())
            SkyCore::Instance->SelectSun();
        return screen_->OpenSearch();
    }
    const bool isSun = type.ends_with("Sun");
    if (!isSun && !type.ends_with("Earth"))
        return;
    SkyCore::BreakInitialFlight();
    screen_->CloseAll();  // A panel may cover the whole window.
    if (isSun)
        SkyCore::Instance->SelectSun();
    else
        SkyCore::Instance->SelectEarth();
}

}  // namespace Corvane::Kelvara2
