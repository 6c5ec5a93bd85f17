/*
 * Shows a star as a point below a given parent, and can restart the time of its selection on
 * request.
 */
#include "app/core/stars/StarPoint.h"

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Kelvara2::StarPoint, "Corvane.Kelvara2.StarPoint")

namespace Corvane::Kelvara2 {

void StarPoint::Describe(Engine::ClassBuilder<StarPoint>& c) {
    c.Field("ResetSelectionTime", &StarPoint::ResetSelectionTime);
}

void StarPoint::Init(Sky::Star& star, Engine::Node* parent) {
    SetCurrentStar(&star);
    GetNode()->SetParent(parent, false);
}

void StarPoint::OnFrame() {
    // Clearing the flag makes each request count once. The time is renewed before the base class
    // runs its frame, so that frame already sees it.
    if (ResetSelectionTime) {
        ResetSelectionTime = false;
        selectionTime = Engine::Time::RealSinceStart();
    }
    StarSelectedSceneObject::OnFrame();
}

}  // namespace Corvane::Kelvara2
