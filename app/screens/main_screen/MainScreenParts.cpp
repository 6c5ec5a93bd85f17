/*
 * Gives everyone the same application-wide `MainScreenParts`, so installed parts are found.
 */
#include "app/screens/main_screen/MainScreenParts.h"

#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

MainScreenParts& MainScreenParts::Current() {
    return Engine::Application::Shared<MainScreenParts>();
}

}  // namespace Corvane::Kelvara2
