#pragma once

#include "engine/render/Mesh.h"
#include "engine/text/Font.h"
#include "sky/render/atlas/FeatureData.h"

/// Names with a soft dark edge, for the shader "Sky/Names". Each character has two squares: first
/// come those of all edges, then those of all letters. Second texture coordinates run from 0 to 1
/// over the glyph and go on around it; red is 0 for an edge and 1 for a letter.
namespace Corvane::Sky::NameMesh {

Engine::Ref<Engine::Mesh> Make(const FeatureData& feature, const Engine::Ref<Engine::Font>& font,
                               int fontSize);
void SetAlpha(Engine::Mesh& mesh, float alpha);

}  // namespace Corvane::Sky::NameMesh
