/*
 * Hands the material of a drawn object the part of the picture that the rendering camera covers,
 * cut to 0…1 on each axis. The renderer is looked up on the object's own node when none is set,
 * and is then kept. Without a renderer or a material nothing happens.
 */
#include "foundation/screen/BluredInterfaceDynamicObject.h"

#include "engine/scene/Node.h"

ENGINE_REGISTER(BluredInterfaceDynamicObject, "BluredInterfaceDynamicObject")

void BluredInterfaceDynamicObject::Describe(Engine::ClassBuilder<BluredInterfaceDynamicObject>& c) {
    c.Field("mainRenderer", &BluredInterfaceDynamicObject::mainRenderer);
}

namespace {

/// Cuts off what lies outside 0…1 on one axis.
void Clip(float& start, float& length) {
    // A start of -0.25 with length 1 becomes 0 and 0.75; a start of 0.5 with length 1 stays and
    // gets length 0.5.
    if (start < 0) {
        length += start;
        start = 0;
    } else if (start + length > 1) {
        length = 1 - start;
    }
}

}  // namespace

void BluredInterfaceDynamicObject::OnWillRender(Engine::Camera& camera) {
    if (!mainRenderer)
        mainRenderer = GetNode()->Get<Engine::MeshRenderer>();
    const Engine::Ref<Engine::Material> material =
        mainRenderer ? mainRenderer->OwnMaterial() : nullptr;
    if (!material)
        return;
    Engine::Rect view = camera.Viewport();
    Clip(view.x, view.width);
    Clip(view.y, view.height);
    material->SetVector("_ViewPort", {view.x, view.y, view.width, view.height});
}
