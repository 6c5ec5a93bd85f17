#pragma once

#include "engine/math/Color.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Rect.h"
#include "engine/render/Mesh.h"

namespace Engine {

class Material;

/// Simple shapes, drawn at once into the active target:
///
///     if (!material->SetPass(0))
///         return;
///     Immediate::PushMatrix();
///     Immediate::LoadOrtho();
///     Immediate::Begin(Immediate::Quads);
///     …
///     Immediate::End();
///     Immediate::PopMatrix();
///
/// Inside a camera's hooks positions are in the world, as that camera sees it, until another matrix
/// is loaded. Without a context nothing happens.
namespace Immediate {

enum Shape { Quads, Triangles, Lines };

// Each entry of the stack keeps the model and the projection together.

void PushMatrix();
void PopMatrix();
/// Of the model; the projection stays.
void LoadIdentity();
/// The matrix acts before the present one.
void MultMatrix(const Matrix4x4& matrix);
/// The target's rectangle is 0…1 in x and y. z from -100 to 100 is inside.
void LoadOrtho();
/// The same with any edges.
void LoadPixelMatrix(float left, float right, float bottom, float top);

/// Pixels of the active target. One that a camera's OnPreRender sets holds for this camera.
void Viewport(const Rect& pixels);
/// The active viewport.
void Clear(bool depth, bool colour, const Engine::Color& background);

void Begin(Shape shape);
/// For the next vertices, like the texture coordinates of unit 0 or 1.
void Color(const Engine::Color& color);
void TexCoord(int unit, float x, float y);
void Vertex(float x, float y, float z);
void End();

void DrawMesh(Mesh& mesh, const Matrix4x4& matrix);

/// What `Material::SetPass` does.
bool Use(Material& material, int pass);

/// While it lives, these are the matrices; afterwards those before it, whatever was pushed.
class Matrices {
public:
    Matrices(const Matrix4x4& model, const Matrix4x4& projection);
    ~Matrices();
    Matrices(const Matrices&) = delete;
    Matrices& operator=(const Matrices&) = delete;

private:
    size_t depth_;
};

}  // namespace Immediate

}  // namespace Engine
