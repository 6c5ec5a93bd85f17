/*
 * Turns links and requests from outside into actions on the main screen, and decides when news
 * open by themselves. Steps installed at the start put a LaunchLinks on the screen's node and
 * subscribe it to opened links and to news. A link is parsed into a command with parameters,
 * RunCommand picks the handler, and the handler selects, locks or opens a panel, breaking off the
 * initial flight or waiting for its end where that matters. externalLaunch is set on the way and
 * not cleared here, which holds back the news. OnCreate has to run before the rest, since the
 * handlers use screen_ without a check.
 */
#include "app/screens/main_screen/LaunchLinks.h"

#include <algorithm>

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarGeneralView.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "app/screens/main_screen/LinkParameters.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "app/screens/main_screen/NewsFeedKelvaraTune.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/StatesProvider.h"
#include "services/online/news/INewsPanel.h"
#include "services/online/news/NewsFeedFormatter.h"
#include "services/online/news/NewsFeedProvider.h"
#include "services/online/news/screens/NewsFeedDetailInfo.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "ui/menu/MenuLinks.h"
#include "ui/toolkit/alerts/AlertManager.h"

namespace Corvane::Kelvara2 {

using Engine::Log::Info;
using Service::NewsFeed::NewsFeedProvider;
using Sky::SkyObject;
namespace NewsFeedFormatter = Service::NewsFeed::NewsFeedFormatter;

ENGINE_REGISTER(Corvane::Kelvara2::LaunchLinks, "Corvane.Kelvara2.LaunchLinks")
void LaunchLinks::Describe(Engine::ClassBuilder<LaunchLinks>&) {}

namespace {

constexpr const char* NewsPanel = "NewsFeedView";

// OnCreate fills this, so Current() gives null before that, and a newer LaunchLinks takes the
// place of an older one.
Engine::Ref<LaunchLinks>& Instance() {
    static auto& instance = Engine::Application::PerRun<Engine::Ref<LaunchLinks>>();
    return instance;
}

void LogEvent(const std::string& action, const std::string& label = "") {
    LaterServices::Current().LogEvent("External", action, label, false);
}

std::string IdsOf(int64_t typeID, int64_t objectID) {
    return std::to_string(typeID) + "-" + std::to_string(objectID);
}

/// Null when there is no such object.
SkyObject* Find(int64_t typeID, int64_t objectID) {
    // A type without an entry in the map leads to null like an unknown id does, so numbers from a
    // link need no check beforehand. Within a type the search goes through the objects one by one.
    const auto& map = Sky::Objects::Instance().map;
    const auto objects = map.find(static_cast<Sky::SkyObjectType>(typeID));
    if (objects == map.end())
        return nullptr;
    const auto found = std::ranges::find_if(
        objects->second, [&](const SkyObject* object) { return object->id == objectID; });
    return found != objects->second.end() ? *found : nullptr;
}

/// "Saturn" for a link that selects it; empty for others.
std::string ButtonTitleByURL(const std::string& url) {
    // The news call this for a title while they format an item, so a malformed link has to end in
    // an empty text and not in an exception.
    try {
        const auto command = Links::Parse(url, true);
        if (!command || command->name != "select")
            return "";
        const Links::Object named = Links::ParseSelect(command->parameters);
        SkyObject* object = Find(named.typeID, named.objectID);
        return object ? object->ShortTitle() : "";
    } catch (const std::exception&) {
        return "";
    }
}

// Both start steps come through here. Whichever runs first adds the component and the other finds
// it, so the subscriptions for links and for news end up in the same object.
LaunchLinks& Of(InterfaceScript& screen) {
    LaunchLinks* links = screen.GetNode()->Get<LaunchLinks>();
    return links ? *links : *screen.GetNode()->Add<LaunchLinks>();
}

// Nothing reads this constant; its initialiser is there for the effect of registering the steps.
[[maybe_unused]] const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    MainScreenParts& parts = MainScreenParts::Current();
    parts.StartSteps[MainScreenParts::NewsFeed] = [](InterfaceScript& screen) {
        Of(screen).InitNewsFeed();
    };
    parts.StartSteps[MainScreenParts::LaunchLinks] = [](InterfaceScript& screen) {
        Of(screen).InitExternalLaunch();
    };
    // Answers false while there is no LaunchLinks. The exhibit's lock link from
    // InterfaceScript::UpdateLockedMode arrives here too.
    parts.OpenLink = [](const std::string& url) {
        LaunchLinks* links = LaunchLinks::Current();
        return links && links->OpenedByURL(url);
    };
});

}  // namespace

LaunchLinks* LaunchLinks::Current() {
    return Instance().Get();
}

void LaunchLinks::OnCreate() {
    Instance() = this;
    // The screen is looked up on the same node, so the component has to be added where an
    // InterfaceScript already stands.
    screen_ = GetNode()->Get<InterfaceScript>();
}

