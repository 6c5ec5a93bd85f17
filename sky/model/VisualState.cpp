/*
 * Defines `Current()` for both `VisualState` and `PathManager`, each answering with what
 * `Engine::Application::Shared` gives for its type.
 */
#include "sky/model/VisualState.h"

#include "engine/runtime/Application.h"
#include "sky/model/ITrajectoryObject.h"
#include "sky/model/PathManager.h"

namespace Corvane::Sky {

VisualState& VisualState::Current() {
    return Engine::Application::Shared<VisualState>();
}

PathManager& PathManager::Current() {
    return Engine::Application::Shared<PathManager>();
}

}  // namespace Corvane::Sky
