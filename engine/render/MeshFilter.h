#pragma once

#include "engine/core/Classes.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Says which mesh the renderer on the same node draws. None shows nothing.
class MeshFilter : public Component {
    ENGINE_CLASS(MeshFilter)

public:
    const Ref<Mesh>& SharedMesh() const { return mesh_; }
    void SetSharedMesh(Ref<Mesh> mesh);

    /// A mesh of this component's own: the first call replaces a shared one by a copy.
    Ref<Mesh> OwnMesh();
    void SetOwnMesh(Ref<Mesh> mesh);

private:
    Ref<Mesh> mesh_;
    bool own_ = false;
};

}  // namespace Engine
