#include "app/screens/main_screen/MainScreenParts.h"

#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

MainScreenParts& MainScreenParts::Current() {
    static auto& parts = Engine::Application::PerRun<MainScreenParts>();
    return parts;
}

}  // namespace Corvane::Kelvara2
