#include "app/core/scene/IMainScreen.h"

#include "engine/core/Ref.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

IMainScreen* IMainScreen::Current() {
    static Engine::Ref<IMainScreen> current;
    static const bool cleared = (Engine::Application::OnReset([] { current = nullptr; }), true);
    static_cast<void>(cleared);
    if (!current)
        current = Engine::Node::FindFirst<IMainScreen>();
    return current.Get();
}

}  // namespace Corvane::Kelvara2
