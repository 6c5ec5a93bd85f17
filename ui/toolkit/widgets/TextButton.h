#pragma once

#include <optional>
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

    float CharacterSize() const;
    void SetCharacterSize(float size);

    /// Of caption, border and icon.
    Engine::Color Color() const;
    void SetColor(const Engine::Color& color);
    /// Of caption and icon.
    float TextAlpha() const;
    void SetTextAlpha(float alpha);
    float BorderAlpha() const;
    void SetBorderAlpha(float alpha);

    bool HasIcon() const { return Icon() != nullptr; }
    bool IsIconActive() const;
    void SetIsIconActive(bool active);
    float IconSize() const;

    void OnStart() override;
    void OnLayout() override;

protected:
    // Null when the template has none.
    SpriteText* Caption() const { return GetParts().caption.Get(); }
    SpriteBase* Border() const { return GetParts().border.Get(); }
    SpriteBase* Icon() const { return GetParts().icon.Get(); }

private:
    struct Parts {
        Engine::Ref<SpriteText> caption;
        Engine::Ref<SpriteBase> border;
        Engine::Ref<SpriteBase> icon;
        // As the template has them; the layout changes them
        float borderMin = 0;
        float borderMax = 0;
        float iconHeight = 0;
    };
    // Found at the first question: a button may get its caption before it is first shown.
    const Parts& GetParts() const;

    mutable std::optional<Parts> parts_;
};

}  // namespace Corvane::Interface
