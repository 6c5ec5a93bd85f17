#include "foundation/LaterServices.h"

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane {

LaterServices& LaterServices::Current() {
    static LaterServices services;
    static const bool cleared = [] {
        Engine::Application::OnReset([] { services = {}; });
        return true;
    }();
    static_cast<void>(cleared);
    return services;
}

void LaterServices::LogLine(const std::string& message) {
    Engine::Log::Info(message);
}

}  // namespace Corvane
