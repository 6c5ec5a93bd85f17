/*
 * Stretches the scroll view's item over both axes and moves the existing "Content" node into it.
 */
#include "ui/demo/DemoScroll.h"

#include "engine/scene/Node.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoScroll, "Corvane.Interface.DemoScroll")
void DemoScroll::Describe(Engine::ClassBuilder<DemoScroll>&) {}

Control* DemoScroll::CreateItem(int section, int index) {
    Control* item = ScrollView::CreateItem(section, index);
    item->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    // A missing child is tolerated; the item is then returned as the base made it, apart from its
    // anchor.
    if (Engine::Node* content = GetNode()->Find("Content"))
        content->SetParent(item->GetNode(), false);
    return item;
}

}  // namespace Corvane::Interface
