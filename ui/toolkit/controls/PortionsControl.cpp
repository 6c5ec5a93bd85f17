/*
 * Turns a list of portions into anchors, borders and design sizes for the child controls, going
 * from left to right with a running offset. Each layout first makes equal portions where none were
 * given, then places the children if their number matches. A change of children only asks for a
 * new layout, and only while the node is active.
 */
#include "ui/toolkit/controls/PortionsControl.h"

#include <cmath>

#include "engine/scene/Node.h"

using Corvane::Interface::anchor;

ENGINE_REGISTER(PortionsControl, "PortionsControl")

void PortionsControl::Describe(Engine::ClassBuilder<PortionsControl>& c) {
    c.Field("_portions", &PortionsControl::portions_);
}

void PortionsControl::SetPortions(std::vector<float> portions) {
    portions_ = std::move(portions);
    isPortionsAutoset_ = false;
}

void PortionsControl::OnLayout() {
    Control::OnLayout();
    const int count = GetNode()->ChildCount();
    const bool fits = count == int(portions_.size());
    // Equal portions made here are made anew when the number of children changes. Given ones stay,
    // and a mismatch then leaves the children as they are.
    if (portions_.empty() || (!fits && isPortionsAutoset_)) {
        portions_.assign(count, 1.0f / float(count));
        isPortionsAutoset_ = true;
    }
    if (count > 0 && count == int(portions_.size()))
        PlaceChildren();
}

void PortionsControl::PlaceChildren() {
    const int count = GetNode()->ChildCount();
    if (count == 1) {
        if (Control* only = GetComponent(GetNode()->Child(0))) {
            only->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
            only->BorderMin = only->BorderMax = {};
        }
        return;
    }
    const Engine::Vector2 points = Size(true);
    float offset = 0;
    for (int i = 0; i < count; ++i) {
        Control* child = GetComponent(GetNode()->Child(i));
        if (!child)
            continue;
        const float portion = portions_[i];
        // Widths are whole points: at width 100 three equal children get 33, 33 and 34, since the
        // last takes the rest.
        const float width = i == count - 1 ? std::trunc(points.x) - offset
                                           : std::trunc(portion < 1 ? portion * points.x : portion);
        child->Anchor = {anchor::MIN_SIDE, anchor::BOTH_SIDE};
        child->BorderMin = {offset, 0};
        child->BorderMax = {points.x - (offset + width), 0};
        child->DesignSize = {width, points.y};
        offset += width;
    }
}

void PortionsControl::OnChildrenChanged() {
    if (GetNode()->ActiveInHierarchy())
        Layout(parent());
}
