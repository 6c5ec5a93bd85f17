/*
 * Makes groups on child nodes of a belt's node, in the same layer, and passes the belt's update on
 * to their models.
 */
#include "sky/render/effects/BeltGroup.h"

#include "sky/render/effects/Belt.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::Vexa::BeltGroup, "Corvane.Sky.Vexa.BeltGroup")

namespace Corvane::Sky::Vexa {

void BeltGroup::Describe(Engine::ClassBuilder<BeltGroup>&) {}

// The textures are still unset on return; GetGroup fills them in and keeps the group in the belt's
// list.
BeltGroup* BeltGroup::Create(Belt& belt) {
    Engine::Node* node = Helper::CreateSceneObject("Group", belt.GetNode());
    node->SetLayer(belt.GetNode()->Layer());
    auto* group = node->Add<BeltGroup>();
    group->belt = &belt;
    return group;
}

void BeltGroup::ManualUpdate() {
    for (const auto& model : models) {
        if (model)
            model->ManualUpdate();
    }
}

}  // namespace Corvane::Sky::Vexa
