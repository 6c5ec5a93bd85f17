/*
 * Hangs one filter into the input state that offers each event to the text fields and, when they
 * refuse it, to the web views.
 */
#include "engine/gui/ScreenInput.h"

#include "engine/gui/ScreenTextFields.h"
#include "engine/gui/ScreenWebViews.h"
#include "engine/input/InputState.h"

namespace Engine::ScreenInput {

void Follow() {
    InputState::Current().Filter = [](const InputEvents::Any& event) {
        return ScreenTextFields::Current().Take(event) || ScreenWebViews::Current().Take(event);
    };
}

}  // namespace Engine::ScreenInput
