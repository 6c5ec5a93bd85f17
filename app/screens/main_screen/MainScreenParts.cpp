#include "app/screens/main_screen/MainScreenParts.h"

#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

MainScreenParts& MainScreenParts::Current() {
    static MainScreenParts parts;
    static const bool cleared = (Engine::Application::OnReset([] { parts = {}; }), true);
    static_cast<void>(cleared);
    return parts;
}

}  // namespace Corvane::Kelvara2
