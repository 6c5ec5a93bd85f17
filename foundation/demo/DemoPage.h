#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Corvane {

/// Stands beside the camera and makes one unit a pixel, with the origin in the middle of the
/// window. Lengths on the page are points, so many pixels each that the page fits into any window.
class DemoPage : public Engine::Component {
    ENGINE_CLASS(DemoPage)

public:
    static float PixelsPerPoint();
    /// `points` count right and down from the upper left corner, below a notch.
    static Engine::Vector3 PlaceOf(const Engine::Vector2& points);

protected:
    void OnPreCull(Engine::Camera& camera) override;
};

}  // namespace Corvane
