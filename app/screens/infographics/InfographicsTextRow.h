#pragma once

#include "app/screens/infographics/InfographicsRow.h"

namespace Corvane::Kelvara2 {

/// A figure without a picture: its name, and its value beside it.
class InfographicsTextRow : public InfographicsRow {
    ENGINE_CLASS(InfographicsTextRow)

public:
    SpriteText* Key() const { return key_.Get(); }
    SpriteText* Value() const { return value_.Get(); }
    /// The lines below both cells.
    bool IsSeparatorVisible() const;
    void SetSeparatorVisible(bool isVisible);

    /// Wraps the texts for a list of this width. Points.
    void SetExpectedWidth(float width);
    /// Points; `defaultHeight` is that of a row with one line.
    float CalcHeight(float defaultHeight) const;

private:
    Engine::Ref<SpriteText> key_, value_;
    Engine::Ref<Control> leftSeparator_, rightSeparator_;
};

}  // namespace Corvane::Kelvara2
