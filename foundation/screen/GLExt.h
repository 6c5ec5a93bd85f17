#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Rect.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"

/// Rectangles for immediate drawing, and the matrix that puts a node on a camera's picture.
namespace GLExt {

// One rectangle, with the matrices that the caller has loaded. Source rectangles are texture
// coordinates, the whole picture without one.

void DrawQuad(const Engine::Rect& dstRect);
void DrawQuad(const Engine::Rect& srcRect, const Engine::Rect& dstRect);
/// For texture units 0 and 1.
void DrawQuad(const Engine::Rect& srcRect1, const Engine::Rect& srcRect2,
              const Engine::Rect& dstRect);

Engine::Ref<Engine::Mesh> CreateQuadMesh(const Engine::Rect& dstRect);
/// Over (0, 0) to (1, 1).
Engine::Ref<Engine::Mesh> CreateIdentityQuadMesh();

/// From the node's own coordinates to clip space.
Engine::Matrix4x4 MVP(const Engine::Camera& cam, const Engine::Node& tr);

void RoundToInt(Engine::Rect& rect);

}  // namespace GLExt
