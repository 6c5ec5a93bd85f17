/*
 * Steps a runtime with two text fields frame by frame and checks which input the fields keep and
 * which the program still sees. Events are queued first and take effect in the next step; the
 * fields report changes through callbacks that run on another thread.
 */
#include "engine/gui/ScreenTextField.h"

#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/bridge/Bridge.h"
#include "engine/input/Clipboard.h"
#include "engine/input/InputState.h"
#include "engine/render/Window.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"

namespace Engine {
namespace {

using namespace InputEvents;
using testing::ElementsAre;

/// Two fields side by side, each 200 pixels wide, on a screen of 400 × 100.
class ScreenTextFieldTest : public testing::Test {
protected:
    // The callback holds this object's address, so a Field must stay where it was made. The text
    // field is declared last and so destroyed first, while the members its callback writes still
    // exist.
    struct Field {
        std::vector<std::string> changes;  // Only read them between frames.
        std::thread::id thread;
        std::unique_ptr<Android::TextField> field;

        Field(int left, int right)
            : field(Bridge::Current().TextFields().Make([this](const std::string& text) {
                  changes.push_back(text);
                  thread = std::this_thread::get_id();
              })) {
            field->SetMargins(left, 0, right, 0);
        }
        Android::TextField* operator->() { return field.get(); }
    };

    // Static, because it runs while the fixture's members are still being initialized.
    static Options FixedTime() {
        Options options;
        options.frameTime = 0.02;
        options.size = {400, 100};
        return options;
    }

    void Frame(std::vector<Any> events) {
        for (Any& event : events)
            InputState::Current().Add(std::move(event));
        runtime_.Step();
    }
    void Click(float x) { Frame({ButtonPressed{0, {x, 50}, {}}, ButtonReleased{0, {x, 50}}}); }
    void Press(Key key, Modifiers modifiers = {}) {
        Frame({KeyPressed{key, modifiers}, KeyReleased{key}});
    }

