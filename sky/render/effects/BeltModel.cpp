/*
 * Shows one of a group's meshes with the group's material, on a child node of the group's. Belt
 * sets the mesh after creation, and each update writes mesh and material only where they differ
 * from what is shown.
 */
#include "sky/render/effects/BeltModel.h"

#include "sky/render/effects/BeltGroup.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::Vexa::BeltModel, "Corvane.Sky.Vexa.BeltModel")

namespace Corvane::Sky::Vexa {

void BeltModel::Describe(Engine::ClassBuilder<BeltModel>&) {}

BeltModel* BeltModel::Create(BeltGroup& group) {
    Engine::Node* node = Helper::CreateSceneObject("Model", group.GetNode());
    node->SetLayer(group.GetNode()->Layer());
    auto* model = node->Add<BeltModel>();
    model->group = &group;
    group.models.emplace_back(model);
    return model;
}

void BeltModel::ManualUpdate() {
    if (!group)
        return;
    if (!meshFilter)
        meshFilter = Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    if (!meshRenderer)
        meshRenderer = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    if (meshFilter->SharedMesh() != mesh) {
        // The helper remembers a single object, so the filter's pair must be closed before the
        // renderer's is opened further down.
        Helper::BeginStealthSet(meshFilter.Get());
        meshFilter->SetSharedMesh(mesh);
        Helper::EndStealthSet();
    }
    if (meshRenderer->SharedMaterial() != group->material) {
        Helper::BeginStealthSet(meshRenderer.Get());
        meshRenderer->SetSharedMaterial(group->material);
        Helper::EndStealthSet();
    }
}

}  // namespace Corvane::Sky::Vexa
