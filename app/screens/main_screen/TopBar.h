#pragma once

#include <string>

#include "app/screens/widgets/AnimatedCheckBox.h"
#include "ui/toolkit/drawing/ScrollingText.h"

namespace Corvane::Kelvara2 {

/// The row at the top of the main screen: back to the previous object, the title, and buttons at
/// the right, which close up when one is missing. It only arranges them; the main screen wires
/// them.
class TopBar : public Interface::Control {
    ENGINE_CLASS(TopBar)

public:
    Engine::Ref<Interface::ScrollingText> Title;
    Engine::Ref<Interface::SpriteText> Previous;
    Engine::Ref<Interface::Button> BackButton, MenuButton, PanoramaButton, TitleButton;
    Engine::Ref<Interface::CheckBox> InfoButton;
    Engine::Ref<Interface::AnimatedCheckBox> OrreryButton;

    /// Of the text as it was set: a running title draws it twice.
    void SetTitle(const std::string& title);

    void TurnMenu(bool on);
    bool IsMenuOn() const { return isMenuOn_; }
    /// Of all that is drawn in the button.
    static void UpdateColorTag(Interface::Button& button, const std::string& tag);

    /// Without one of its parts it can't be used.
    const char* MissingPart() const;

    void OnCreate() override;
    void OnFrame() override;

private:
    void PlaceButtons();
    void PlaceTitle();
    /// Grows by what a notch takes at the top.
    void FitHeight();

    bool isMenuOn_ = true;
    float barHeight_ = 0;  // points, without the notch
    float titleWidth_ = 0;
};

}  // namespace Corvane::Kelvara2
