// What scripts can say to the live scene beside keys and taps; `tests/README.md` lists it.

#include <algorithm>

#include "app/calendar/CalendarProvider.h"
#include "app/core/camera/CameraManager.h"
#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "app/screens/main_screen/PictureSharing.h"
#include "astronomy/time/DateText.h"
#include "engine/core/Json.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/Script.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/threads/Dispatcher.h"
#include "services/engagement/ExternalActivity.h"
#include "services/engagement/LocationManager.h"
#include "services/engagement/NotificationScript.h"
#include "services/engagement/OpenURLManager.h"
#include "services/engagement/TextToSpeech.h"
#include "sky/model/IInfoObject.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyObject.h"
#include "ui/search/SearchView.h"

namespace Corvane::Kelvara2 {

namespace {

using Engine::ScriptValues;
using Sky::SkyObject;

// Throws instead of returning null, so commands can use the result without a check.
SkyObject& Find(const std::string& name) {
    if (SkyObject* object = Sky::Objects::Instance().SkyObjectByAnyName(name))
        return *object;
    throw std::runtime_error("nothing in the sky is called " + name);
}

// Gives the flag itself, so a command switches it by assigning to the result. Names have to match
// exactly, capitals included; an unknown one throws before anything is changed.
bool& Setting(const std::string& name) {
    static const std::map<std::string_view, bool*> settings{
        {"VisualEffects", &States::isVisualEffects},
        {"Sound", &States::isSounds},
        {"Music", &States::isMusic},
        {"PlanetSound", &States::isPlanetSounds},
        {"Orbits", &States::isOrbits},
        {"ArtificialObjects", &States::isArtificialObjects},
        {"Captions", &States::isCaptions},
        {"StarsSelectable", &States::isStarsSelectable},
        {"CalendarNotifications", &States::isCalendarNotificationOn},
        {"Fahrenheit", &States::isFahrenheit},
        {"Imperial", &States::isImperial},
        {"Tutorial", &States::shouldShowTutorial}};
    const auto setting = settings.find(name);
    if (setting == settings.end())
        throw std::runtime_error("there is no setting " + name);
    return *setting->second;
}

void LookAt(const SkyObject& object) {
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    // Only the direction counts: the camera is turned towards the object, however far away it is.
    const MathLib::Vector3D way = (object.position - viewer.Position()).normalized();
    viewer.cameraManager->FixCamera({}, MathLib::QuaternionD::LookRotation(way), true);
}

// The cast gives null both when there is no current screen and when it is of another class, such
// as MainScreenStandIn. Commands that go through here therefore throw on that simple screen.
InterfaceScript& MainScreen() {
    if (auto* screen = dynamic_cast<InterfaceScript*>(IMainScreen::Current()))
        return *screen;
    throw std::runtime_error("there is no main screen");
}

void LogResults(Interface::SearchResultsTab& results, const std::string& text) {
    constexpr int MostRows = 10;
    // Only the first section of the results is logged. Its full number of rows is given, then at
    // most ten of them.
    const Interface::SearchSection& found = results[0];
    Engine::Log::Info(fmt::format("search \"{}\": {} rows", text, found.NumItems()));
    for (int i = 0; i < std::min(found.NumItems(), MostRows); ++i) {
        const Interface::SearchItem& row = *found[i];
        // The number is padded to four places and the comment follows a comma, as in "   1 Mars,
        // planet"; a row without a comment has no comma.
        Engine::Log::Info(fmt::format("{:>4} {}{}{}", i + 1, row.displayName(),
                                      row.comment().empty() ? "" : ", ", row.comment()));
    }
}

/// Opens the panel, types, and waits for the rows.
Engine::ScriptAction Search(const std::string& text) {
    MainScreen().OpenSearch();
    // The action is called again until it returns true, long after this function has ended, so it
    // holds its own copy of the text and remembers whether it has typed.
    return [text, isTyped = false]() mutable {
        auto* panel = MainScreen().panelManager->GetPanel("SearchView", true);
        auto* view = dynamic_cast<Interface::SearchView*>(panel);
        if (!view)
            throw std::runtime_error("there is no search panel");
        // Typing waits until the panel is open and its tabs are at rest.
        if (!view->IsOpened() || view->IsSwitchingTabs())
            return false;
        // The exchange returns the old value, so the text is typed on the first pass that gets
        // here and not again on later ones.
        if (!std::exchange(isTyped, true))
            view->Search(text);
        Interface::SearchResultsTab& results = view->SearchProvider()->SearchResults();
        // Results of an earlier search may still be there, so the tab has to be the current one
        // and its text the one asked for.
        if (view->CurrentTab() != &results || results.SearchText() != text)
            return false;
        LogResults(results, text);
        return true;
    };
}

void ShowEvent(const std::string& id) {
    const CalendarProvider& calendar = CalendarProvider::Instance();
    // Held in a local while the iterator found in it is in use.
    const CalendarEvents events = calendar.GetEvents();
    const auto event = std::ranges::find(*events, id, [](const auto& e) { return e->EventID(); });
    if (event == events->end())
        throw std::runtime_error("the calendar has no event " + id);
    // Comes after the search, so an unknown ID throws and leaves the initial flight running.
    SkyCore::BreakInitialFlight();
    calendar.ShowEvent(*event);
}

void ShowInterface(bool isShown) {
    // A camera that is not found is skipped, so one of the two is enough.
    for (const char* name : {"HudCamera", "NavigationCamera"})
        if (auto* camera = Utils::FindComponent<Engine::Camera>(name))
            camera->SetEnabled(isShown);
}

void Say(const std::string& text) {
    ITextToSpeechImpl& voice = TextToSpeech::Instance();
    voice.Speak(text, "");
    // A speech rate above 0 is taken as the sign of a voice. The text has been handed over in
    // either case, and the log does not claim that it was heard.
    const bool hasVoice = voice.SpeechRate() > 0;
    Engine::Log::Info(
        fmt::format("say \"{}\": {}", text,
                    hasVoice ? "handed to the device's voice" : "not available, no voice"));
}

/// Waits for the answer.
Engine::ScriptAction LogPlace() {
    using LocationService::LocationManager;
    LocationManager& manager = *LocationManager::Instance();
    // Shared by the error handler and the action, both of which outlive this function.
    const auto trouble = std::make_shared<std::string>();
    // Subscribed before the request, so that an error raised during the request is caught too. The
    // action holds the subscription, which keeps the handler connected while it waits.
    const auto failed = std::make_shared<Engine::Subscription>(
        manager.OnError.Add([trouble](const std::string& message) { *trouble = message; }));
    manager.RequestLocation(true);
    return [&manager, trouble, failed] {
        // An error ends the wait even if the manager is still asking.
        if (trouble->empty() && manager.IsAsking())
            return false;
        const auto& place = manager.CurrentLocation();
        // An error comes before a place, even if an earlier place is known; with neither, the log
        // says that there is no service.
        Engine::Log::Info("where: " + (!trouble->empty() ? *trouble
                                       : place           ? place->ToString(true)
                                                         : "not available, no service for places"));
        return true;
    };
}

void Remind(const std::string& text) {
    LocalNotification notice;
    // Due one second after the command, in UTC.
    notice.FireDate = Engine::Clock::UtcNow() + std::chrono::seconds(1);
    notice.Title = Engine::Application::ProductName();
    notice.AlertBody = text;
    NotificationScript::Instance()->ScheduleLocalNotifications({notice});
}

// Words in capitals stand for values, which the functions read by the same name, so the two have
// to be changed together. A command that returns nullptr is finished at once; "where" and "search"
// return an action that goes on waiting.
const Engine::ScriptCommand Commands[] = {
    {"interface on",
     [](const ScriptValues&) {
         ShowInterface(true);
         return nullptr;
     }},
    {"interface off",
     [](const ScriptValues&) {
         ShowInterface(false);
         return nullptr;
     }},
    {"event ID",
     [](const ScriptValues& v) {
         ShowEvent(v.Text("ID"));
         return nullptr;
     }},
    {"say TEXT",
     [](const ScriptValues& v) {
         Say(v.Text("TEXT"));
         return nullptr;
     }},
    {"where", [](const ScriptValues&) { return LogPlace(); }},
    {"search TEXT", [](const ScriptValues& v) { return Search(v.Text("TEXT")); }},
    {"switch NAME on",
     [](const ScriptValues& v) {
         Setting(v.Text("NAME")) = true;
         return nullptr;
     }},
    {"switch NAME off",
     [](const ScriptValues& v) {
         Setting(v.Text("NAME")) = false;
         return nullptr;
     }},
    {"open PANEL",
     [](const ScriptValues& v) {
         MainScreen().OpenPanel(v.Text("PANEL"));
         return nullptr;
     }},
    {"info MODE",
     [](const ScriptValues& v) {
         // Null if nothing is selected or the selected object has no such interface; the event is
         // raised all the same, so its listeners have to expect null.
         auto* shown = dynamic_cast<Sky::IInfoObject*>(SkyCore::selection->SelectedObject());
         SceneLinks::Current().InfoModeChanged.Raise(v.Text("MODE"), shown);
         return nullptr;
     }},
    {"fly to NAME",
     [](const ScriptValues& v) {
         // The initial flight ends before the name is looked up, so it is over even when Find
         // throws.
         SkyCore::BreakInitialFlight();
         SkyCore::selection->SelectObjectFromSearch(&Find(v.Text("NAME")), SelectTime::Nothing());
         return nullptr;
     }},
    {"link URL",
     [](const ScriptValues& v) {
         OpenURLManager::OnOpenedByURL(v.Text("URL"), "script");
         return nullptr;
     }},
    {"shortcut NAME",
     [](const ScriptValues& v) {
         // Shortcut types begin with the bundle's ID: with the ID "a.b" and the name "Search", the
         // handler gets {"type":"a.b.Search"}.
         const std::string type = Engine::Application::BundleId() + "." + v.Text("NAME");
         ExternalActivity::OnShortcutHandler(Json{{"type", type}}.dump());
         return nullptr;
     }},
    {"notification EVENT",
     [](const ScriptValues& v) {
         // Wraps the event's ID in JSON under the calendar's own key, the form in which the
         // handler takes an accepted notification.
         const Json payload{{CalendarProvider::CalendarEventIDKey, v.Text("EVENT")}};
         NotificationScript::OnLocalPushAccepted(payload.dump());
         return nullptr;
     }},
    {"remind TEXT",
     [](const ScriptValues& v) {
         Remind(v.Text("TEXT"));
         return nullptr;
     }},
    {"share",
     [](const ScriptValues&) {
         // In the frame, as the button does: a picture has to follow.
         Dispatcher::Add([sharing = MainScreen().GetNode()->Get<PictureSharing>()] {
             // Only the sharing waits for the dispatcher. The component was looked up when the
             // command ran, so a missing main screen throws there and not in a later frame.
             sharing->ShareScreenshot(Interface::SharingMode::Activity);
         });
         return nullptr;
     }},
    {"look at NAME",
     [](const ScriptValues& v) {
         // Ended first, since the flight would otherwise go on moving the camera that LookAt
         // turns.
         SkyCore::BreakInitialFlight();
         LookAt(Find(v.Text("NAME")));
         return nullptr;
     }},
    {"date TEXT",
     [](const ScriptValues& v) {
         // The parsed text goes to the clock as a Julian date.
         KelvaraTimeManager::Instance().SetJD(Astronomy::ParseDate(v.Text("TEXT")));
         return nullptr;
     }},
    {"speed X",
     [](const ScriptValues& v) {
         KelvaraTimeManager::Instance().SetSpeed(v.Number("X"));
         return nullptr;
     }},
};

}  // namespace

}  // namespace Corvane::Kelvara2
