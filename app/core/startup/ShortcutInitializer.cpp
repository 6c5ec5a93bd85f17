#include "app/core/startup/ShortcutInitializer.h"

#include "app/core/scene/SceneLinks.h"
#include "engine/core/Log.h"
#include "engine/core/Ref.h"
#include "engine/runtime/Application.h"

namespace Corvane::Initializer {

ENGINE_REGISTER(Corvane::Initializer::ShortcutInitializer,
                "Corvane.Initializer.ShortcutInitializer")

void ShortcutInitializer::Describe(Engine::ClassBuilder<ShortcutInitializer>&) {}

ShortcutInitializer::ShortcutInitializer() {
    const Engine::Ref<ShortcutInitializer> self(this);
    Kelvara2::SceneLinks::Current().SubscribeShortcuts([self](const std::string& type) {
        if (self)
            self->OnShortcutActivated(type);
    });
}

void ShortcutInitializer::SetActiveShortcut(const std::string& type) {
    activeShortcut_ = type;
    CheckShortcut();
}

void ShortcutInitializer::CheckShortcut() {
    if (!activeShortcut_.empty())
        ShortcutReceived.Raise(activeShortcut_);
}

void ShortcutInitializer::OnShortcutActivated(const std::string& type) {
    Engine::Log::Info("OnShortcutActivated: " + type);
    if (type.starts_with(Engine::Application::BundleId()))
        SetActiveShortcut(type);
}

}  // namespace Corvane::Initializer
