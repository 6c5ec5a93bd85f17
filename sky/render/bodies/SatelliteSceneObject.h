#pragma once

#include <map>

#include "sky/render/bodies/SatelliteModelSurface.h"
#include "sky/render/bodies/SatellitePointSurface.h"
#include "sky/render/bodies/SkySceneObject.h"
#include "sky/render/trajectories/PlainLineMesh.h"

namespace Corvane::Sky {

/// An Earth satellite: a dot with a short trail, and from near a model. The owner calls `Create`,
/// then `UpdateVisibility` in each frame.
class SatelliteSceneObject : public SkySceneObject {
    ENGINE_CLASS(SatelliteSceneObject)
public:
    SatelliteSolarObject* satellite = nullptr;
    Engine::Color spriteColor = Engine::Color::Clear;  // what the dot has now
    Engine::Color pointColor = Engine::Color::White, tailColor = Engine::Color::White,
                  modelColor = Engine::Color::White;
    float alpha = 0;
    double lastJD = 0;
    Engine::Ref<SatelliteModelSurface> model;  // may be missing, like the dot
    Engine::Ref<SatellitePointSurface> point;
    Engine::Ref<PlainLineMesh> tail;
    /// A ring of places; the newest takes that of the oldest.
    std::map<int, MathLib::Vector3D> tailPath;
    int tailLength = 8;
    int tailStart = 0;
    int tailWasVisible = 0;  // frames that the trail outlives its satellite in view

    void Create(SatelliteSolarObject& newSatellite);
    void UpdateVisibility();
    void UpdateColors(const Engine::Color& newPointColor, const Engine::Color& newTailColor,
                      const Engine::Color& newModelColor);
    Sky::SkyObject* SkyObject() const override;
    bool IsActive() const;

    void OnEnable() override;
    void OnPause(bool paused) override;

private:
    void ShrinkTail(const MathLib::Vector3D& place);
    void UpdateAlpha(bool isSelected, bool isActive);
    void UpdateSurface(bool isVisible);
    void ChangeSurfaceState(bool toModel);
    void UpdateTail(bool isSelected, bool isVisible);
};

}  // namespace Corvane::Sky
