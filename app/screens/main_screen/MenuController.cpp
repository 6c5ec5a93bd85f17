/*
 * Answers the menu's questions by name from three maps: switches, settings with two named values,
 * and actions. `CreateMenu` puts the controller on the menu's node, fills the maps and only then
 * lets the menu initialize itself with it. Setters write straight into the fields of `States`, and
 * `SetBoolean` and `SetString` save these afterwards. Names that aren't in the maps throw, whereas
 * rows without an entry in `Conditions` are simply visible.
 */
#include "app/screens/main_screen/MenuController.h"

#include "app/core/camera/CamerasEffectsManager.h"
#include "app/core/quality/FeatureAvailability.h"
#include "app/core/state/States.h"
#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/device/Versions.h"
#include "foundation/texts/NumberOf.h"
#include "resources/packs/TuneStore.h"
#include "ui/menu/MenuBuilder.h"
#include "ui/menu/MenuLinks.h"
#include "ui/menu/MenuUtils.h"
#include "ui/menu/NewsFeedMenuItem.h"
#include "ui/menu/help/FAQProvider.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/alerts/AlertServices.h"

namespace Corvane::Kelvara2 {

using Interface::AlertServices;
using Interface::Menu::MenuLinks;
using Interface::Menu::NewMenuView;

ENGINE_REGISTER(MenuController, "Corvane.Kelvara2.MenuController")
void MenuController::Describe(Engine::ClassBuilder<MenuController>&) {}

namespace {

bool HasTemplate(const std::string& name) {
    return Engine::Resources::Library().Contains("Templates/Interface/" + name);
}

// The name is a template argument so that each check becomes a plain function without parameters,
// as the table below stores them. Such an argument needs static storage, hence the named arrays
// below instead of literals.
template <const char* Name>
bool Has() {
    return HasTemplate(Name);
}

constexpr char News[] = "NewsFeed/NewsFeedView", Share[] = "ShareView",
               Tutorial[] = "Tutorial/TutorialView", Info[] = "Info/InfoView",
               Calendar[] = "Calendar/CalendarView", Web[] = "WebView";

// While this is empty, the row "MENU_FEEDBACK" is hidden.
std::string SupportAddress() {
    return Engine::Settings::Text("SupportAddress");
}

/// Rows and headers that need something which may not be there. All others are always shown.
const std::map<std::string, bool (*)(), std::less<>> Conditions{
    {"MENU_NEWS", Has<News>},
    {"MENU_SHARE", Has<Share>},
    {"MENU_TUTORIAL", Has<Tutorial>},
    {"MENU_PACKS", TuneStore::HasServer},
    {"MENU_FEEDBACK",
     [] { return !SupportAddress().empty() && AlertServices::Current().CanShareEmail(); }},
    {"HELP_LICENCES", Has<Web>},
    {"SETTINGS_UNITS", Has<Info>},  // Nothing else shows figures.
    {"Imperial", Has<Info>},
    {"Fahrenheit", Has<Info>},
    {"SETTINGS_CALENDAR", Has<Calendar>},
    {"CalendarNotifications", Has<Calendar>}};

/// None counts as 0.
int NumberOf(const MenuController::Parameter& parameter) {
    if (!parameter)
        return 0;
    // The qualified name is needed: inside this namespace the function itself hides the template
    // of the same name. Text that isn't a number throws instead of passing for 0.
    if (const auto number = Corvane::NumberOf<int>(*parameter))
        return *number;
    throw Engine::FormatError("menu: expected a whole number, got " + *parameter);
}

void LogChange(const std::string& event, bool value) {
    LaterServices::Current().LogEvent("Settings Change", event, value ? "True" : "False", false);
}

/// The news have a row of their own kind, whatever type the menu's file gives it.
std::shared_ptr<Interface::Menu::IMenuItem> CustomCreateItem(const std::string& /*type*/,
                                                             const Json& description) {
    using namespace Interface::Menu;
    // Only the action decides; rows with any other action get null from here.
    if (MenuUtils::GetString(description, "action") != "OpenNewsFeed")
        return nullptr;
    auto row = std::make_shared<NewsFeedMenuItem>(ActionRow::Read(description));
    MenuLinks& links = MenuLinks::Current();
    row->Follow(links.UnreadNewsChanged);
    // Sets the present count at once, so that the row doesn't have to wait for the next change to
    // show it.
    row->OnUpdateNewsCount(links.UnreadNews());
    return row;
}

// The variable exists only for its initializer, which registers the function to run at the start.
// Nothing else has to call this file for the menu to be found.
[[maybe_unused]] const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    MainScreenParts::Current().CreateMenu = MenuController::CreateMenu;
});

}  // namespace

// --- Building ---

std::string MenuController::MenuPath() {
    return Paths::StreamingAssetsPath() + "/menu.json";
}

