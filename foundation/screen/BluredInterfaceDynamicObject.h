#pragma once

#include "engine/core/Classes.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"

/// Tells the material of a drawn object which part of the picture the camera covers: "_ViewPort" is
/// x, y, width and height, 0…1. Nothing in this program makes one.
class BluredInterfaceDynamicObject : public Engine::Component {
    ENGINE_CLASS(BluredInterfaceDynamicObject)

public:
    /// That of its own node until it is set.
    Engine::Ref<Engine::MeshRenderer> mainRenderer;

    void OnWillRender(Engine::Camera& camera) override;
};
