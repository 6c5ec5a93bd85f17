/*
 * Draws textured rectangles in immediate mode, builds rectangles as meshes, and computes a node's
 * matrix for a camera. The shorter DrawQuad overloads fill in the source rectangles and end in the
 * longest one, which emits the vertices.
 */
#include "foundation/screen/GLExt.h"

#include "engine/math/Math.h"
#include "engine/render/Immediate.h"
#include "engine/scene/Node.h"

namespace GLExt {

using Engine::Matrix4x4;
using Engine::Rect;

namespace {

// Shared by the immediate quads and the meshes, so that both lie at the same z.
constexpr float Depth = 0.1f;
constexpr Rect Whole{0, 0, 1, 1};

}  // namespace

void DrawQuad(const Rect& dstRect) {
    DrawQuad(Whole, dstRect);
}

void DrawQuad(const Rect& srcRect, const Rect& dstRect) {
    DrawQuad(srcRect, srcRect, dstRect);
}

void DrawQuad(const Rect& srcRect1, const Rect& srcRect2, const Rect& dstRect) {
    namespace Immediate = Engine::Immediate;
    // Texture coordinates are set before the vertex, since immediate mode takes the current ones
    // along with it.
    const auto corner = [&](float (Rect::*x)() const, float (Rect::*y)() const) {
        Immediate::TexCoord(0, (srcRect1.*x)(), (srcRect1.*y)());
        Immediate::TexCoord(1, (srcRect2.*x)(), (srcRect2.*y)());
        Immediate::Vertex((dstRect.*x)(), (dstRect.*y)(), Depth);
    };
    Immediate::Begin(Immediate::Quads);
    // The corners go round the edge; in a crossed order the quad would fold over itself.
    corner(&Rect::xMin, &Rect::yMax);
    corner(&Rect::xMax, &Rect::yMax);
    corner(&Rect::xMax, &Rect::yMin);
    corner(&Rect::xMin, &Rect::yMin);
    Immediate::End();
}

Engine::Ref<Engine::Mesh> CreateQuadMesh(const Rect& dstRect) {
    return Engine::Mesh::Quad(dstRect, Depth);
}

Engine::Ref<Engine::Mesh> CreateIdentityQuadMesh() {
    return CreateQuadMesh(Whole);
}

Matrix4x4 MVP(const Engine::Camera& cam, const Engine::Node& tr) {
    // Both seen from the camera's place, which keeps what is near it exact where the world's
    // numbers are large.
    Matrix4x4 view = cam.WorldToCamera();
    // The last column holds the translation. It is cleared because LocalToWorld is given the
    // camera's position already, and the offset would otherwise count twice.
    view.SetColumn(3, {0, 0, 0, 1});
    return cam.ProjectionMatrix() * view * tr.LocalToWorld(cam.GetNode()->PrecisePosition());
}

// Each value is rounded by itself: x 10.4 and width 5.4 become 10 and 5.
void RoundToInt(Rect& rect) {
    for (float* value : {&rect.x, &rect.y, &rect.width, &rect.height})
        *value = static_cast<float>(Engine::Math::RoundToInt(*value));
}

}  // namespace GLExt