void MenuController::CreateMenu(InterfaceScript& screen) {
    FAQProvider::PrepareFAQ("Kelvara2/v1/faq.json");
    // Has to be in place before `Init` below receives the builder and the path of the menu's file.
    Interface::Menu::MenuUtils::CustomCreator() = CustomCreateItem;
    auto* menu = screen.panelManager->GetPanel<NewMenuView>(true);
    // Without the panel there is no node to carry a controller, so nothing more is set up.
    if (!menu)
        return;
    auto* controller = menu->GetNode()->Add<MenuController>();
    controller->screen_ = &screen;
    controller->menu_ = menu;
    // Both maps must be full before `Init`, as from then on the menu holds the controller and may
    // ask it for any name.
    controller->MakeSettings();
    controller->MakeActions();
    menu->Init(*controller, Interface::Menu::MenuBuilder::Instance(), MenuPath());
}

// `state` is kept by reference in both functions, so it must outlive the controller; the fields of
// `States` do. `whenChanged` runs after the new value is stored and can therefore read it from
// there.
void MenuController::AddSwitch(const std::string& name, bool& state, const std::string& event,
                               std::function<void()> whenChanged) {
    booleans_[name] = {[&state] { return state; },
                       [&state, event, whenChanged](bool value) {
                           LogChange(event, value);
                           state = value;
                           if (whenChanged)
                               whenChanged();
                       }};
}

/// The setting's name is also the value that turns it on.
void MenuController::AddUnits(const std::string& name, bool& state, const std::string& other) {
    // Any value other than `name` turns the setting off. With "Fahrenheit" and "Centigrade",
    // setting "Centigrade" makes `state` false, logs "Fahrenheit Enabled" as "False", and the
    // getter then returns "Centigrade".
    strings_[name] = {[&state, name, other] { return state ? name : other; },
                      [&state, name](const std::string& value) {
                          state = value == name;
                          LogChange(name + " Enabled", state);
                      }};
}

void MenuController::MakeSettings() {
    AddSwitch("VisualEffects", States::isVisualEffects, "Visual Effects Enabled", [] {
        // `AddSwitch` has already stored the choice; this takes it back where the effects aren't
        // supported, before the cameras are told.
        States::isVisualEffects =
            States::isVisualEffects && FeatureAvailability::SupportHDRVisualEffects();
        if (auto* effects = CamerasEffectsManager::Instance())
            effects->UpdateVisualEffectSupport();
    });
    // Off as long as this computer is too slow for them, whatever was chosen.
    booleans_["VisualEffects"].Getter = [] {
        // Replaces only the getter and keeps the setter from `AddSwitch`. It must come after that
        // call, which assigns the whole entry and would bring the plain getter back.
        return States::isVisualEffects && FeatureAvailability::SupportHDRVisualEffects();
    };
    AddSwitch("Sound", States::isSounds, "Sound Enabled");
    AddSwitch("Music", States::isMusic, "Music Enabled");
    AddSwitch("PlanetSound", States::isPlanetSounds, "Planet Sounds Enabled");
    AddSwitch("Orbits", States::isOrbits, "Orbits Enabled");
    AddSwitch("ArtificialObjects", States::isArtificialObjects, "Artificial Objects Enabled");
    AddSwitch("Captions", States::isCaptions, "Captions Enabled");
    AddSwitch("StarsSelectable", States::isStarsSelectable, "Stars Selectable");
    AddSwitch("CalendarNotifications", States::isCalendarNotificationOn, "Calendar Notifications",
              [] {
                  // Passes on the value that the switch has just stored.
                  MenuLinks::Current().UpdateCalendarNotifications(States::isCalendarNotificationOn,
                                                                   true);
              });
    AddUnits("Fahrenheit", States::isFahrenheit, "Centigrade");
    AddUnits("Imperial", States::isImperial, "Metric");

    // For diagnostics; none is remembered.
    const auto camera = [] {
        // Looked up anew at each call, so no pointer outlives a camera that goes away. Without a
        // camera "HDR" reads as off and setting it does nothing.
        const Engine::Node* node = Engine::Node::FindGlobal("CameraManager/Main Camera");
        return node ? node->Get<Engine::Camera>() : nullptr;
    };
    booleans_["HDR"] = {[camera] { return camera() && camera()->Hdr(); },
                        [camera](bool value) {
                            if (camera())
                                camera()->SetHdr(value);
                        }};
    // These three only report whether a node exists, and their setters ignore the value. "Bloom"
    // and "Tonemapping" ask for the same node, so they always agree.
    for (const auto& [name, node] : {std::pair("Bloom", "CamerasEffects"),
                                     {"Tonemapping", "CamerasEffects"},
                                     {"InterfaceBlur", "BlurScreen"}})
        booleans_[name] = {[node] { return Engine::Node::FindGlobal(node) != nullptr; },
                           [](bool) {}};
}

