/*
 * Builds the line from its template, sets its text and leaves it inactive.
 */
#include "ui/menu/CopyrightMenuItem.h"

#include "engine/scene/Node.h"
#include "ui/menu/IMenuBuilder.h"
#include "ui/menu/LinkItem.h"
#include "ui/menu/MenuUtils.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface::Menu {

void CopyrightMenuItem::Init(IMenuController& /*controller*/, IMenuBuilder& builder,
                             Engine::Node* parent) {
    control_ = builder.CreateWithFullPath<Interface::Control>("Templates/Interface/Menu/Copyright",
                                                              parent, true);
    // The key is turned into text first, because the year's placeholder stands in that text, not
    // in the key.
    ControlExtensions::NeedChild<SpriteText>(*control_, "Text")
        .SetText(LinkItem::WithYear(MenuUtils::Text(text_)));
    // Nothing in this class activates it again; that is left to the user of Control().
    control_->GetNode()->SetActive(false);
}

}  // namespace Corvane::Interface::Menu
