/*
 * Derives its node's angle from the clock in each frame, so no angle is kept.
 */
#include "ui/toolkit/drawing/SimpleWaitWheel.h"

#include "engine/math/Quaternion.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

namespace Corvane::Interface {

ENGINE_REGISTER(SimpleWaitWheel, "Corvane.Interface.SimpleWaitWheel")

void SimpleWaitWheel::Describe(Engine::ClassBuilder<SimpleWaitWheel>& c) {
    c.Field("Speed", &SimpleWaitWheel::Speed);
}

void SimpleWaitWheel::OnFrame() {
    // At Speed 1, 2.5 seconds make 450 degrees, which leaves 90.
    const int64_t degrees = int64_t(Engine::Time::Now() * Speed * 180) % 360;
    GetNode()->SetLocalRotation(Engine::Quaternion::AngleAxis(float(-degrees), {0, 0, 1}));
}

}  // namespace Corvane::Interface
