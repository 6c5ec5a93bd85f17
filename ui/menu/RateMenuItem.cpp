/*
 * Builds the rating row from a template, ties its five check boxes together as a StarRow and hands
 * their count to the controller when the button is pressed.
 */
#include "ui/menu/RateMenuItem.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "ui/menu/IMenuBuilder.h"
#include "ui/menu/MenuUtils.h"
#include "ui/menu/TextRow.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/StarRow.h"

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
    StarRow::Stars stars;
    for (int i = 0; i < 5; ++i)
        stars.push_back(&NeedChild<CheckBox>(*row, "Stars/star" + std::to_string(i)));
    StarRow::Init(stars);
    // The handler holds its own list of the stars but counts them at the click, so it sends what
    // is ticked then.
    submit_->OnButtonClick.Set([&controller, stars](Button&) {
        controller.PlayClick();
        controller.PerformAction("RateWithValue", std::to_string(StarRow::CountOn(stars)));
    });
    row->GetNode()->SetActive(false);
    Update(controller, parent);
}

void RateMenuItem::Update(IMenuController& /*controller*/, Engine::Node* parent) {
    constexpr float StarsWidth = 220, MostWidth = 120;
    // The button gets what the stars leave, up to its limit: a list 300 wide gives 80, one 400
    // wide gives 120.
    submit_->DesignSize.x = std::min(TextRow::ListWidth(parent, *control_) - StarsWidth, MostWidth);
}

}  // namespace Corvane::Interface::Menu
