/*
 * Moves the neighbouring dot by an animated distance that is added to the place where it started.
 */
#include "foundation/demo/DemoCurveDot.h"

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/demo/DemoDot.h"

namespace Corvane {

ENGINE_REGISTER(DemoCurveDot, "Corvane.DemoCurveDot")

void DemoCurveDot::Describe(Engine::ClassBuilder<DemoCurveDot>& c) {
    c.Field("curve", &DemoCurveDot::Curve)
        .Field("length", &DemoCurveDot::Length)
        .Field("seconds", &DemoCurveDot::Seconds);
}

void DemoCurveDot::OnStart() {
    start_ = GetNode()->Get<DemoDot>()->Offset.x;
    // Each finish starts the way back: with a length of 260, arriving at 260 makes 0 the next
    // target, and arriving at 0 makes it 260 again.
    way_.OnFinish = [this] {
        way_.StartAnimation(way_.target > 0 ? 0 : Length, way_.Current(), Curve, Seconds);
    };
    way_.StartAnimation(Length, 0, Curve, Seconds);
}

void DemoCurveDot::OnFrame() {
    GetNode()->Get<DemoDot>()->Offset.x = start_ + way_.Update(Engine::Time::Delta());
}

}  // namespace Corvane
