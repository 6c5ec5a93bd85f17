/*
 * Hands input to the text fields and remembers which one has the keyboard and which one is being
 * dragged in. Events enter through `Take`, whose answer tells whether a field claimed them; a
 * press looks for the topmost visible field, and later moves and releases count only for the
 * pointer that pressed. Fields are held as plain pointers, so each must be removed before it is
 * gone.
 */
#include "engine/gui/ScreenTextFields.h"

#include <SDL_keyboard.h>

#include "engine/gui/ScreenInput.h"
#include "engine/gui/ScreenTextField.h"
#include "engine/render/Window.h"
#include "engine/runtime/Runtime.h"

namespace Engine {

using namespace InputEvents;

namespace {

// The initialiser does the work: it hooks the drawing into the Gui step of the frame.
const bool drawn = Runtime::AtStep(FrameStep::Gui, [] { ScreenTextFields::Current().Draw(); });

/// Input methods work, and their windows open, only while somebody types.
void ShowInputMethod(bool shown) {
    if (!Window::Current())
        return;
    if (shown)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

// Joins lambdas into one visitor. A handler for the exact type of an event is preferred to the
// generic one at the end, which lets the rest pass.
template <class... Handlers>
struct Overloaded : Handlers... {
    using Handlers::operator()...;
};

}  // namespace

ScreenTextFields& ScreenTextFields::Current() {
    static ScreenTextFields fields;
    return fields;
}

void ScreenTextFields::Add(ScreenTextField& field) {
    fields_.push_back(&field);
    ScreenInput::Follow();
}

// The field must still be whole here, since giving up the keyboard calls its `Compose`.
void ScreenTextFields::Remove(ScreenTextField& field) {
    std::erase(fields_, &field);
    if (dragged_ == &field)
        dragged_ = nullptr;
    if (keyboard_ == &field)
        GiveKeyboard(nullptr);
}

void ScreenTextFields::GiveKeyboard(ScreenTextField* field) {
    if (keyboard_ == field)
        return;
    // What was still being composed would otherwise stay visible in the field that loses the
    // keyboard.
    if (keyboard_)
        keyboard_->Compose("");
    keyboard_ = field;
    ShowInputMethod(field != nullptr);
}

bool ScreenTextFields::Take(const Any& event) {
    return std::visit(
        Overloaded{
            [&](const ButtonPressed& e) {
                return e.button == 0 && Press(Mouse, e.position, e.modifiers.shift);
            },
            [&](const FingerPressed& e) { return Press(e.finger, e.position, false); },
            [&](const PointerMoved& e) {
                // The field follows the mouse, yet the event goes on to others; the move of a
                // finger that selects text does not.
                Drag(Mouse, e.position);
                return false;
            },
            [&](const FingerMoved& e) { return Drag(e.finger, e.position); },
            [&](const ButtonReleased& e) { return e.button == 0 && Release(Mouse); },
            [&](const FingerReleased& e) { return Release(e.finger); },
            [&](const KeyPressed& e) {
                if (keyboard_ && e.key != Key::Escape) {
                    keyboard_->PressKey(e.key, e.modifiers);
                    // Return has just made the field give up the keyboard, but others may see it
                    // as well.
                    return e.key != Key::Return && e.key != Key::KeypadEnter;
                }
                // Each field's owner would take it as meant for his text.
                return e.key == Key::Backspace && !fields_.empty();
            },
            [&](const TextTyped& e) {
                if (keyboard_)
                    keyboard_->Type(e.text);
                return true;
            },
            [&](const TextComposed& e) {
                if (keyboard_)
                    keyboard_->Compose(e.text);
                return true;
            },
            [&](const FocusLost&) {
                // The release may never arrive when another window has the focus.
                dragged_ = nullptr;
                return false;
            },
            [](const auto&) { return false; },
        },
        event);
}

bool ScreenTextFields::Press(int pointer, Vector2 position, bool select) {
    // From the back, because later fields lie on top.
    const auto hit = std::find_if(fields_.rbegin(), fields_.rend(), [&](ScreenTextField* field) {
        return field->visible_ && field->Area().Contains(position);
    });
    if (hit == fields_.rend())
        return false;
    // `GiveKeyboard` does nothing for the field that has it already, so only the way through null
    // starts the input method again.
    if (pointer != Mouse)
        GiveKeyboard(nullptr);  // That on the screen comes back if somebody has put it away.
    GiveKeyboard(*hit);
    dragged_ = *hit;
    pointer_ = pointer;
    dragged_->Press(position, select);
    return true;
}

bool ScreenTextFields::Drag(int pointer, Vector2 position) {
    if (!dragged_ || pointer != pointer_)
        return false;
    dragged_->Drag(position);
    return true;
}

bool ScreenTextFields::Release(int pointer) {
    // The drag ends only for the pointer that began it; releases of others, or without a drag, are
    // not claimed.
    return pointer == pointer_ && std::exchange(dragged_, nullptr) != nullptr;
}

void ScreenTextFields::Draw() {
    for (ScreenTextField* field : fields_) {
        if (field->visible_)
            field->Draw();
    }
}

}  // namespace Engine
