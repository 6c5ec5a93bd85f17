/*
 * Hands out one shared set of replaceable functions and supplies the default CrashLog, which
 * writes to the engine's log.
 */
#include "foundation/device/LaterServices.h"

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane {

LaterServices& LaterServices::Current() {
    return Engine::Application::Shared<LaterServices>();
}

void LaterServices::LogLine(const std::string& message) {
    Engine::Log::Info(message);
}

}  // namespace Corvane
