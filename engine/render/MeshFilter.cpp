/*
 * Holds one mesh and whether it is this component's own; OwnMesh copies a shared one and remembers
 * that until SetSharedMesh clears the mark.
 */
#include "engine/render/MeshFilter.h"

namespace Engine {

ENGINE_REGISTER(MeshFilter, "MeshFilter")

void MeshFilter::Describe(ClassBuilder<MeshFilter>& c) {
    c.Field("mesh", &MeshFilter::mesh_);
}

void MeshFilter::SetSharedMesh(Ref<Mesh> mesh) {
    mesh_ = std::move(mesh);
    own_ = false;
}

Ref<Mesh> MeshFilter::OwnMesh() {
    // Without a mesh there is nothing to copy, and null is returned.
    if (!own_ && mesh_)
        mesh_ = Make<Mesh>(*mesh_);
    own_ = true;
    return mesh_;
}

void MeshFilter::SetOwnMesh(Ref<Mesh> mesh) {
    mesh_ = std::move(mesh);
    own_ = true;
}

}  // namespace Engine
