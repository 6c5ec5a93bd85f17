/*
 * Feeds pointer, key and text events into the input state and checks how immediate controls and
 * screen text fields respond, first by their values and then by a reference picture.
 */
#include "engine/gui/Gui.h"

#include "engine/gui/ScreenTextField.h"
#include "engine/input/InputState.h"
#include "tests/support/PictureTest.h"

namespace Engine {
namespace {

using namespace InputEvents;

class Panel : public Component {
public:
    std::string Text = "typed";
    int Clicks = 0;

protected:
    void OnGui() override {
        Gui::Box({10, 10, 120, 20}, "FPS avr: 60");
        // Adds one for each call in which the button reports a click, so a click reported in two
        // frames would show as 2.
        Clicks += Gui::Button({10, 40, 120, 40}, "Button");
        // The result is stored and handed in again with the next call, so a text set from outside,
        // such as "short", has to replace the one being edited.
        Text = Gui::TextField({10, 90, 120, 24}, Text, {.FontSize = 16, .Color = {1, 1, 0, 1}});
    }
};

class GuiTest : public PictureTest {
protected:
    GuiTest() {
        AddCamera({0.1f, 0.3f, 0.3f, 1});
        panel_ = Node::Create("Panel")->Add<Panel>();
    }

    /// From the upper left, as in OnGui.
    void Click(float x, float y) {
        // Input counts y from below: on a screen 180 high, 60 from the top becomes 120.
        const Vector2 place = {x, static_cast<float>(Screen::Height()) - y};
        InputState::Current().Add(ButtonPressed{0, place, {}});
        InputState::Current().Add(ButtonReleased{0, place});
        RunFrames(3);
    }

    Panel* panel_;
};

TEST_F(GuiTest, ButtonsAndFieldsTakeInput) {
    RunFrames();
    Click(60, 60);
    // This lands on the box, which spans 10 to 30 from the top, so the count stays at 1.
    Click(60, 20);
    EXPECT_EQ(panel_->Clicks, 1);
    Click(120, 100);
    InputState::Current().Add(TextTyped{" more"});
    RunFrames();
    EXPECT_EQ(panel_->Text, "typed more");
    panel_->Text = "short";
    RunFrames();
    EXPECT_EQ(panel_->Text, "short");
}

TEST_F(GuiTest, LooksLikeThis) {
    ScreenTextField selected(nullptr), scrolled(nullptr), composing(nullptr);
    float y = 20;
    for (ScreenTextField* field : {&selected, &scrolled, &composing}) {
        // Top and bottom margins add up to 150, which leaves each field 30 of the 180 pixels: 20
        // to 50, 60 to 90 and 100 to 130.
        field->SetMargins(150, static_cast<int>(y), 20, 160 - static_cast<int>(y) - 10);
        field->SetTextPixels(18);
        field->SetColor(1, 1, 1, 1);
        y += 40;
    }
    selected.SetText("Mars 火星");
    scrolled.SetText("a text that is longer than its field");
    RunFrames();
    const auto press = [](float fromTop) { return ButtonPressed{0, {155, 180 - fromTop}, {}}; };
    const auto release = ButtonReleased{0, {155, 0}};
    for (const Any& event :
         std::vector<Any>{press(30), release, KeyPressed{Key::A, {.control = true}}, press(110),
                          release, TextTyped{"ka"}, TextComposed{"せい"}})
        InputState::Current().Add(event);
    ExpectPicture("gui");
}

}  // namespace
}  // namespace Engine
