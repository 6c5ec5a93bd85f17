/*
 * Sets the immediate-mode viewport to `rect` before rendering, without looking at the camera that
 * is passed in.
 */
#include "foundation/screen/CameraViewPortFix.h"

#include "engine/render/Immediate.h"

ENGINE_REGISTER(CameraViewPortFix, "CameraViewPortFix")

void CameraViewPortFix::Describe(Engine::ClassBuilder<CameraViewPortFix>& c) {
    c.Field("rect", &CameraViewPortFix::rect);
}

void CameraViewPortFix::OnPreRender(Engine::Camera&) {
    Engine::Immediate::Viewport(rect);
}
