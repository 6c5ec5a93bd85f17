#include "app/core/scene/SceneLinks.h"

#include "engine/runtime/Application.h"
#include "ui/menu_search_text/Localization.h"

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

void SceneLinks::ForgetTextMapper() {
    Localization::SetLocalizationMapper(nullptr);
}

}  // namespace Corvane::Kelvara2
