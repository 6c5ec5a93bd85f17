/*
 * Looks the main screen up in the scene and remembers it for the run, so that later calls needn't
 * search.
 */
#include "app/core/scene/IMainScreen.h"

#include "engine/core/Ref.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

IMainScreen* IMainScreen::Current() {
    static auto& current = Engine::Application::PerRun<Engine::Ref<IMainScreen>>();
    // Searches again while there is none.
    if (!current)
        current = Engine::Node::FindFirst<IMainScreen>();
    return current.Get();
}

}  // namespace Corvane::Kelvara2
