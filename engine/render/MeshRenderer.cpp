/*
 * Holds the materials for a node's mesh and works out the box that the mesh fills in the world.
 * The mesh is looked up through the node's MeshFilter at each call, so a change there shows at
 * once. OnEnable and OnDisable enter the renderer in RendererList and take it out again.
 */
#include "engine/render/MeshRenderer.h"

#include <algorithm>
#include <cmath>

#include "engine/render/MeshFilter.h"
#include "engine/render/RendererList.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(MeshRenderer, "MeshRenderer")

void MeshRenderer::Describe(ClassBuilder<MeshRenderer>& c) {
    c.Field("materials", &MeshRenderer::SharedMaterials, &MeshRenderer::TakeMaterials)
        .Field("neverCull", &MeshRenderer::NeverCull)
        .Field("coarseness", &MeshRenderer::Coarseness);
}

// Notes the ids of unshared materials that arrive through the field, because IsShared alone
// wouldn't tell MakeOwn to copy them. This has to happen before the list is moved away.
void MeshRenderer::TakeMaterials(Materials materials) {
    borrowed_.clear();
    for (const Ref<Material>& material : materials) {
        if (material && !material->IsShared())
            borrowed_.push_back(material->InstanceId());
    }
    materials_ = std::move(materials);
}

void MeshRenderer::MakeOwn(Ref<Material>& slot) const {
    if (slot && (slot->IsShared() || std::ranges::count(borrowed_, slot->InstanceId())))
        slot = Make<Material>(*slot);
}

Ref<Material> MeshRenderer::SharedMaterial() const {
    return materials_.empty() ? nullptr : materials_[0];
}

void MeshRenderer::SetSharedMaterial(Ref<Material> material) {
    if (materials_.empty())
        materials_.resize(1);
    materials_[0] = std::move(material);
}

const MeshRenderer::Materials& MeshRenderer::OwnMaterials() {
    for (Ref<Material>& slot : materials_)
        MakeOwn(slot);
    return materials_;
}

Ref<Material> MeshRenderer::OwnMaterial() {
    if (!materials_.empty())
        MakeOwn(materials_[0]);
    return SharedMaterial();
}

Mesh* MeshRenderer::GetMesh() const {
    const auto* filter = GetNode()->Get<MeshFilter>();
    return filter ? filter->SharedMesh().Get() : nullptr;
}

Engine::Bounds MeshRenderer::Bounds() const {
    const Mesh* mesh = GetMesh();
    const Vector3 position = GetNode()->Position();
    if (!mesh)
        return {position, {}};
    const Engine::Bounds local = mesh->Bounds();
    const Vector3& e = local.extents;
    // An infinite extent times a zero in the matrix would give NaN, so such a box is returned as
    // it is, unmoved.
    if (!std::isfinite(e.SqrLength()))
        return local;
    const Matrix4x4 m = GetNode()->LocalToWorld();
    // The absolute values make each world axis reach the farthest corner: extents (2, 1, 3) turned
    // by 90° about y become (3, 1, 2).
    const auto reach = [&](float x, float y, float z) {
        return std::abs(x) * e.x + std::abs(y) * e.y + std::abs(z) * e.z;
    };
    return {m.TransformPoint(local.center),
            {reach(m.m00, m.m01, m.m02), reach(m.m10, m.m11, m.m12), reach(m.m20, m.m21, m.m22)}};
}

void MeshRenderer::OnEnable() {
    RendererList::Add(*this);
}

void MeshRenderer::OnDisable() {
    RendererList::Remove(*this);
}

}  // namespace Engine
