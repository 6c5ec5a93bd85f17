#pragma once

#include <string>

#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// A small badge with a caption, the child "Text".
class Bubble : public Control {
    ENGINE_CLASS(Bubble)

public:
    std::string Text() const;
    void SetText(const std::string& text);

private:
    SpriteText* Caption() const;

    mutable Engine::Ref<SpriteText> text_;
};

}  // namespace Corvane::Interface
