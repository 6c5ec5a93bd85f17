/*
 * Connects the loading driver to the start-up services for shortcuts and for the archive.
 * Shortcuts are taken from Init until LoadScene begins, and IsReady answers from the archive's
 * service.
 */
#include "app/core/startup/KLV2RunApplication.h"

#include "app/core/startup/ServiceInitializer.h"
#include "engine/core/Log.h"

namespace Corvane::Kelvara2::LoadingScreen {

using Initializer::ServiceInitializer;

ENGINE_REGISTER(Corvane::Kelvara2::LoadingScreen::KLV2RunApplication,
                "Corvane.Kelvara2.LoadingScreen.KLV2RunApplication")

void KLV2RunApplication::Describe(Engine::ClassBuilder<KLV2RunApplication>&) {}

void KLV2RunApplication::Init() {
    shortcut_ = ServiceInitializer::Instance<Initializer::ShortcutInitializer>();
    if (shortcut_)
        shortcutReceived_ = shortcut_->ShortcutReceived.Add(
            [this](const std::string& type) { OnShortcutReceived(type); });
}

bool KLV2RunApplication::IsReady() const {
    const auto* expansion = ServiceInitializer::Instance<Initializer::ObbInitializer>();
    // Without that service there is nothing to wait for, so the answer is yes.
    return !expansion || expansion->IsReady();
}

Engine::Routine KLV2RunApplication::LoadScene(std::string sceneName) {
    // Ends the subscription before the load, so a shortcut that arrives during it is not reset
    // here.
    shortcutReceived_.Reset();
    co_await RunApplication::LoadScene(std::move(sceneName));
}

void KLV2RunApplication::OnShortcutReceived(const std::string& type) {
    Engine::Log::Info("RunApplication.OnShortcutReceived: " + type);
    shortcut_->ResetShortcut();
}

}  // namespace Corvane::Kelvara2::LoadingScreen
