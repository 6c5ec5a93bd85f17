/*
 * Checks a text field whose real input is a native field of the device, replaced here by
 * RecordingBridge. The bridge notes the calls the widget makes and holds the text and selection
 * that the widget reads and changes. Tests play the device by setting these values or calling
 * textChanged, then run a frame so that the widget can react.
 */
#include "ui/toolkit/widgets/EditText.h"

#include <gtest/gtest.h>

#include "engine/input/InputState.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/FixedTime.h"
#include "tests/support/RecordingBridge.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

class EditTextTest : public testing::Test {
protected:
    // The children come before the EditText, so it finds them when it is added. The frame and the
    // layout then bring the field to its place.
    EditTextTest() : runtime_(FixedTime(1000, 800)) {
        Dispatcher::Instance()->Ensure();
        Node* node = Node::Create("Field");
        clear = Node::Create("ClearButton", node)->Add<Button>();
        placeHolder = Node::Create("PlaceHolder", node)->Add<SpriteText>();
        field = node->Add<EditText>();
        field->forcedScale = 1;
        field->DesignSize = {200, 40};
        field->BorderMin.x = 200;  // 100 to the right of the middle
        runtime_.Step();
        field->Layout(nullptr);
    }
    // Before the device, which hears of it.
    ~EditTextTest() override {
        // A test may have destroyed the field already, in which case the reference is empty.
        if (field)
            DestroyNow(field->GetNode());
    }

    Runtime runtime_;
    RecordingBridge device;
    Ref<Button> clear;
    Ref<SpriteText> placeHolder;
    Ref<EditText> field;
};

TEST_F(EditTextTest, LiesOverItsControlWhileThatIsSeen) {
    // The margins are left, top, right and bottom. The field is 200 × 40 with its middle at x =
    // 600, so it spans 500 to 700 of 1000 and 380 to 420 of 800.
    EXPECT_THAT(device.TakeCalls(), testing::Contains("TextField.SetMargins(500, 380, 300, 380)"));
    field->GetNode()->SetActive(false);
    field->GetNode()->SetActive(true);
    // Nothing has moved, so this layout must not send the margins again. TakeCalls emptied the
    // list before, which leaves just the two changes of visibility.
    field->Layout(nullptr);
    EXPECT_THAT(device.TakeCalls(), testing::ElementsAre("TextField.SetVisibility(false)",
                                                         "TextField.SetVisibility(true)"));
}

TEST_F(EditTextTest, ReportsWhatWasTyped) {
    std::vector<std::string> texts;
    const Subscription change = field->OnTextChanged.Add(
        [&](EditText&, const std::string& text) { texts.push_back(text); });
    for (const std::string text : {"Mars", ""}) {
        device.textFields.textChanged(text);
        runtime_.Step();
        EXPECT_EQ(clear->alpha, text.empty() ? 0 : 1);
        EXPECT_EQ(placeHolder->GetNode()->ActiveSelf(), text.empty());
    }
    EXPECT_EQ(texts, (std::vector<std::string>{"Mars", ""}));

    // A copy, so the callback can still be called after the field is gone, as a device that
    // answers late would do. It must then do nothing.
    const auto late = device.textFields.textChanged;
    DestroyNow(field->GetNode());
    late("Moon");
    runtime_.Step();
    EXPECT_EQ(texts.size(), 2);
}

TEST_F(EditTextTest, RefusesTextsThatAreTooLong) {
    field->maxCharacters = 5;
    // Length counts UTF-16 units. A planet takes two, so two planets make 4 and fit while three
    // make 6 and do not. "Élara" fits with 5 units, though it has 6 bytes in UTF-8.
    const std::pair<const char*, bool> cases[] = {{"Venus", true},
                                                  {"Saturn", false},
                                                  {"🪐🪐", true},
                                                  {"🪐🪐🪐", false},
                                                  {"Élara", true}};
    for (const auto& [text, accepted] : cases) {
        // A refused text leaves the field as it was, so the empty text tells refusal from
        // acceptance.
        device.textFields.text.clear();
        field->SetText(text);
        EXPECT_EQ(field->GetText(), accepted ? text : "");
    }
}

TEST_F(EditTextTest, DeletesWholeCharacters) {
    struct Case {
        std::string text;
        int start;
        int end;
        std::string left;
        int cursor;
    };
    // Places count UTF-16 units too: in "a🪐b", 3 lies right behind the planet, and both its units
    // go at once. An accent goes together with its letter, and a selection may run backwards, as
    // from 4 to 1.
    const Case cases[] = {{"Saturn", 3, 3, "Saurn", 2}, {"Saturn", 1, 4, "Srn", 1},
                          {"Saturn", 4, 1, "Srn", 1},   {"Saturn", 0, 0, "Saturn", 0},
                          {"a🪐b", 3, 3, "ab", 1},    {"xe\u0301", 3, 3, "x", 1}};
    for (const Case& c : cases) {
        // The widget deletes by itself only with a hardware keyboard; otherwise it must leave the
        // device's text alone.
        for (const bool hasKeyboard : {false, true}) {
            device.textFields.text = c.text;
            device.textFields.selectionStart = c.start;
            device.textFields.selectionEnd = c.end;
            device.textFields.hasKeyboard = hasKeyboard;
            InputState::Current().Add(InputEvents::KeyPressed{Key::Backspace, {}});
            // Pressed and released within one frame, the key must still count once, and it is up
            // again for the next case.
            InputState::Current().Add(InputEvents::KeyReleased{Key::Backspace});
            runtime_.Step();
            EXPECT_EQ(device.textFields.text, hasKeyboard ? c.left : c.text);
            if (hasKeyboard) {
                EXPECT_EQ(device.textFields.selectionStart, c.cursor) << c.text;
            }
        }
    }
}

}  // namespace
}  // namespace Corvane::Interface
