/*
 * Gives installers and callers the same SceneLinks, kept by the application.
 */
#include "app/core/scene/SceneLinks.h"

#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

SceneLinks& SceneLinks::Current() {
    return Engine::Application::Shared<SceneLinks>();
}

}  // namespace Corvane::Kelvara2
