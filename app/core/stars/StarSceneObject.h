#pragma once

#include "app/core/stars/StarBody.h"
#include "app/core/stars/StarPoint.h"
#include "sky/render/bodies/SkySceneObject.h"

namespace Corvane::Kelvara2 {

/// A selected star: a sun with corona and prominences when the camera is near, else a point. The
/// star field drives it; without a star it is empty and inactive.
class StarSceneObject : public Sky::SkySceneObject {
    ENGINE_CLASS(StarSceneObject)
public:
    Sky::Star* star = nullptr;
    Engine::Ref<StarBody> model;  // made for the first star, and used again
    Engine::Ref<StarPoint> point;

    Sky::SkyObject* SkyObject() const override;
    /// Null empties it.
    void Init(Sky::Star* newStar);
    /// Null, with a log line, when the template is missing: then there is only the point.
    StarBody* CreateBody();
    /// The frame step.
    void UpdateVisibility();

private:
    void UpdateSurface(bool isVisible);
    void ChangeSurfaceState(bool surface);
    bool IsModelReady() const { return model && model->IsReady(); }
};

}  // namespace Corvane::Kelvara2
