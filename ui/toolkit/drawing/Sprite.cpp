/*
 * Builds one quad as large as the control, centred on its node, and maps the part of the picture
 * given by the uv fields onto it.
 */
#include "ui/toolkit/drawing/Sprite.h"

#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(Sprite, "Corvane.Interface.Sprite")

void Sprite::Describe(Engine::ClassBuilder<Sprite>&) {}

void Sprite::UpdateMesh() {
    const Vector2 picture = ScaledUVSize();
    const auto* filter = GetMeshFilter();
    if (picture.x == 0 || picture.y == 0 || !filter)
        return;
    const Engine::Ref<Engine::Mesh> mesh = GetMeshFilter()->OwnMesh();
    const Vector2 half = size / 2;
    // With uvScale 2, uv_left 32 and a picture 128 pixels wide, left is 32 * 2 / 128 = 0.5.
    const float left = uv_left * uvScale / picture.x;
    const float right = (uv_left + uv_width) * uvScale / picture.x;
    // uv_top counts downwards, v upwards.
    const float top = 1 - uv_top * uvScale / picture.y;
    const float bottom = 1 - (uv_top + uv_height) * uvScale / picture.y;
    mesh->SetVertices(
        {{-half.x, -half.y, 0}, {-half.x, half.y, 0}, {half.x, -half.y, 0}, {half.x, half.y, 0}});
    mesh->SetUv({{left, bottom}, {left, top}, {right, bottom}, {right, top}});
    mesh->SetTriangles({0, 1, 2, 2, 1, 3});
    mesh->RecalculateBounds();
}

}  // namespace Corvane::Interface
