#pragma once

#include <string>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"

namespace Corvane::Initializer {

/// Hears of launches through an app shortcut and keeps the last one until somebody deals with it.
class ShortcutInitializer : public Engine::Object {
    ENGINE_CLASS(ShortcutInitializer)
public:
    ShortcutInitializer();

    /// With the shortcut's kind: the program's identifier, a dot and a name.
    Engine::Event<std::string> ShortcutReceived;

    /// Empty: none.
    const std::string& ActiveShortcut() const { return activeShortcut_; }
    void SetActiveShortcut(const std::string& type);
    void ResetShortcut() { activeShortcut_.clear(); }
    /// Tells about the one that is waiting.
    void CheckShortcut();

    /// Launches that aren't meant for this program are left alone.
    void OnShortcutActivated(const std::string& type);

private:
    std::string activeShortcut_;
};

}  // namespace Corvane::Initializer