void LaunchLinks::InitExternalLaunch() {
    // The handler holds a Ref and not a bare `this`: a link that arrives when the component is
    // gone is answered with false.
    subscriptions_.push_back(
        OpenURLManager::Instance()->OpenedByURL([self = Engine::Ref(this)](const std::string& url) {
            return self && self->OpenedByURL(url);
        }));
}

// Without a flight the action runs at once, before this returns. Otherwise it waits for the event
// that reports the flight as no longer running, and runs once, because the subscription is dropped
// afterwards. The reset comes last, since it may destroy the lambda that is running, together with
// its captures.
void LaunchLinks::CallSyncOfAfterInitialFlight(std::function<void()> action) {
    if (!SkyCore::Instance->InitialFlight())
        return action();
    flight_ = SkyCore::Instance->InitialFlightChanged.Add([this, action](bool isRunning) {
        if (isRunning)
            return;
        action();
        flight_.Reset();
    });
}

void LaunchLinks::BeginExternalLaunch() {
    externalLaunch = true;
    screen_->alertManager->CloseOpen();
}

// --- Links ---

bool LaunchLinks::OpenedByURL(const std::string& url) {
    LogEvent("URL - Call");
    try {
        // A link that gives no command leaves everything as it was, externalLaunch included. An
        // exception from a handler also ends in false, but by then the launch has begun and alerts
        // are closed. True means only that nothing threw: an unknown command is logged and still
        // counts as handled.
        const auto command = Links::Parse(url);
        if (!command)
            return false;
        BeginExternalLaunch();
        RunCommand(command->name, command->parameters);
        LogEvent("URL", url);
        return true;
    } catch (const std::exception& exception) {
        Engine::Log::Error(std::string("OpenedByURL: can't parse url: ") + exception.what());
        return false;
    }
}

void LaunchLinks::RunCommand(const std::string& command, const std::string& parameters) {
    if (command == "select")
        SelectByURL(parameters);
    else if (command == "openCalendar")
        OpenCalendar(parameters);
    else if (command == "lock")
        LockObjectByURL(parameters);
    else if (command == "news")
        OpenNewsFeed(parameters);
    else
        Engine::Log::Error("OpenedByURL: unknown command");
}

void LaunchLinks::SelectByURL(const std::string& parameters) {
    if (parameters.empty())
        return;
    const Links::Object named = Links::ParseSelect(parameters);
    SelectObjectFromExternal(named.typeID, named.objectID, named.jd, "URL Scheme");
}

bool LaunchLinks::SelectObjectFromExternal(int64_t typeID, int64_t objectID, double jd,
                                           const std::string& source) {
    // Three zeros ask for nothing. A date alone is enough, though: with type and id 0 and a date
    // given, the date is applied to what is selected.
    if (jd == 0 && typeID == 0 && objectID == 0)
        return false;
    SkyObject* object = Find(typeID, objectID);
    Info("SelectObjectFromExternal: " + source + (object ? ": " + object->name : ""));
    LogEvent("SelectObject", IdsOf(typeID, objectID));
    // An object that isn't available counts as dealt with: the answer is true, yet the flight goes
    // on, panels stay open and the selection doesn't change.
    if (object && !LockObjectManager::IsObjectAvailable(object))
        return true;
    SkyCore::BreakInitialFlight();
    screen_->CloseAll();
    StartRoutine(SelectObjectCoroutine(object, jd));
    return true;
}

Engine::Routine LaunchLinks::SelectObjectCoroutine(SkyObject* object, double jd) {
    constexpr float PanelIsGone = 0.35f, ViewIsSettled = 0.1f;  // seconds
    // The orrery is left only for an object it can't show. The first wait gives the panels closed
    // by CloseAll time to go, the second lets the changed view settle before the date and the
    // selection follow.
    if (object && States::isOrreryMode && !SkyObjectExtensions::IsEnabledInOrrery(object)) {
        co_await Engine::Seconds(PanelIsGone);
        screen_->SetOrreryMode(false, true);
        co_await Engine::Seconds(ViewIsSettled);
    }
    // Without an object the current selection is selected again, so that the view follows it to
    // the new date. A jd of 0 means now; any other value is taken as the exact date.
    SkyObject* target = object ? object : SkyCore::selection->SelectedObject();
    (jd == 0 ? SelectTime::Now() : SelectTime::Exact(jd)).Select(target);
    co_await Engine::NextFrame();  // The flight begins where the bodies are at that date.
    if (target)
        SkyCore::selection->SetSelectedObject(target);
}

void LaunchLinks::LockObjectByURL(const std::string& parameters) {
    // Parameters that don't describe a lock are dropped without a word.
    if (const auto named = Links::ParseLock(parameters))
        LockObjectFromExternal(named->typeID, named->objectID, named->organization, "URL Scheme");
}

