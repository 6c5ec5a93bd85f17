#include "app/core/scene/SceneLinks.h"

#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

SceneLinks& SceneLinks::Current() {
    static auto links = std::make_unique<SceneLinks>();
    static const bool cleared = [] {
        Engine::Application::OnReset([] { links = std::make_unique<SceneLinks>(); });
        return true;
    }();
    static_cast<void>(cleared);
    return *links;
}

}  // namespace Corvane::Kelvara2
