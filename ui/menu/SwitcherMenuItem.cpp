/*
 * Shows a yes-or-no setting of the controller as a row with a switcher. There can be two such
 * rows, an enabled one made by Init and a disabled one made when it is first asked for, and both
 * read and write the same setting. Update brings the current row in line with the controller, and
 * Height measures its wrapped comment.
 */
#include "ui/menu/SwitcherMenuItem.h"

#include "engine/scene/Node.h"
#include "ui/menu/MenuBuilder.h"
#include "ui/menu/MenuUtils.h"
#include "ui/menu/WrappedComment.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/Switcher.h"

namespace Corvane::Interface::Menu {

void SwitcherMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                            Engine::Node* parent) {
    // Create reads the setting through this pointer, so it comes first.
    controller_ = &controller;
    enabledItem_ = Create(builder, parent, true);
}

ListItem* SwitcherMenuItem::Create(IMenuBuilder& builder, Engine::Node* parent,
                                   bool isEnabled) const {
    auto* row = builder.Create<ListItem>("ListItem", Control::GetComponent(parent), isEnabled);
    row->SetMouseControl(false);
    row->SetText(MenuUtils::Text(text_));
    auto* switcher = builder.Create<Switcher>("Switcher", nullptr, isEnabled);
    // Set before the handler is, so the first value can't click or be written back.
    switcher->SetOn(controller_->GetBoolean(Name()), false);
    switcher->OnStateChanged.Set([controller = controller_, name = Name()](Switcher&, bool isOn) {
        controller->PlayClick();
        controller->SetBoolean(name, isOn);
    });
    row->SetRight(switcher);
    row->GetNode()->SetActive(false);
    UIUtils::ApplyStyles(row->GetNode());
    if (!comment_.empty()) {
        WrappedComment::Show(*row, MenuUtils::Text(comment_), parent);
        // As high as in rows without a comment.
        switcher->Anchor[1] = anchor::MAX_SIDE;
        // With a default height of 44 and a switcher 28 high, the border is 8, which centres it in
        // the first 44 points.
        switcher->BorderMax.y = (controller_->DefaultItemHeight() - switcher->DesignSize.y) / 2;
    }
    return row;
}

ListItem* SwitcherMenuItem::DisabledItem() const {
    // Init's builder isn't kept, so the shared one makes this row, below the same parent as the
    // enabled one.
    if (!disabledItem_)
        disabledItem_ = Create(MenuBuilder::Instance(), enabledItem_->GetNode()->Parent(), false);
    return disabledItem_.Get();
}

void SwitcherMenuItem::Update(IMenuController& controller, Engine::Node* parent) {
    ListItem* row = CurrentItem();
    if (!comment_.empty())
        WrappedComment::Wrap(*row, parent);
    auto* switcher = dynamic_cast<Switcher*>(row->Right());
    const bool isOn = controller.GetBoolean(Name());
    // If the controller did not take over what the user chose, this turns the switcher back.
    if (switcher && switcher->GetOn() != isOn)
        switcher->SetOn(isOn, switcher->GetNode()->ActiveInHierarchy());
}

float SwitcherMenuItem::Height() const {
    if (comment_.empty())
        return MenuRow::Height();
    constexpr float AroundComment = 38;  // points: the text above, and air
    // The comment's height depends on its line breaks, so it is wrapped before it is measured: 40
    // points of comment make a row of 78.
    WrappedComment::Wrap(*CurrentItem(), enabledItem_->GetNode()->Parent());
    return WrappedComment::Height(*CurrentItem()) + AroundComment;
}

}  // namespace Corvane::Interface::Menu
