/*
 * Shows what another camera sees on the mesh of this node: the camera draws into a square target,
 * which the mesh's material then uses as its texture.
 */
#include "engine/demo/DemoMonitor.h"

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(DemoMonitor, "DemoMonitor")

void DemoMonitor::Describe(ClassBuilder<DemoMonitor>& c) {
    c.Field("source", &DemoMonitor::Source).Field("size", &DemoMonitor::Size);
}

void DemoMonitor::OnCreate() {
    const Ref<RenderTarget> picture = Make<RenderTarget>(Size, Size, 24);
    Source->SetTarget(picture);
    GetNode()->Get<MeshRenderer>()->OwnMaterial()->SetMainTexture(picture);
}

}  // namespace Engine
