#include "engine/bridge/TextFields.h"

#include "engine/gui/ScreenTextField.h"

namespace Engine::Android {

std::unique_ptr<TextField> TextFields::Make(TextChanged textChanged) {
    return std::make_unique<ScreenTextField>(std::move(textChanged));
}

}  // namespace Engine::Android
