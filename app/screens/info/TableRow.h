#pragma once

#include <string>

#include "engine/math/Color.h"
#include "ui/toolkit/drawing/Sprite9.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// One line of a table: what it is about, and the value.
class TableRow : public Control {
    ENGINE_CLASS(TableRow)

public:
    /// Of the width that the left column gets.
    float leftRatio = 0.45f;
    /// Points that a row is higher than its texts.
    float rowDistance = 14;

    /// Points, for the texts as they are.
    float Height() const;
    void SetExpectedWidth(float width);
    void SetTexts(const std::string& left, const std::string& right);
    /// The ground of both columns.
    void Colorize(const Engine::Color& color);

    void OnCreate() override;

private:
    Engine::Ref<SpriteText> left_, right_;
    Engine::Ref<Sprite9> leftBack_, rightBack_;
    Engine::Ref<Control> leftPart_, rightPart_;
};

}  // namespace Corvane::Interface
