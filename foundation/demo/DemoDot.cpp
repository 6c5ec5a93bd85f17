/*
 * Draws a square as a quad with a plain colour material, and sets its size and place anew in each
 * late frame. Other components move it by writing to its offset.
 */
#include "foundation/demo/DemoDot.h"

#include "engine/render/Material.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "foundation/demo/DemoPage.h"
#include "foundation/screen/GLExt.h"

namespace Corvane {

ENGINE_REGISTER(DemoDot, "Corvane.DemoDot")

void DemoDot::Describe(Engine::ClassBuilder<DemoDot>& c) {
    c.Field("offset", &DemoDot::Offset)
        .Field("size", &DemoDot::Size)
        .Field("color", &DemoDot::Color);
}

void DemoDot::OnCreate() {
    const auto material = Engine::Make<Engine::Material>(Engine::Shader::Find("Engine/Color"));
    // The colour is read once, so a later change of the field doesn't reach the material.
    material->SetMainColor(Color);
    GetNode()->Add<Engine::MeshFilter>()->SetSharedMesh(GLExt::CreateIdentityQuadMesh());
    GetNode()->Add<Engine::MeshRenderer>()->SetSharedMaterial(material);
}

void DemoDot::OnLateFrame() {
    const float pixels = Size * DemoPage::PixelsPerPoint();
    GetNode()->SetLocalScale({pixels, pixels, 1});
    // Points count downwards, so adding the size gives the lower left corner: offset (10, 20) and
    // size 12 put the node at (10, 32).
    GetNode()->SetLocalPosition(DemoPage::PlaceOf({Offset.x, Offset.y + Size}));
}

}  // namespace Corvane
