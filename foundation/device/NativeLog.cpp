/*
 * Passes lines on to the engine's log and keeps a separate table of tag colours, which writing a
 * line does not consult.
 */
#include "foundation/device/NativeLog.h"

#include <map>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane::NativeLog {

namespace {

std::map<std::string, Engine::Color>& TagColors() {
    static auto& colors = Engine::Application::PerRun<std::map<std::string, Engine::Color>>();
    return colors;
}

}  // namespace

void Log(std::string_view str) {
    Engine::Log::Info(str);
}

void LogError(std::string_view str) {
    Engine::Log::Error(str);
}

void Log(std::string_view, std::string_view str) {
    Log(str);
}

void RegisterTagColor(const std::string& tag, const Engine::Color& color) {
    // try_emplace leaves an existing colour untouched, so the first registration holds even when a
    // second one throws.
    if (!TagColors().try_emplace(tag, color).second)
        throw Engine::ArgumentError("NativeLog: the tag \"" + tag + "\" has a colour already");
}

}  // namespace Corvane::NativeLog
