/*
 * Offers a row of stars and a button that sends the rating. Init finds the controls, turns the
 * stars on and hooks up the clicks; a tap on a star sets them all anew, and the button counts
 * those that are on. The stars themselves hold the rating, so there is no second value to keep in
 * step.
 */
#include "ui/menu_search_text/menu/RateMenuItem.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "ui/menu_search_text/menu/IMenuBuilder.h"
#include "ui/menu_search_text/menu/MenuUtils.h"
#include "ui/menu_search_text/menu/TextRow.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface::Menu {

using ControlExtensions::NeedChild;

void RateMenuItem::Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) {
    controller_ = &controller;
    auto* row =
        builder.CreateWithFullPath<ListItem>("Templates/Interface/ListItemRate", parent, true);
    control_ = row;
    if (!textColorTag_.empty())
        row->SetTextColorTag(textColorTag_);
    row->SetText(MenuUtils::Text(Name()));
    submit_ = &NeedChild<Button>(*row, "ButtonSubmit");
    for (size_t i = 0; i < stars_.size(); ++i) {
        stars_[i] = &NeedChild<CheckBox>(*row, "Stars/star" + std::to_string(i));
        stars_[i]->SetOn(true);
    }
    // A loop of its own, because each handler copies the whole array and must not get one that is
    // half filled.
    for (size_t i = 0; i < stars_.size(); ++i)
        stars_[i]->OnButtonClick.Set([stars = stars_, i](Button&) { ChangeStarsState(stars, i); });
    submit_->OnButtonClick.Set([&controller, stars = stars_](Button&) {
        controller.PlayClick();
        const auto rating = std::ranges::count_if(stars, [](const auto& s) { return s->GetOn(); });
        controller.PerformAction("RateWithValue", std::to_string(rating));
    });
    row->GetNode()->SetActive(false);
    Update(controller, parent);
}

void RateMenuItem::ChangeStarsState(const Stars& stars, size_t last) {
    // A tap on star 2 leaves stars 0 to 2 on, a rating of 3. Star 0 is on after any tap.
    for (size_t i = 0; i < stars.size(); ++i)
        stars[i]->SetOn(i <= last);
}

void RateMenuItem::Update(IMenuController& /*controller*/, Engine::Node* parent) {
    constexpr float StarsWidth = 220, MostWidth = 120;
    // A list of 300 points leaves 80 for the button; from 340 on it stays at 120.
    submit_->DesignSize.x = std::min(TextRow::ListWidth(parent, *control_) - StarsWidth, MostWidth);
}

}  // namespace Corvane::Interface::Menu
