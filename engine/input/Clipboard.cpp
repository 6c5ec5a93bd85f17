#include "engine/input/Clipboard.h"

#include <SDL_clipboard.h>
#include <SDL_error.h>

#include "engine/core/Log.h"
#include "engine/render/Window.h"
#include "engine/runtime/Application.h"

namespace Engine::Clipboard {

namespace {

/// Stands in while there is no window.
std::string& OwnText() {
    static auto& text = Application::PerRun<std::string>();
    return text;
}

}  // namespace

std::string Get() {
    if (!Window::Current())
        return OwnText();
    char* text = SDL_GetClipboardText();
    const std::string result = text ? text : "";
    SDL_free(text);
    return result;
}

void Set(const std::string& text) {
    if (!Window::Current())
        OwnText() = text;
    else if (SDL_SetClipboardText(text.c_str()) != 0)
        Log::Warning(std::string("Clipboard: ") + SDL_GetError());
}

}  // namespace Engine::Clipboard