bool LaunchLinks::LockObjectFromExternal(int64_t typeID, int64_t objectID,
                                         const std::string& organization,
                                         const std::string& source) {
    // Only planets can be locked. This refusal and the one for an unknown id both come before
    // anything on the screen has changed.
    if (typeID != int64_t(Sky::SkyObjectType::Planet))
        return false;
    SkyObject* planet = Find(typeID, objectID);
    Info("LockObjectFromExternal: " + source + (planet ? ": " + planet->name : ""));
    LogEvent("LockObject", IdsOf(typeID, objectID));
    if (!planet)
        return false;
    // Unlike SelectObjectFromExternal, all of this happens within the call: no frame passes
    // between the date and the selection, and open panels are left alone.
    SelectTime::Now().Select(planet);
    SkyCore::BreakInitialFlight();
    SkyCore::selection->SetSelectedObject(planet);
    LockObjectManager::SetLockOrganization(organization);
    LockObjectManager::SetLockObject(planet);
    return true;
}

void LaunchLinks::OpenCalendar(const std::string& eventId) {
    Info("InterfaceScript.OpenCalendar: " + OpenURLManager::ForLog(eventId));
    // The id is captured by value, because the action may run many frames later, when the caller's
    // text is gone. The events are fetched inside for the same reason: the list is the one at the
    // end of the flight.
    CallSyncOfAfterInitialFlight([this, eventId] {
        const CalendarEvents events = CalendarProvider::Instance().GetEvents();
        const auto event = std::ranges::find_if(
            *events, [&](const auto& event) { return event->EventID() == eventId; });
        // Opened before the event is checked, so an unknown id still shows the calendar. `events`
        // has to live to the end of the lambda, as `event` points into it.
        screen_->OpenCalendar();
        if (event == events->end())
            return;
        LogEvent("OpenCalendar", eventId + ": " + (*event)->Name());
        Interface::Panel* panel = screen_->panelManager->GetPanel("CalendarView", true);
        if (auto* calendar = dynamic_cast<CalendarGeneralView*>(panel))
            calendar->ShowEventInfo(*event);
    });
}

// --- News ---

void LaunchLinks::OpenNewsFeed(const std::string& id) {
    if (!screen_->IsAvailable(NewsPanel))
        return;
    // The panel is opened first and then told which item to show. The menu and the automatic
    // opening pass an empty id, a push message passes its own.
    screen_->OpenNews();
    Interface::Panel* panel = screen_->panelManager->GetPanel(NewsPanel, true);
    if (auto* news = dynamic_cast<Service::NewsFeed::INewsPanel*>(panel))
        news->SetItemIdToOpen(id);
}

void LaunchLinks::InitNewsFeed() {
    NewsFeedProvider& news = *NewsFeedProvider::Instance();
    // A scene that begins without the start-up steps has none yet.
    if (!States::StatesProvider)
        States::StatesProvider = std::make_shared<Service::StatesProvider>();
    news.Init(States::StatesProvider);
    subscriptions_.push_back(news.OnItemsLoaded.Add([this] { OnNewsFeedUpdated(); }));
    // The panel is closed before the link is followed, so it doesn't stand over what the link
    // opens. From there the link takes the same way as one from outside and sets externalLaunch
    // too.
    subscriptions_.push_back(news.OnRedirectInternalURL.Add([this](const std::string& url) {
        screen_->panelManager->Close(NewsPanel);
        return OpenedByURL(url);
    }));
    NewsFeedFormatter::GetObjectNameByURL() = ButtonTitleByURL;
    Interface::NewsFeed::NewsFeedDetailInfo::customizer() = std::make_unique<NewsFeedKelvaraTune>();
    auto& menu = Interface::Menu::MenuLinks::Current();
    // A negative count is shown as 0, here and in the event below, so the menu gets the same
    // number by both ways.
    menu.UnreadNews = [&news] { return std::max(news.NewItemCount(), 0); };
    // The menu keeps this function on its own account, hence the Ref and the test before the call.
    menu.OpenNews = [self = Engine::Ref(this)] {
        if (self)
            self->OpenNewsFeed("");
    };
    subscriptions_.push_back(news.OnNewItemsCountChanged.Add(
        [&menu](int count) { menu.UnreadNewsChanged.Raise(std::max(count, 0)); }));
}

/// News open by themselves once, when nothing else is going on.
void LaunchLinks::OnNewsFeedUpdated() {
    // Asked twice, now and after the flight: meanwhile somebody may have opened a panel or
    // followed a link. A news panel that exists already also speaks against it.
    const auto isWanted = [this] {
        return NewsFeedProvider::Instance()->IsAnyUnseen() && screen_->IsAvailable(NewsPanel) &&
               !screen_->panelManager->GetPanel(NewsPanel, false) && !IsAnyActive();
    };
    if (isWanted())
        CallSyncOfAfterInitialFlight([this, isWanted] {
            if (isWanted())
                OpenNewsFeed("");
        });
}

bool LaunchLinks::IsAnyActive() const {
    // Panels and alerts count while they still move, so news don't open into the closing of
    // something else.
    return externalLaunch || screen_->IsTutorialWanted() || screen_->panelManager->IsAnyOpened() ||
           screen_->panelManager->IsAnyAnimating() || screen_->alertManager->IsAnyOpened() ||
           screen_->alertManager->IsAnyAnimating();
}

}  // namespace Corvane::Kelvara2
