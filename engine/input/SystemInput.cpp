/*
 * SDL's events arrive through Window::SystemEvents, are translated by SystemInput into InputEvents
 * and queued in InputState, which takes them over when its next frame begins. Between events it
 * keeps just what SDL doesn't repeat: which finger has which number, and where each stick stands.
 * The constants at the end hook all this into the program as it loads, so no other code has to
 * call it by name.
 */
#include <SDL.h>

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

#include "engine/core/Log.h"
#include "engine/gui/ScreenTextFields.h"
#include "engine/input/InputState.h"
#include "engine/render/Window.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"

namespace Engine {

using namespace InputEvents;

namespace {

constexpr float StickRange = 32767;

/// A key event brings its own state: several may come in a frame, and Ctrl may be up again.
Modifiers ModifiersOf(int state) {
    // Both masks cover the left and the right key.
    return {(state & KMOD_SHIFT) != 0, (state & KMOD_CTRL) != 0};
}

Key KeyOf(SDL_Keycode code) {
    // Presses and releases both pass through here, so a renamed key also comes up under its new
    // name. Other codes are kept as they are, even those without an enumerator.
    switch (code) {
        case SDLK_AC_BACK:
            return Key::Escape;
        case SDLK_APPLICATION:
            return Key::Menu;
        default:
            return static_cast<Key>(code);
    }
}

/// Translates what the system reports about mouse, touch screen, keyboard and gamepads.
class SystemInput {
public:
    static void Take(const SDL_Event& event) {
        static auto& input = Application::PerRun<SystemInput>();
        input.Translate(event);
    }

private:
    void Translate(const SDL_Event& event) {
        switch (event.type) {
            case SDL_MOUSEMOTION:
                // SDL also makes mouse events out of touches. Taking them would report each touch
                // twice, as a finger and as the mouse.
                if (event.motion.which != SDL_TOUCH_MOUSEID)
                    Add(PointerMoved{Place(event.motion.x, event.motion.y)});
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                TranslateButton(event.button);
                break;
            case SDL_MOUSEWHEEL:
                TranslateWheel(event.wheel);
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                TranslateFinger(event.tfinger);
                break;
            case SDL_KEYDOWN:
                Add(KeyPressed{KeyOf(event.key.keysym.sym), ModifiersOf(event.key.keysym.mod),
                               event.key.repeat != 0});
                break;
            case SDL_KEYUP:
                Add(KeyReleased{KeyOf(event.key.keysym.sym)});
                break;
            case SDL_TEXTINPUT:
                // The string holds its own copy of the characters, so it can wait in the queue
                // after SDL's event is gone.
                Add(TextTyped{event.text.text});
                break;
            case SDL_TEXTEDITING:
                Add(TextComposed{event.edit.text});
                break;
            case SDL_CONTROLLERDEVICEADDED:
                // SDL reports axes and buttons only for controllers that are open. Here `which` is
                // a device index; in the other controller events it is an instance ID.
                SDL_GameControllerOpen(event.cdevice.which);
                break;
            case SDL_CONTROLLERDEVICEREMOVED:
                LoseGamepad(event.cdevice.which);
                break;
            case SDL_CONTROLLERAXISMOTION:
                TranslateAxis(event.caxis);
                break;
            case SDL_CONTROLLERBUTTONDOWN:
            case SDL_CONTROLLERBUTTONUP:
                TranslatePad(event.cbutton);
                break;
            case SDL_WINDOWEVENT:
                TranslateFocus(event.window);
                break;
            default:
                break;
        }
    }

    static void Add(Any event) { InputState::Current().Add(std::move(event)); }

    static Vector2 Place(float x, float y) {
        const Window* window = Window::Current();
        // Without a window the coordinates pass through unchanged.
        return window ? window->ToPicture({x, y}) : Vector2{x, y};
    }

    static void TranslateButton(const SDL_MouseButtonEvent& event) {
        if (event.which == SDL_TOUCH_MOUSEID)
            return;
        const bool down = event.state == SDL_PRESSED;
        // Handled before the check for left and right, which would drop it.
        if (event.button == SDL_BUTTON_X1)  // "Back"
            return down ? Add(KeyPressed{Key::Escape, {}}) : Add(KeyReleased{Key::Escape});
        if (event.button != SDL_BUTTON_LEFT && event.button != SDL_BUTTON_RIGHT)
            return;
        const int button = event.button == SDL_BUTTON_LEFT ? 0 : 1;
        const Vector2 place = Place(event.x, event.y);
        // SDL's mouse events carry no modifiers, so the keyboard is asked at the time of
        // translation.
        if (down)
            Add(ButtonPressed{button, place, ModifiersOf(SDL_GetModState())});
        else
            Add(ButtonReleased{button, place});
    }

    static void TranslateWheel(const SDL_MouseWheelEvent& event) {
        if (event.preciseY == 0)  // Sideways: no pinch begins.
            return;
        // With a flipped direction SDL gives the opposite sign: −2 becomes 2 again.
        const float turned = event.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
        Add(WheelTurned{Place(event.mouseX, event.mouseY), turned * event.preciseY});
    }

