#include "engine/bridge/desktop/DesktopServices.h"

#include "engine/bridge/Bridge.h"
#include "engine/bridge/desktop/DesktopNotifications.h"
#include "engine/bridge/desktop/DesktopPlaces.h"
#include "engine/bridge/desktop/DesktopTextToSpeech.h"
#include "engine/render/Window.h"
#include "engine/runtime/Settings.h"

namespace Engine::Desktop {

namespace {

/// None when nobody has said so.
std::optional<bool> AreWanted(const Options& options) {
    constexpr const char* Name = "DesktopServices";
    for (const auto& [name, value] : options.settings)
        if (name == Name)  // The layer that will know them hasn't started.
            Settings::Set(name, value);
    return Settings::Text(Name).empty() ? std::nullopt : std::optional(Settings::Flag(Name));
}

bool HasWindow(const Options& options) {
    return options.display == DisplayMode::Window && Window::HasDisplayServer();
}

}  // namespace

DesktopServices::DesktopServices(const Options& options) {
    const std::optional<bool> wanted = AreWanted(options);
    const bool isUsual = wanted.value_or(options.isUsual);
    const bool hasServices = wanted.value_or(HasWindow(options));
    if (!isUsual && !hasServices)
        return;
    session_ = std::make_shared<DesktopBus>(DesktopBus::Which::Session);
    if (isUsual && session_->Connected())
        BeOneProgram(options.launch, hasServices);
    if (!hasServices)
        session_.reset();
}

DesktopServices::~DesktopServices() = default;

void DesktopServices::BeOneProgram(const Launch& launch, bool hasServices) {
    if (hasServices) {
        program_ = std::make_unique<OneProgram>(*session_, [this](const Launch& l) { Open(l); });
        isPersonsProgram_ = program_->TakeName();
        if (isPersonsProgram_)
            return;
        program_.reset();
    }
    // One that hangs leaves this start to itself.
    isHandedOver_ = OneProgram::HandOver(*session_, launch);
}

void DesktopServices::Open(const Launch& launch) {
    Window::ComeToFront();
    const std::scoped_lock lock(mutex_);
    if (activity_)
        activity_->Open(launch);
    else
        early_.push_back(launch);
}

void DesktopServices::Install(const std::function<MenuTexts()>& texts) {
    if (!session_)
        return;
    Bridge& bridge = Bridge::Current();
    bridge.Install<Android::TextToSpeech>(std::make_shared<DesktopTextToSpeech>());
    bridge.Install<Android::Places>(std::make_shared<DesktopPlaces>(session_));
    if (isPersonsProgram_) {
        KeepDesktopEntry(texts);
        bridge.Install<Android::LocalNotifications>(
            std::make_shared<DesktopNotifications>(session_));
    }
    const std::scoped_lock lock(mutex_);
    activity_ = &bridge.Activity();
    for (const Launch& launch : std::exchange(early_, {}))
        activity_->Open(launch);
}

void DesktopServices::Leave() {
    program_.reset();
}

}  // namespace Engine::Desktop
