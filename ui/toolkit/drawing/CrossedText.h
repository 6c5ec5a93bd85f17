#pragma once

#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// A text (child "Text") that a line (child "Line") strikes out from corner to corner. Both have
/// this control's colour.
class CrossedText : public Colored {
    ENGINE_CLASS(CrossedText)

public:
    const std::string& Text() const;
    /// The control gets the text's width.
    void SetText(const std::string& text);
    void SetCharacterSize(float size);

    void OnCreate() override;
    void OnLayout() override;

private:
    void FindParts() const;
    void FitLine();
    void TakeColor(Colored* child) const;

    mutable Engine::Ref<SpriteText> text_;
    mutable Engine::Ref<Sprite> line_;
    float fittedSize_ = 0;  // The character size that the line belongs to
};

}  // namespace Corvane::Interface