void MenuController::MakeActions() {
    // The functions may hold `this` because the map belongs to the controller and goes with it.
    // Where a text is expected, a missing parameter becomes an empty one; where a number is
    // expected, it becomes 0, so "ScrollToRow" without one goes to row 0.
    actions_ = {
        {"OpenItem",
         [this](const Parameter& page) { menu_->OpenItem(page.value_or(""), {}, false, true); }},
        {"ScrollToRow", [this](const Parameter& row) { menu_->ScrollToRow(NumberOf(row)); }},
        {"OpenUrl",
         [](const Parameter& address) { Engine::Application::OpenUrl(address.value_or("")); }},
        {"OpenMarket",
         [](const Parameter& app) {
             AlertServices::Current().OpenMarket(app.value_or(""), true, Versions::BundleId(),
                                                 "menu", false);
         }},
        {"Rate",
         [](const Parameter&) {
             AlertServices::Current().OpenMarketToRate(Versions::BundleId(), false, "", "");
         }},
        {"RateWithValue",
         [this](const Parameter& stars) {
             screen_->alertManager->RateResultWithValue(NumberOf(stars), false);
         }},
        {"SendFeedback", [this](const Parameter&) { WriteToUs(); }},
        {"Share", [this](const Parameter&) { screen_->ShowShareView(); }},
        {"OpenNewsFeed",
         [](const Parameter&) {
             LaterServices::Current().LogEvent("MenuItem", "Click", "NewsFeed", false);
             MenuLinks::Current().OpenNews();
         }},
        {"OpenPacks", [this](const Parameter&) { screen_->OpenPanel("PacksView"); }},
        {"OpenTutorial", [this](const Parameter&) { screen_->OpenTutorial(); }}};
}

/// Where no mail program opens, people learn at least where to write to.
void MenuController::WriteToUs() {
    LaterServices::Current().LogEvent("Help", "Support Mail", "", false);
    // Subscribes before the mail is requested, so that a result that comes at once isn't missed.
    // Keeping the subscription in a field lets the handler end it after the first result of a
    // mail.
    mailFinished_ = AlertServices::Current().SharingFinished.Add(
        [this](Interface::SharingMode mode, Interface::SharingResult result) {
            // The event also reports other ways of sharing; these must not end the wait for the
            // mail.
            if (mode != Interface::SharingMode::Email)
                return;
            mailFinished_.Reset();
            if (result == Interface::SharingResult::Error)
                screen_->alertManager->ShowAlertOk(
                    "Mail", Localization::Localize("MessageErrorTitle", "share"), SupportAddress(),
                    nullptr);
        });
    AlertServices::Current().ShareEmail(Device::GetDeviceDescription(), "", "Support",
                                        SupportAddress());
}

// --- The rows' questions ---

bool MenuController::IsItemEnabled(const std::string& name) {
    // "VisualEffects" is the one row that can be shown but disabled; its getter reads as off under
    // the same condition.
    return name != "VisualEffects" || FeatureAvailability::SupportHDRVisualEffects();
}

bool MenuController::IsItemVisible(const std::string& name) {
    // The condition is evaluated at each call and nothing is cached, so the answer follows a
    // change of, say, whether mail can be sent.
    const auto condition = Conditions.find(name);
    return condition == Conditions.end() || condition->second();
}

void MenuController::PlayClick() {
    Audio::PlayClick();
}

// An unknown name throws before anything is logged. The log shows a missing parameter as "null",
// while the action itself receives the empty optional and chooses its own default.
void MenuController::PerformAction(const std::string& name, const Parameter& parameter) {
    const auto action = actions_.find(name);
    if (action == actions_.end())
        throw Engine::ArgumentError("Invalid menu action: " + name);
    LaterServices::Current().LogEvent("Menu", name, parameter.value_or("null"), false);
    action->second(parameter);
}

namespace {

// Serves both maps of settings. It uses find because operator[] would add an entry with empty
// functions for a misspelt name, and the mistake would show only when one of them is called.
template <class T>
T& Named(std::map<std::string, T>& settings, const std::string& name) {
    const auto setting = settings.find(name);
    if (setting == settings.end())
        throw Engine::ArgumentError("Invalid menu parameter: " + name);
    return setting->second;
}

}  // namespace

bool MenuController::GetBoolean(const std::string& name) {
    return Named(booleans_, name).Getter();
}

// The setter comes first, so that `Save` sees the new value; an unknown name throws before
// anything is saved. Diagnostic switches such as "HDR" pass through here too, though they change
// nothing in `States`.
void MenuController::SetBoolean(const std::string& name, bool value) {
    Named(booleans_, name).Setter(value);
    States::Save();
}

std::string MenuController::GetString(const std::string& name) {
    return Named(strings_, name).Getter();
}

// Setting "Imperial" to "Metric", for example, makes `States::isImperial` false, logs the change
// and then saves.
void MenuController::SetString(const std::string& name, const std::string& value) {
    Named(strings_, name).Setter(value);
    States::Save();
}

}  // namespace Corvane::Kelvara2
