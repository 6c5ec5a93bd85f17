#pragma once

#include <string>

#include "engine/render/Mesh.h"
#include "engine/text/Font.h"

/// Meshes of single lines of text that can be bent: four points for each character, in pixels, with
/// the middle of the text at the origin. They are drawn with the font's glyph texture and void when
/// that is made anew.
namespace Corvane::Sky::POIMeshBuilder {

Engine::Ref<Engine::Mesh> BuildPlainTextMesh(const std::string& text,
                                             const Engine::Ref<Engine::Font>& font, int fontSize);
/// Puts a mesh right whose text is the same, after the glyph texture was made anew.
void UpdateTextMeshUV(Engine::Mesh& mesh, const std::string& text,
                      const Engine::Ref<Engine::Font>& font, int fontSize);

/// Rolls the text around the x axis, with its middle at an angle of `angleDeg` above the front.
void MakeCylindricalMesh(float angleDeg, float radius, Engine::Mesh& textMesh);

}  // namespace Corvane::Sky::POIMeshBuilder
