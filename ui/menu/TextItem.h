#pragma once

#include "ui/menu/TextRow.h"

namespace Corvane::Interface::Menu {

/// A text, and nothing to press.
class TextItem : public TextRow {
public:
    /// `text` is a text key.
    TextItem(std::string name, const std::string& text);

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;

protected:
    std::string BuildText() const override { return text_; }
    std::string ColorKey() const override { return "cellDarkTextColor"; }

private:
    std::string text_;
};

}  // namespace Corvane::Interface::Menu
