#include "app/screens/info/InfoPanelParts.h"

#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

InfoPanelParts& InfoPanelParts::Current() {
    static auto& parts = Engine::Application::PerRun<InfoPanelParts>();
    return parts;
}

}  // namespace Corvane::Kelvara2
