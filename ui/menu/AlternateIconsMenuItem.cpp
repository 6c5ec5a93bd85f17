/*
 * Adds two things to the simple row: a picture chosen by the row's parameter, and an optional
 * comment that is shown at Init and wrapped again at each Update.
 */
#include "ui/menu/AlternateIconsMenuItem.h"

#include "ui/menu/MenuUtils.h"
#include "ui/menu/WrappedComment.h"

namespace Corvane::Interface::Menu {

void AlternateIconsMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                                  Engine::Node* parent) {
    SimpleMenuItem::Init(controller, builder, parent);
    constexpr float Top = 3;  // Points; the row keeps its usual height.
    if (!comment_.empty())
        WrappedComment::Show(Item(), MenuUtils::Text(comment_), parent, Top);
}

void AlternateIconsMenuItem::Update(IMenuController& /*controller*/, Engine::Node* parent) {
    // The same test as in Init, so that only a comment that was shown gets wrapped.
    if (!comment_.empty())
        WrappedComment::Wrap(Item(), parent);
}

SpriteBase* AlternateIconsMenuItem::AddIcon(IMenuBuilder& builder) {
    SpriteBase* sprite = SimpleMenuItem::AddIcon(builder);
    // The base may return no icon, and the null is passed on.
    if (sprite)
        sprite->SetTexture("Textures/Interface/AlternateIcons", Row().parameter.value_or(""));
    return sprite;
}

}  // namespace Corvane::Interface::Menu
