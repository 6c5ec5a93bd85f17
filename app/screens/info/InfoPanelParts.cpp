#include "app/screens/info/InfoPanelParts.h"

#include "engine/runtime/Application.h"

namespace Corvane::Kelvara2 {

InfoPanelParts& InfoPanelParts::Current() {
    return Engine::Application::Shared<InfoPanelParts>();
}

}  // namespace Corvane::Kelvara2