    // Declared before the fields, so it exists when they ask for the current bridge and is
    // destroyed after them.
    Runtime runtime_{FixedTime()};
    Field left_{0, 200};
    Field right_{200, 0};
};

TEST_F(ScreenTextFieldTest, TypingGoesToTheFieldThatWasPressed) {
    Frame({TextTyped{"lost"}});
    Click(300);
    EXPECT_TRUE(right_->HasKeyboard());
    // A press on a field is the field's own; the program must not take it for a click.
    EXPECT_FALSE(Input::Button(0));
    Frame({TextTyped{"Márs "}, TextTyped{"火星"}});
    // Each typed piece causes a call of its own, with the whole text so far and not just the
    // addition.
    EXPECT_THAT(right_.changes, ElementsAre("Márs ", "Márs 火星"));
    EXPECT_TRUE(right_.thread != std::this_thread::get_id());
    EXPECT_EQ(left_->GetText(), "");

    Press(Key::Return);
    EXPECT_FALSE(right_->HasKeyboard());
    Frame({TextTyped{"lost"}});
    EXPECT_EQ(right_->GetText(), "Márs 火星");
}

TEST_F(ScreenTextFieldTest, AShortcutCountsAlsoWhenCtrlIsUpAgainInTheSameFrame) {
    left_->SetText("Mars");
    Click(100);
    SDL_Event a{};
    a.type = SDL_KEYDOWN;
    // Ctrl appears here only as a modifier of the A key, with no key event of its own. "Mars" must
    // still be selected, or typing would give "MarsIo".
    a.key.keysym = {.scancode = SDL_SCANCODE_A, .sym = SDLK_a, .mod = KMOD_LCTRL, .unused = 0};
    Window::SystemEvents().Raise(a);
    Frame({TextTyped{"Io"}});
    EXPECT_EQ(left_->GetText(), "Io");
}

// The interface deletes a character itself wherever it sees the key.
TEST_F(ScreenTextFieldTest, OnlyEscapeReachesTheProgram) {
    left_->SetText("ab");
    Click(300);
    right_->SetText("x👩‍🚀");
    Frame({KeyPressed{Key::Backspace, {}}});
    EXPECT_FALSE(Input::AnyKey());
    EXPECT_EQ(right_->GetText(), "x");
    EXPECT_EQ(left_->GetText(), "ab");
    Press(Key::Escape);
    EXPECT_TRUE(Input::KeyUp(Key::Escape));

    // Hiding the field takes the keyboard from it. Backspace stays hidden from the program even
    // so, while M now gets through.
    right_->SetVisibility(false);
    EXPECT_FALSE(right_->HasKeyboard());
    Frame({KeyPressed{Key::Backspace, {}}});
    EXPECT_FALSE(Input::KeyDown(Key::Backspace));
    EXPECT_EQ(right_->GetText(), "x");
    Press(Key::M);
    EXPECT_TRUE(Input::KeyDown(Key::M));
}

TEST_F(ScreenTextFieldTest, CursorsCountUtf16Units) {
    // The rocket takes two UTF-16 units, so the borders in this text are 0, 1, 3 and 4. Position 2
    // lies inside the pair and moves on to 3. From the end, two steps left go from 4 to 3 and then
    // to 1.
    left_->SetText("a🚀b", 3);
    EXPECT_EQ(left_->GetSelectionStart(), 3);
    left_->SetText("a🚀b", 2);  // Inside the pair.
    EXPECT_EQ(left_->GetSelectionStart(), 3);
    Click(199);
    Press(Key::Left, {.shift = true});
    Press(Key::Left, {.shift = true});
    EXPECT_EQ(left_->GetSelectionStart(), 1);
    EXPECT_EQ(left_->GetSelectionEnd(), 4);
}

TEST_F(ScreenTextFieldTest, ClipboardAndSelection) {
    left_->SetText("Mars and Venus");
    // The drag ends at 399, far outside the left field, which stops at 200; the field still
    // follows it and selects to the end.
    Frame({ButtonPressed{0, {0, 50}, {}}, PointerMoved{{399, 50}}, ButtonReleased{0, {399, 50}}});
    Press(Key::X, {.control = true});
    EXPECT_EQ(left_->GetText(), "");
    EXPECT_EQ(Clipboard::Get(), "Mars and Venus");
    Press(Key::V, {.control = true});
    Press(Key::V, {.control = true});
    EXPECT_EQ(left_->GetText(), "Mars and VenusMars and Venus");
    // SetText, the cut and the two pastes: a change made by the program is reported as well.
    EXPECT_EQ(left_.changes.size(), 4u);
}

TEST_F(ScreenTextFieldTest, AnotherFingerIsTheProgramsOwn) {
    left_->SetVisibility(false);
    right_->SetText("Mars");
    // Finger 0 belongs to the right field. Finger 1 is where the hidden left field would be, so it
    // goes to the program, which counts one touch.
    Frame({FingerPressed{0, {399, 50}}, FingerPressed{1, {100, 50}}});
    EXPECT_EQ(Input::TouchCount(), 1);
    Frame({FingerMoved{1, {50, 50}}});
    EXPECT_EQ(Input::PointerPosition().x, 50);
    // The other finger's move must not drag the cursor, which stays behind the four letters.
    EXPECT_EQ(right_->GetSelectionStart(), 4);
    Frame({FingerReleased{1, {50, 50}}});
    Frame({FingerReleased{0, {399, 50}}});
    EXPECT_FALSE(Input::Button(0));
}

TEST_F(ScreenTextFieldTest, DestroyedFieldGivesUpTheKeyboard) {
    Click(300);
    // The field is destroyed while it holds the keyboard; afterwards both keys and clicks at its
    // place must reach the program.
    right_.field.reset();
    Press(Key::M);
    EXPECT_TRUE(Input::KeyDown(Key::M));
    Click(300);
    EXPECT_TRUE(Input::Button(0));
}

}  // namespace
}  // namespace Engine
