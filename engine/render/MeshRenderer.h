#pragma once

#include <vector>

#include "engine/core/Classes.h"
#include "engine/math/Bounds.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Draws the mesh of the `MeshFilter` on the same node, for cameras whose mask has the node's
/// layer.
///
/// Submesh i is drawn with the material in slot i. Further materials draw the last submesh once
/// more; submeshes without a material aren't drawn. An empty slot draws nothing.
class MeshRenderer : public Component {
    ENGINE_CLASS(MeshRenderer)

public:
    using Materials = std::vector<Ref<Material>>;

    /// What is in the slots.
    const Materials& SharedMaterials() const { return materials_; }
    void SetSharedMaterials(Materials materials) { materials_ = std::move(materials); }
    /// Slot 0; none when there is no slot.
    Ref<Material> SharedMaterial() const;
    void SetSharedMaterial(Ref<Material> material);

    /// The first call replaces materials that came from files, templates or the node that this one
    /// is a copy of by copies that belong to this renderer; the shared calls then return these too.
    /// Materials made in code stay as they are: others go on writing to them.
    const Materials& OwnMaterials();
    /// The same for slot 0 alone.
    Ref<Material> OwnMaterial();
    /// Slot 0 only; the others stay.
    void SetOwnMaterial(Ref<Material> material) { SetSharedMaterial(std::move(material)); }

    /// The mesh's box, turned and moved into the world and widened to its axes.
    Engine::Bounds Bounds() const;

    /// Drawn wherever it is.
    bool NeverCull = false;

    /// For soft glows that add their light: above 1, they are drawn in a picture so many times
    /// narrower and lower, which is then laid over the view. Nothing that was drawn before hides
    /// them.
    int Coarseness = 1;

    /// What it draws; null when there is nothing.
    Mesh* GetMesh() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    // Files, templates and living originals give their materials this way.
    void TakeMaterials(Materials materials);
    void MakeOwn(Ref<Material>& slot) const;

    Materials materials_;
    std::vector<int> borrowed_;  // Ids of materials that the node's original draws with too
};

}  // namespace Engine
