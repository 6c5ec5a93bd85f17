#include "engine/demo/DemoPlate.h"

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(DemoPlate, "DemoPlate")

void DemoPlate::Describe(ClassBuilder<DemoPlate>& c) {
    c.Field("color", &DemoPlate::Color);
}

void DemoPlate::OnCreate() {
    GetNode()->Add<MeshFilter>();
}

void DemoPlate::Arrange() {
    DemoWidget::Arrange();
    GetNode()->Get<MeshRenderer>()->OwnMaterial()->SetMainColor(Color);

    const Vector2 size = Area().Size();
    if (size == drawnSize_)
        return;
    drawnSize_ = size;
    const Rect quad = {-size.x / 2, -size.y / 2, size.x, size.y};
    GetNode()->Get<MeshFilter>()->SetSharedMesh(Mesh::Quad(quad));
}

}  // namespace Engine
