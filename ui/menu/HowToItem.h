#pragma once

#include <string>

#include "ui/menu/TextRow.h"

namespace Corvane::Interface::Menu {

/// A heading with a text below it: how something is done, or what a word means.
class HowToItem : public TextRow {
public:
    /// Texts as people read them.
    HowToItem(std::string name, std::string title, std::string text);

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    /// Help can't be hidden.
    void SetIsVisible(bool /*visible*/) override {}

protected:
    std::string BuildText() const override;
    std::string ColorKey() const override { return "HowToTitleColor"; }

private:
    std::string title_;
    std::string text_;
};

}  // namespace Corvane::Interface::Menu
