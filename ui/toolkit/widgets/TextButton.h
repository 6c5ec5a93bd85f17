#pragma once

#include <string>

#include "ui/toolkit/drawing/SpriteBase.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

/// A button as wide as its caption needs. Children: "Text", "Border" and, if it has one, "Icon",
/// which stands right of the caption and is as high. Lengths are points.
class TextButton : public Button {
    ENGINE_CLASS(TextButton)

public:
    static constexpr float BORDERS = 16;

    /// It never gets narrower.
    float MinWidth = 0;

    std::string Text() const;
    /// The width follows.
    void SetText(const std::string& text);

    float Width() const { return DesignSize.x; }
    /// Becomes a multiple of 4 points.
    void SetWidth(float width);
    float Height() const { return DesignSize.y; }
    void SetHeight(float height) { DesignSize.y = height; }
    /// To what caption and icon need now.
    void UpdateWidth() { SetWidth(DesiredWidth()); }
    float DesiredWidth() const;
    float GetDesiredWidth(const std::string& text, bool hasIcon) const;
    /// The room beside the caption.
    float GetBorders(bool hasIcon) const;
    float GetTextWidth(const std::string& text) const;

    int CharacterSize() const;
    void SetCharacterSize(int size);

    /// Of caption, border and icon.
    Engine::Color Color() const;
    void SetColor(const Engine::Color& color);
    /// Of caption and icon.
    float TextAlpha() const;
    void SetTextAlpha(float alpha);
    float BorderAlpha() const;
    void SetBorderAlpha(float alpha);

    bool HasIcon() const { return bool(iconSprite_); }
    bool IsIconActive() const;
    void SetIsIconActive(bool active);
    float IconSize() const;

    void OnCreate() override;
    void OnStart() override;
    void OnLayout() override;

protected:
    Engine::Ref<SpriteText> text_;
    Engine::Ref<SpriteBase> border_;
    Engine::Ref<SpriteBase> iconSprite_;

private:
    float borderMax_ = 0;  // The caption's own borders
    float borderMin_ = 0;
};

}  // namespace Corvane::Interface
