/*
 * Shows an alert's opening progress as the alpha of the control on the same node; it needs no box
 * size.
 */
#include "ui/toolkit/alerts/AlertFade.h"

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

ENGINE_REGISTER(AlertFade, "Corvane.Interface.AlertFade")

void AlertFade::Describe(Engine::ClassBuilder<AlertFade>&) {}

void AlertFade::UpdateAnimationState(float newState) {
    if (Control* alert = Control::GetComponent(GetNode()))
        alert->alpha = newState;
}

}  // namespace Corvane::Interface
