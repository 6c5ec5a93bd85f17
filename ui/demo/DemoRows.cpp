/*
 * Shows controls that already exist as list items, collecting them once at creation.
 */
#include "ui/demo/DemoRows.h"

#include "engine/scene/Node.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoRows, "Corvane.Interface.DemoRows")
void DemoRows::Describe(Engine::ClassBuilder<DemoRows>&) {}

void DemoRows::OnCreate() {
    ListControl::OnCreate();
    const Engine::Node* rows = GetNode()->Find("Rows");
    // Without a "Rows" child the list stays empty. Children without a control are skipped, so an
    // index counts controls, not nodes.
    for (int i = 0; rows && i < rows->ChildCount(); ++i) {
        if (auto* row = rows->Child(i)->Get<Control>())
            rows_.push_back(row);
    }
}

int DemoRows::ItemCount(int) {
    return static_cast<int>(rows_.size());
}

Control* DemoRows::CreateItem(int, int index) {
    return rows_[index].Get();
}

// CreateItem hands out the same controls again, so none may be destroyed.
bool DemoRows::WillItemDestroy(Control*, int, int) {
    return false;
}

float DemoRows::GetItemSpace(int, int index) {
    return rows_[index]->DesignSize.y;
}

}  // namespace Corvane::Interface
