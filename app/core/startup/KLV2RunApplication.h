#pragma once

#include "app/core/startup/ObbInitializer.h"
#include "app/core/startup/ShortcutInitializer.h"
#include "app/core/startup/scene/RunApplication.h"

namespace Corvane::Kelvara2::LoadingScreen {

/// The driver of this program's loading scene: it waits for the archive with large content. An app
/// shortcut that arrives before the load begins only opens the program.
class KLV2RunApplication : public Initializer::Scene::RunApplication {
    ENGINE_CLASS(KLV2RunApplication)
protected:
    void Init() override;
    bool IsReady() const override;
    Engine::Routine LoadScene(std::string sceneName) override;

private:
    void OnShortcutReceived(const std::string& type);

    Engine::Ref<Initializer::ShortcutInitializer> shortcut_;
    Engine::Subscription shortcutReceived_;
};

}  // namespace Corvane::Kelvara2::LoadingScreen
