#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Stands beside the camera of the interface and makes one unit a pixel, with the origin in the
/// middle of the window. Lengths on the page are points; so many pixels make a point that the page
/// fits into any window.
class DemoPage : public Component {
    ENGINE_CLASS(DemoPage)

public:
    /// The place that lies `points` right of and below a part of the window, which is given as
    /// shares from its upper left corner.
    static Vector3 PlaceOf(Vector2 share, Vector2 points);
    /// Where the origin lies on the screen: on a whole pixel at odd sizes too, or letters blur.
    static Vector2 Middle();

protected:
    void OnCreate() override;
    void OnPreCull(Camera& camera) override;
};

}  // namespace Engine
