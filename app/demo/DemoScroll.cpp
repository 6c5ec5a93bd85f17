/*
 * Hangs a text found among the children into the scroll view's item and, at layout, takes the
 * content's length from the measured height of that text.
 */
#include "app/demo/DemoScroll.h"

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoScroll, "Corvane.Interface.DemoScroll")
void DemoScroll::Describe(Engine::ClassBuilder<DemoScroll>&) {}

void DemoScroll::OnCreate() {
    ScrollView::OnCreate();
    text_ = &ControlExtensions::NeedChild<SpriteText>(*this, "Content");
}

Control* DemoScroll::CreateItem(int section, int index) {
    Control* item = ScrollView::CreateItem(section, index);
    item->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    // The base OnCreate runs before text_ is set, so an item made during it would come without the
    // text.
    if (text_)
        text_->GetNode()->SetParent(item->GetNode(), false);
    return item;
}

void DemoScroll::OnLayout() {
    const float height = text_ ? text_->RealTextHeight() : 0;
    // Resets only on a new height, so layouts of an unchanged text leave the content alone.
    if (Dimension == 1 && height > 0 && height != ContentSize()) {
        SetContentSize(height);
        SimpleResetContent();
    }
    ScrollView::OnLayout();
}

}  // namespace Corvane::Interface
