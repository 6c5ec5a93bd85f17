/*
 * Makes up to three child controls from templates and, at each layout, sets the horizontal borders
 * of the middle one so that it fills what the side ones leave. The children are made once and the
 * borders that the middle one came with are kept. OnLayout adds the room of the sides to those
 * kept values, so repeated layouts do not add up.
 */
#include "ui/toolkit/controls/NavigationBar.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

ENGINE_REGISTER(NavigationBar, "Corvane.Interface.NavigationBar")

void NavigationBar::Describe(Engine::ClassBuilder<NavigationBar>& c) {
    c.Field("leftObject", &NavigationBar::leftObject)
        .Field("centerObject", &NavigationBar::centerObject)
        .Field("rightObject", &NavigationBar::rightObject);
}

void NavigationBar::OnCreate() {
    Control::OnCreate();
    ForceInit();
}

void NavigationBar::ForceInit() {
    // The flag is set before anything is made, so OnCreate after an early call does not make a
    // second set of children.
    if (initDone_)
        return;
    initDone_ = true;
    LeftControl = MakeControl(leftObject);
    CenterControl = MakeControl(centerObject);
    if (CenterControl) {
        const auto* text = dynamic_cast<SpriteText*>(CenterControl.Get());
        isCenterText_ = text && text->HorizontalAlignment() == HorizontalAlignment::Center;
        originalCenterMinBorder_ = CenterControl->BorderMin;
        originalCenterMaxBorder_ = CenterControl->BorderMax;
    }
    RightControl = MakeControl(rightObject);
    Utils::SetLayerRecursively(GetNode(), GetNode()->Layer());
}

Control* NavigationBar::MakeControl(const Engine::Ref<Engine::Template>& original) {
    if (!original)
        return nullptr;
    Engine::Node* node = Engine::Instantiate(original, GetNode());
    node->SetName(original->Root().Name());
    Control* control = GetComponent(node);
    if (!control)
        Engine::Log::Error(GetNode()->Path() + ": NavigationBar: " + node->Name() +
                           " has no control");
    return control;
}

void NavigationBar::OnLayout() {
    Control::OnLayout();
    if (LeftControl) {
        LeftControl->Anchor[0] = anchor::MIN_SIDE;
        centerMinBorder_ = RoomOf(*LeftControl, LeftControl->BorderMin.x);
    }
    if (RightControl) {
        RightControl->Anchor[0] = anchor::MAX_SIDE;
        centerMaxBorder_ = RoomOf(*RightControl, RightControl->BorderMax.x);
    }
    if (!CenterControl)
        return;
    CenterControl->Anchor[0] = anchor::BOTH_SIDE;
    float& min = CenterControl->BorderMin.x;
    float& max = CenterControl->BorderMax.x;
    min = centerMinBorder_ + originalCenterMinBorder_.x;
    max = centerMaxBorder_ + originalCenterMaxBorder_.x;
    constexpr float LeastTitle = 60;  // points
    // Equal borders keep centred text in the middle of the bar. In a bar of 320, borders of 80 and
    // 40 give 2 * 80 + 60 = 220, which fits, so both become 80. With 140 and 40 it would be 340,
    // so they stay unequal and the text leaves the middle.
    if (isCenterText_ && 2 * std::max(min, max) + LeastTitle <= Size(true).x)
        min = max = std::max(min, max);
}

float NavigationBar::RoomOf(const Control& side, float border) const {
    // Goes through pixels, as the two scales may differ: 50 wide with a border of 10 at scale 2
    // takes 120 points of a bar at scale 1.
    return (side.sufficient_size(true, true).x + border) * side.PixelScale() / PixelScale();
}

}  // namespace Corvane::Interface
