#include "foundation/LaterServices.h"

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane {

LaterServices& LaterServices::Current() {
    static auto& services = Engine::Application::PerRun<LaterServices>();
    return services;
}

void LaterServices::LogLine(const std::string& message) {
    Engine::Log::Info(message);
}

}  // namespace Corvane