    void TranslateFinger(const SDL_TouchFingerEvent& event) {
        // SDL gives fingers as fractions of the window: 0.25 of a width of 800 is 200, which Place
        // then converts like a mouse position.
        int width = 1, height = 1;
        if (const Window* window = Window::Current())
            SDL_GetWindowSize(window->Handle(), &width, &height);
        const Vector2 place = Place(event.x * width, event.y * height);
        const int finger = NumberOf(event.fingerId);
        if (event.type == SDL_FINGERDOWN)
            return Add(FingerPressed{finger, place});
        if (event.type == SDL_FINGERMOTION)
            return Add(FingerMoved{finger, place});
        Add(FingerReleased{finger, place});
        // Frees the number only after the release was queued under it. If touches 71 and 72 have 0
        // and 1 and 71 lifts, a new touch 73 gets 0.
        fingers_[finger].reset();
    }

    /// The place in `fingers_`. Some systems name each touch anew, so free places are used again.
    int NumberOf(SDL_FingerID id) {
        constexpr std::optional<SDL_FingerID> Free;
        // Looks for the touch itself first, then for the first free place, and appends one only if
        // there is neither. Places are emptied but never removed, so the numbers of other fingers
        // stay valid.
        auto place = std::ranges::find(fingers_, std::optional(id));
        if (place == fingers_.end())
            place = std::ranges::find(fingers_, Free);
        // insert returns an iterator into the grown vector; the old one may no longer be valid.
        if (place == fingers_.end())
            place = fingers_.insert(place, Free);
        *place = id;
        return static_cast<int>(place - fingers_.begin());
    }

    static Vector2 With(Vector2 position, bool horizontal, float value) {
        (horizontal ? position.x : position.y) = value;
        return position;
    }

    void TranslateAxis(const SDL_ControllerAxisEvent& event) {
        const bool horizontal = event.axis == SDL_CONTROLLER_AXIS_LEFTX;
        if (!horizontal && event.axis != SDL_CONTROLLER_AXIS_LEFTY)
            return;
        // SDL's axes run from −32768 to 32767, so the lowest value would fall just below −1.
        const float value = std::max(-1.0f, static_cast<float>(event.value) / StickRange);
        // An axis event brings one coordinate; the other is kept from before, or a diagonal push
        // would lose half of itself.
        Vector2& stick = sticks_[event.which];
        // SDL counts downwards as positive, StickMoved upwards: a vertical −16384 becomes about
        // 0.5.
        stick = With(stick, horizontal, horizontal ? value : -value);
        Add(StickMoved{event.which, stick});
    }

    static void TranslatePad(const SDL_ControllerButtonEvent& event) {
        SDL_GameController* const gamepad = SDL_GameControllerFromInstanceID(event.which);
        // Asks for the state of all four buttons instead of using the event's, so diagonals work
        // and opposite buttons cancel out.
        const auto held = [&](SDL_GameControllerButton button) {
            return static_cast<float>(SDL_GameControllerGetButton(gamepad, button));
        };
        // The four directions are neighbours in SDL's enum, in the order up, down, left, right.
        if (event.button >= SDL_CONTROLLER_BUTTON_DPAD_UP &&
            event.button <= SDL_CONTROLLER_BUTTON_DPAD_RIGHT)
            Add(PadPressed{
                event.which,
                {held(SDL_CONTROLLER_BUTTON_DPAD_RIGHT) - held(SDL_CONTROLLER_BUTTON_DPAD_LEFT),
                 held(SDL_CONTROLLER_BUTTON_DPAD_UP) - held(SDL_CONTROLLER_BUTTON_DPAD_DOWN)}});
    }

    void LoseGamepad(SDL_JoystickID id) {
        SDL_GameControllerClose(SDL_GameControllerFromInstanceID(id));
        // An ID may be gone for good after this, so its stick is forgotten; GamepadLost makes
        // InputState do the same.
        sticks_.erase(id);
        Add(GamepadLost{id});
    }

    static void TranslateFocus(const SDL_WindowEvent& event) {
        if (event.event == SDL_WINDOWEVENT_FOCUS_LOST)
            Add(FocusLost{});
        // SDL begins with it switched on, and input methods would take away plain keys.
        if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED &&
            !ScreenTextFields::Current().WithKeyboard())
            SDL_StopTextInput();
    }

    std::vector<std::optional<SDL_FingerID>> fingers_;  // Those on the screen.
    std::map<SDL_JoystickID, Vector2> sticks_;
};

/// Gamepads that are there already are reported too.
void LookForGamepads(const Options& options) {
    // Failure costs only the gamepads: it is logged, and the start goes on.
    if (options.display == DisplayMode::Window && SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        Log::Warning(std::string("No gamepads: ") + SDL_GetError());
}

const bool looked = Runtime::AtStart(LookForGamepads);
// The comma drops the result of the call and gives the constant a value to be initialized with.
const bool left = (Application::OnReset([] { SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER); }), true);
const Subscription reported = Window::SystemEvents().Add(&SystemInput::Take);

}  // namespace

}  // namespace Engine
