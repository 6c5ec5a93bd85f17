/*
 * Builds a text row for a question alone or with its answer; a tap asks the controller to scroll.
 */
#include "ui/menu/FAQItem.h"

#include "ui/menu/IMenuController.h"

namespace Corvane::Interface::Menu {

FAQItem::FAQItem(std::string name, std::string question, std::string answer, int targetRow)
    : TextRow(std::move(name)),
      question_(std::move(question)),
      answer_(std::move(answer)),
      targetRow_(targetRow) {}

void FAQItem::Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) {
    ListItem& row = MakeRow(builder, parent);
    Text().colorTag = "FAQDefaultColor";
    // The controller is held by reference and must outlive the row. The target travels as text: 12
    // becomes "12".
    row.OnButtonClick.Set([&controller, target = std::to_string(targetRow_)](Button&) {
        controller.PerformAction("ScrollToRow", target);
    });
}

std::string FAQItem::BuildText() const {
    const std::string color = ColorToHex(Color());
    if (answer_.empty())
        return Colored(question_, color);
    // A blank line parts the two; without a question the answer starts at once.
    return question_ + (question_.empty() ? "" : "\n\n") + Colored(answer_, color);
}

}  // namespace Corvane::Interface::Menu
