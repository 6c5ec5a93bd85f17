#include "app/core/quality/MemoryWarningListener.h"

#include "engine/assets/Resources.h"
#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::MemoryWarningListener, "MemoryWarningListener")

void MemoryWarningListener::Describe(Engine::ClassBuilder<MemoryWarningListener>&) {}

void MemoryWarningListener::OnCreate() {
    lowMemory_ = Engine::Application::LowMemory().Add(
        [this](const std::string& message) { WarningCallback(message); });
}

void MemoryWarningListener::WarningCallback(const std::string&) {
    Engine::Resources::UnloadUnused();
}

}  // namespace Corvane::Kelvara2
