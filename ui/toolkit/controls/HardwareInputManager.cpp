/*
 * Passes the back and menu keys and the buttons of a remote control on to listeners. `Update`
 * reads the keyboard, while the `External` functions are called with buttons already recognised;
 * both raise the same events. The events and the border flag live in one `Listeners` object for
 * the run.
 */
#include "ui/toolkit/controls/HardwareInputManager.h"

#include "engine/input/Input.h"
#include "engine/runtime/Application.h"
#include "foundation/device/ApplicationExtensions.h"

namespace Corvane::Interface::HardwareInputManager {

namespace {

struct Listeners {
    Engine::Event<> back;
    Engine::Event<> menu;
    Engine::Event<> click;
    Engine::Event<> play;
    Engine::Event<DPad> pad;
    bool blockBorderPress = false;
};

Listeners& Current() {
    // The reference is fetched on the first call and kept, so all accessors share one object.
    static auto& listeners = Engine::Application::PerRun<Listeners>();
    return listeners;
}

}  // namespace

Engine::Event<>& BackPressed() {
    return Current().back;
}

Engine::Event<>& MenuPressed() {
    return Current().menu;
}

Engine::Event<>& ClickPressed() {
    return Current().click;
}

Engine::Event<>& PlayPressed() {
    return Current().play;
}

Engine::Event<DPad>& DPadPressed() {
    return Current().pad;
}

void Update() {
    if (Engine::Input::KeyUp(Engine::Key::Escape)) {
        // Handlers replace quitting altogether: one that does nothing still keeps the program
        // open.
        if (BackPressed().HasHandlers())
            BackPressed().Raise();
        else
            ApplicationExtensions::Quit();
    }
    if (Engine::Input::KeyUp(Engine::Key::Menu))
        MenuPressed().Raise();
}

void ExternalClick(HardwareButton button) {
    switch (button) {
        case HardwareButton::Back:
            return BackPressed().Raise();
        case HardwareButton::Menu:
            return MenuPressed().Raise();
        case HardwareButton::Play:
            return PlayPressed().Raise();
        default:
            // `Click` ends here, and so does a value outside the enumeration.
            return ClickPressed().Raise();
    }
}

void ExternalDPadPress(DPad direction) {
    DPadPressed().Raise(direction);
}

bool BlockDPadBorderPress() {
    return Current().blockBorderPress;
}

void SetBlockDPadBorderPress(bool block) {
    Current().blockBorderPress = block;
}

}  // namespace Corvane::Interface::HardwareInputManager
