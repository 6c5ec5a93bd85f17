/*
 * Adds a badge at the right of a simple menu row and keeps its number current, whether the count
 * comes before or after the row is built.
 */
#include "ui/menu/NewsFeedMenuItem.h"

#include "ui/menu/IMenuBuilder.h"

namespace Corvane::Interface::Menu {

void NewsFeedMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                            Engine::Node* parent) {
    SimpleMenuItem::Init(controller, builder, parent);
    auto* badge = builder.CreateWithFullPath<Interface::Control>(
        "Templates/Interface/NewsFeed/MenuItemCounter", nullptr, true);
    counter_ = badge->GetNode()->GetInChildren<SpriteText>(true);
    Item().SetRight(badge);
    // Shows a count that came before there was a badge.
    OnUpdateNewsCount(count_);
}

void NewsFeedMenuItem::OnUpdateNewsCount(int count) {
    constexpr int Most = 99;
    count_ = count;
    if (!counter_)
        return;
    // 99 is shown as "99", 100 as "99+".
    counter_->SetText(count > Most ? std::to_string(Most) + "+" : std::to_string(count));
    Item().Right()->GetNode()->SetActive(count > 0);
}

}  // namespace Corvane::Interface::Menu
