#include "app/core/state/States.h"

#include "app/core/quality/FeatureAvailability.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Runtime.h"
#include "services/online/StatesProvider.h"

namespace Corvane::Kelvara2 {

namespace {

constexpr const char* MagnitudeKey = "Magnitude";
constexpr float DefaultMagnitude = 0.5f;

struct Switch {
    bool& value;
    const char* key;
    bool initial;
};

const Switch Switches[] = {
    {States::isOrreryMode, "OrreryMode", false},
    {States::isSounds, "Sounds", true},
    {States::isMusic, "Music", true},
    {States::isPlanetSounds, "PlanetSounds", true},
    {States::isImperial, "Imperial", false},
    {States::isFahrenheit, "Fahrenheit", false},
    {States::isOrbits, "Orbits", true},
    {States::isArtificialObjects, "ArtificialObjects", true},
    {States::isCaptions, "Captions", true},
    {States::shouldShowTutorial, "ShouldShowTutorial", true},
    {States::isStarsSelectable, "StarsSelectable", true},
    {States::isCalendarNotificationOn, "CalendarNotificationOn", true},
    {States::isVisualEffects, "VisualEffects", true},
};

[[maybe_unused]] const bool cleared = [] {
    Engine::Application::OnReset([] {
        States::magnitude = DefaultMagnitude;
        for (const Switch& s : Switches)
            s.value = s.initial;
        States::StatesProvider = nullptr;
        States::AllowExitToHome = false;
    });
    return true;
}();

/// A script wants to press what it names, not the tutorial in front of it.
bool& IsScripted() {
    static auto& isScripted = Engine::Application::PerRun<bool>(false);
    return isScripted;
}

[[maybe_unused]] const bool installed = Engine::Runtime::AtStart(
    [](const Engine::Options& options) { IsScripted() = !options.script.empty(); });

/// What this run has switched off by itself stays as the person chose it.
bool IsChosen(const Switch& s) {
    if (&s.value == &States::isVisualEffects)
        return FeatureAvailability::SupportHDRVisualEffects();
    return &s.value != &States::shouldShowTutorial || !IsScripted();
}

}  // namespace

void States::Load() {
    magnitude = Engine::Preferences::GetFloat(MagnitudeKey, DefaultMagnitude);
    for (const Switch& s : Switches)
        s.value = LoadBool(s.key, s.initial);
    shouldShowTutorial = shouldShowTutorial && !IsScripted();
    isVisualEffects = isVisualEffects && FeatureAvailability::SupportHDRVisualEffects();
    StatesProvider = std::make_shared<Service::StatesProvider>();
    StatesProvider->GetAdUnitIds = [] {
        return std::vector<std::string>{"info",    "menu",  "newsfeed",  "photo",   "search",
                                        "zizuvoz", "store", "tsrvideos", "tutorial"};
    };
    Save();
}

void States::Save() {
    Engine::Preferences::SetFloat(MagnitudeKey, magnitude);
    for (const Switch& s : Switches)
        if (IsChosen(s))
            SaveBool(s.key, s.value);
    // At once: a program that is ended by force has no other moment.
    Engine::Preferences::Save();
}

bool States::LoadBool(const std::string& key, bool defaultValue) {
    return Engine::Preferences::GetInt(key, defaultValue) == 1;
}

void States::SaveBool(const std::string& key, bool value) {
    Engine::Preferences::SetInt(key, value);
}

}  // namespace Corvane::Kelvara2
