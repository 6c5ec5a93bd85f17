/*
 * Turns the space that the base class's layout leaves in `size` into the node's scale, then resets
 * `size` to the initial size; Size() multiplies the two to report the stretched extent.
 */
#include "ui/toolkit/controls/ScalingPanel.h"

#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(ScalingPanel, "Corvane.Interface.ScalingPanel")

void ScalingPanel::Describe(Engine::ClassBuilder<ScalingPanel>&) {}

Vector2 ScalingPanel::Size(bool inPoints) const {
    const Engine::Vector3& stretch = GetNode()->LocalScale();
    const Vector2 points = {InitialSize.x * stretch.x, InitialSize.y * stretch.y};
    return inPoints ? points : points * PixelScale();
}

void ScalingPanel::OnLayout() {
    Control::OnLayout();
    if (InitialSize.x == 0 && InitialSize.y == 0)
        return;
    const Vector2 points = size / PixelScale();
    const float byHeight = points.y / InitialSize.y;
    // An axis without extent takes the other's stretch. With an initial 200 by 100, a space of 400
    // by 300 pixels at pixel scale 2 is 200 by 150 points and gives 1 and 1.5.
    const float stretchX = size.x > 0 ? points.x / InitialSize.x : byHeight;
    const float stretchY = size.y > 0 ? byHeight : stretchX;
    const Engine::Vector3 stretch = {stretchX, stretchY, 1};
    if (stretch != GetNode()->LocalScale())
        GetNode()->SetLocalScale(stretch);
    size = InitialSize * PixelScale();
}

}  // namespace Corvane::Interface
