#pragma once

#include "engine/math/Color.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/ViewTransform.h"

/// Draws meshes with materials into the active target. Cameras, immediate drawing and blits stand
/// on it. With a context only.
namespace Engine::Painter {

/// What holds for everything that one camera draws.
struct Surroundings {
    Matrix4x4 worldToView = Matrix4x4::Identity;
    DoubleVector cameraPosition;
    Vector3 lightDirection{0, 0, -1};  // From the surface to the light
    Color lightColor = Color::White;
    float pixelSize = 1;  // of lengths that are given in pixels
    Vector4 taps01;
    Vector4 taps23;
};
Surroundings& Current();

/// The place of what is drawn. Shaders get from it what they ask for.
struct Placement {
    Matrix4x4 objectToClip;      // For the card's depth
    const Node* node = nullptr;  // Without one, the next matrix holds.
    Matrix4x4 objectToWorld = Matrix4x4::Identity;
};

/// Gets the card ready for one pass of a material, with the values that it has now. False when its
/// shader is missing or doesn't compile.
bool Use(Material& material, int pass, const Placement& placement);

/// All passes of the material.
void Draw(Mesh& mesh, int subMesh, Material& material, const Placement& placement);

/// A quad over the active target's viewport, texture coordinates 0…1.
void DrawOverTarget(Material& material, int pass);

/// Copies "_MainTex" as it is; in the pass `AddingPass` it adds it to what is there.
Material& CopyMaterial();
constexpr int AddingPass = 1;

}  // namespace Engine::Painter
