/*
 * Builds a sphere node from a filter with a coarse mesh and a renderer with a newly made material,
 * so each sphere can be coloured alone.
 */
#include "engine/render/Primitives.h"

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"

namespace Engine::Primitives {

Node* Sphere() {
    constexpr int Segments = 8;
    Node* node = Node::Create("Sphere");
    node->Add<MeshFilter>()->SetSharedMesh(Mesh::Sphere(Segments));
    node->Add<MeshRenderer>()->SetSharedMaterial(Make<Material>(Shader::Find("Engine/Lit")));
    return node;
}

}  // namespace Engine::Primitives
