/*
 * Centres the children by pushing in both their side borders by half the width beyond a limit.
 */
#include "ui/demo/DemoColumn.h"

#include <algorithm>

#include "engine/scene/Node.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoColumn, "Corvane.Interface.DemoColumn")
void DemoColumn::Describe(Engine::ClassBuilder<DemoColumn>& c) {
    c.Field("_widest", &DemoColumn::widest_);
}

void DemoColumn::OnLayout() {
    const float border = WholePixel(std::max(0.0f, Size(true).x - widest_) / 2);
    // Only the change is added, so the children's own borders survive: a width of 760 adds 100,
    // the next layout nothing.
    const float change = border - border_;
    border_ = border;
    for (int i = 0; i < GetNode()->ChildCount() && change != 0; ++i) {
        if (Control* child = GetComponent(GetNode()->Child(i))) {
            child->BorderMin.x += change;
            child->BorderMax.x += change;
        }
    }
}

}  // namespace Corvane::Interface
