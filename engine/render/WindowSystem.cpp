#include "engine/render/WindowSystem.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>  // Alone in this file: it defines words such as "None".

#include <optional>

namespace Engine {

namespace {

/// Asked by SDL, a window manager may leave the window behind the others, and forgets that it was
/// maximised.
void RaiseOnX11(Display* display, ::Window window) {
    constexpr long ByThePerson = 2;
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = XInternAtom(display, "_NET_ACTIVE_WINDOW", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = ByThePerson;
    XMapRaised(display, window);
    XSendEvent(display, DefaultRootWindow(display), False,
               SubstructureNotifyMask | SubstructureRedirectMask, &event);
    XFlush(display);
}

/// None elsewhere.
std::optional<SDL_SysWMinfo> OnX11(SDL_Window* window) {
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (SDL_GetWindowWMInfo(window, &system) && system.subsystem == SDL_SYSWM_X11)
        return system;
    return {};
}

}  // namespace

void BlackenWindow(SDL_Window* window) {
    if (const auto system = OnX11(window))
        XSetWindowBackground(system->info.x11.display, system->info.x11.window, 0);
}

void RaiseWindow(SDL_Window* window) {
    if (const auto system = OnX11(window))
        return RaiseOnX11(system->info.x11.display, system->info.x11.window);
    // On Wayland no window can push itself forward, but a new one comes in front.
    const uint32_t look =
        SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN);
    SDL_HideWindow(window);
    SDL_ShowWindow(window);
    if (look == SDL_WINDOW_MAXIMIZED) {  // SDL gives the new one its former size, yet calls it so.
        SDL_RestoreWindow(window);
        SDL_MaximizeWindow(window);
    }
}

}  // namespace Engine
