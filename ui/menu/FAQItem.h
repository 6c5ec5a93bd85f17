#pragma once

#include <string>

#include "ui/menu/TextRow.h"

namespace Corvane::Interface::Menu {

/// A question in the list at the top of the page, or further down the same with its answer. A tap
/// scrolls from one to the other.
class FAQItem : public TextRow {
public:
    /// Texts as people read them. `targetRow` comes to the top of the page after a tap.
    FAQItem(std::string name, std::string question, std::string answer, int targetRow);

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;

protected:
    std::string BuildText() const override;
    std::string ColorKey() const override { return "FAQContentColor"; }

private:
    std::string question_;
    std::string answer_;
    int targetRow_;
};

}  // namespace Corvane::Interface::Menu
