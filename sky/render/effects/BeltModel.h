/*
 * Declares the lowest level of a belt: a component for each mesh into which a group's quads are
 * split.
 */
#pragma once

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"

namespace Corvane::Sky::Vexa {

class BeltGroup;

/// Draws one mesh of a group.
class BeltModel : public Engine::Component {
    ENGINE_CLASS(BeltModel)
public:
    static BeltModel* Create(BeltGroup& group);

    Engine::Ref<BeltGroup> group;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    // Set by the belt after Create, and shown from the next ManualUpdate on.
    Engine::Ref<Engine::Mesh> mesh;

    void ManualUpdate();
};

}  // namespace Corvane::Sky::Vexa
