#include "app/core/scene/SceneLinks.h"

#include "engine/runtime/Application.h"
#include "ui/menu_search_text/Localization.h"

namespace Corvane::Kelvara2 {

SceneLinks& SceneLinks::Current() {
    return Engine::Application::Shared<SceneLinks>();
}

void SceneLinks::ForgetTextMapper() {
    Localization::SetLocalizationMapper(nullptr);
}

}  // namespace Corvane::Kelvara2
