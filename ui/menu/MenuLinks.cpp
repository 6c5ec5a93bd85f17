#include "ui/menu/MenuLinks.h"

#include "engine/runtime/Application.h"

namespace Corvane::Interface::Menu {

MenuLinks& MenuLinks::Current() {
    return Engine::Application::Shared<MenuLinks>();
}

}  // namespace Corvane::Interface::Menu
