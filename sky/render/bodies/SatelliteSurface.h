/*
 * Declares what the dot and the model of a satellite share: the satellite, the matrix for shaders,
 * and a ready flag that derived classes may answer in their own way. Init must come before the
 * transformation has any effect.
 */
#pragma once

#include "engine/math/Color.h"
#include "engine/math/Matrix4x4.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

class SatelliteSolarObject;

/// One of the two ways in which an Earth satellite is drawn.
class SatelliteSurface : public Engine::Component {
    ENGINE_CLASS(SatelliteSurface)
public:
    // Not owned. Null until Init, and UpdateTransformation does nothing while it is.
    SatelliteSolarObject* satelliteObject = nullptr;
    Engine::Matrix4x4 mvp1 = Engine::Matrix4x4::Identity;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    bool IsVisible = false;
    float Size = 0;

    virtual bool IsReady() const { return isReady_; }
    virtual void SetIsReady(bool ready) { isReady_ = ready; }
    void OnFrame() override;
    virtual void UpdateColor(const Engine::Color& color);
    virtual void UpdateTransformation();

    virtual void Init(SatelliteSolarObject& satellite, Engine::Node& parent);
    void SurfaceUpdate() { UpdateTransformation(); }

protected:
    /// Of everything below the node.
    void ForEachMaterial(const std::function<void(Engine::Material&)>& action) const;

private:
    bool isReady_ = false;
};

}  // namespace Corvane::Sky
