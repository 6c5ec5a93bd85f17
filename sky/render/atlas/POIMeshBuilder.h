#pragma once

#include <string>

#include "engine/render/Mesh.h"
#include "engine/text/Font.h"
#include "sky/render/atlas/FeatureData.h"

/// Meshes of single lines of text that can be bent: four points for each character, in pixels, with
/// the middle of the text at the origin. They are drawn with the font's glyph texture and void when
/// that is made anew.
namespace Corvane::Sky::POIMeshBuilder {

Engine::Ref<Engine::Mesh> BuildPlainTextMesh(const std::string& text,
                                             const Engine::Ref<Engine::Font>& font, int fontSize);
/// Puts a mesh right whose text is the same, after the glyph texture was made anew.
void UpdateTextMeshUV(Engine::Mesh& mesh, const std::string& text,
                      const Engine::Ref<Engine::Font>& font, int fontSize);

/// Lays the text on a sphere of radius 1, a little above the ground and half as wide as the place
/// whose middle it covers.
void MakeSphericalMesh(const FeatureData& data, Engine::Mesh* textMesh);
/// A place's name on the sphere.
Engine::Ref<Engine::Mesh> MakeMesh(const FeatureData& data, const Engine::Ref<Engine::Font>& font,
                                   int fontSize);
/// How far above the ground that is, in radii.
float HeightOf(const FeatureData& data);
/// Half the longitudes that it covers, in radians.
float HalfSpanOf(const FeatureData& data);

/// Puts them into the glyph texture, so that it needn't be made anew later.
void RequestCharacters(const std::string& text, const Engine::Ref<Engine::Font>& font,
                       int fontSize);

/// Rolls the text around the x axis, with its middle at an angle of `angleDeg` above the front.
void MakeCylindricalMesh(float angleDeg, float radius, Engine::Mesh& textMesh);

}  // namespace Corvane::Sky::POIMeshBuilder
