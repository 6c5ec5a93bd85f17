#include "foundation/NativeLog.h"

#include <map>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane::NativeLog {

namespace {

std::map<std::string, Engine::Color>& TagColors() {
    static std::map<std::string, Engine::Color> colors;
    return colors;
}

[[maybe_unused]] const bool cleared = [] {
    Engine::Application::OnReset([] { TagColors().clear(); });
    return true;
}();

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
    if (!TagColors().try_emplace(tag, color).second)
        throw Engine::ArgumentError("NativeLog: the tag \"" + tag + "\" has a colour already");
}

}  // namespace Corvane::NativeLog
