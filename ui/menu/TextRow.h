#pragma once

#include <string>

#include "engine/math/Color.h"
#include "ui/menu/IMenuItem.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface::Menu {

/// Base of the rows that are a wrapped text and as high as that. Parts of it have colours of their
/// own, so it is built anew when the style changes.
class TextRow : public IMenuItem {
public:
    explicit TextRow(std::string name) : name_(std::move(name)) {}

    /// "1a2b3cff", without the last two digits where nothing shows through.
    static std::string ColorToHex(const Engine::Color& color, bool withAlpha = true);
    /// Points that rows of the list on this node have in width; `row` is one of them.
    static float ListWidth(const Engine::Node* list, const Interface::Control& row);
    static std::string Colored(const std::string& text, const std::string& hexColor);

    void Update(IMenuController& controller, Engine::Node* parent) override;
    Interface::Control* Control() const override { return row_.Get(); }
    float Space() const override;
    std::string Name() const override { return name_.empty() ? "Credits" : name_; }
    void SetIsVisible(bool visible) override { isVisible_ = visible; }

protected:
    /// With the colours of the present style.
    virtual std::string BuildText() const = 0;
    /// Of the part whose change makes the text be built anew.
    virtual std::string ColorKey() const = 0;
    const Engine::Color& Color() const { return color_; }

    /// The row, inactive, with its text.
    ListItem& MakeRow(IMenuBuilder& builder, Engine::Node* parent);
    SpriteText& Text() const { return *text_; }
    bool IsVisible() const { return isVisible_; }

private:
    /// To the width of the list, less the text's own borders.
    void Wrap(const Engine::Node* parent) const;

    std::string name_;
    Engine::Ref<ListItem> row_;
    Engine::Ref<SpriteText> text_;
    Engine::Color color_;
    bool isVisible_ = true;
};

}  // namespace Corvane::Interface::Menu
