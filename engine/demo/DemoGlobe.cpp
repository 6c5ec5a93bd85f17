/*
 * Turns touches and the wheel into rotation of the globe and distance of the camera. The number of
 * fingers picks the gesture in each frame, and the wheel counts only without one or two of them.
 * Pinch and wheel both end in Approach, which keeps the distance within its limits.
 */
#include "engine/demo/DemoGlobe.h"

#include "engine/input/Input.h"
#include "engine/scene/HitSphere.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(DemoGlobe, "DemoGlobe")

void DemoGlobe::Describe(ClassBuilder<DemoGlobe>& c) {
    c.Field("viewer", &DemoGlobe::Viewer);
}

namespace {

constexpr float DegreesPerScreen = 180;  // For a drag over the height of the window
constexpr float Nearest = 1.6f;
constexpr float Farthest = 20;
constexpr float CloserByNotch = 0.9f;

}  // namespace

void DemoGlobe::OnFrame() {
    if (Input::TouchCount() == 1)
        Turn();
    else if (Input::TouchCount() == 2)
        Pinch();
    else if (Input::Wheel() != 0)
        Approach(std::pow(CloserByNotch, Input::Wheel()));
}

void DemoGlobe::Turn() {
    const Touch& touch = Input::GetTouch(0);
    if (touch.Phase == TouchPhase::Began) {
        const Ray ray = Viewer->ScreenPointToRay({touch.Position.x, touch.Position.y, 0});
        // Decided once as the finger lands, so a drag may leave the globe and go on turning it.
        held_ = HitSphere::Cast(ray) == GetNode();
    }
    if (!held_)
        return;
    const Vector2 degrees =
        touch.DeltaPosition * (DegreesPerScreen / static_cast<float>(Viewer->PixelHeight()));
    // Around the axes of the screen, whatever way the globe is turned by now.
    GetNode()->SetLocalRotation(Quaternion::Euler(degrees.y, -degrees.x, 0) *
                                GetNode()->LocalRotation());
}

void DemoGlobe::Pinch() {
    const Touch &a = Input::GetTouch(0), &b = Input::GetTouch(1);
    if (b.Phase == TouchPhase::Began)
        return;
    const Vector2 now = b.Position - a.Position;
    // Taking away what both fingers moved gives their previous gap: 160 before and 200 now is a
    // share of 0.8.
    const Vector2 before = now - (b.DeltaPosition - a.DeltaPosition);
    if (now.Length() == 0 || before.Length() == 0)
        return;
    Approach(before.Length() / now.Length());
}

void DemoGlobe::Approach(float share) {
    Node* viewer = Viewer->GetNode();
    // The camera sits on the negative z axis, hence both signs; its x and y are reset to 0.
    const float distance = -viewer->LocalPosition().z * share;
    viewer->SetLocalPosition({0, 0, -std::clamp(distance, Nearest, Farthest)});
}

}  // namespace Engine
