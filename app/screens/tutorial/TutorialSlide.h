#pragma once

#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2 {

/// A slide of the tutorial: a title, a picture, and a text below it.
class TutorialSlide : public Interface::Control {
    ENGINE_CLASS(TutorialSlide)
public:
    Engine::Ref<Interface::SpriteText> Title, Text;
    Engine::Ref<Interface::Sprite> Image, TitleIcon;
    Engine::Ref<Interface::Control> Content, Header;

    void OnLayout() override;

private:
    void LayoutHeader();
    void KeepTogether();
    void LayoutImage();
};

}  // namespace Corvane::Kelvara2
