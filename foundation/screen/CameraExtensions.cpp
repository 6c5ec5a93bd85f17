/*
 * Converts points between pixels counted from the picture's corner and pixels counted from its
 * middle, by subtracting or adding half the camera's pixel size. World and 0…1 coordinates take a
 * detour through the camera's own screen pixels: on the way in the middle is subtracted last, on
 * the way out it is added first.
 */
#include "foundation/screen/CameraExtensions.h"

namespace CameraExtensions {

using Engine::Camera;
using Engine::Vector2;
using Engine::Vector3;

namespace {

Vector2 Middle(const Camera& camera) {
    // Converted to float before halving, so an odd width of 801 gives 400.5.
    return Vector2{static_cast<float>(camera.PixelWidth()),
                   static_cast<float>(camera.PixelHeight())} /
           2;
}

Vector3 MiddleInSpace(const Camera& camera) {
    const Vector2 middle = Middle(camera);
    // No depth, so that adding or subtracting the middle leaves a point's z as it was.
    return {middle.x, middle.y, 0};
}

}  // namespace

Vector2 ScreenToScreenCenteredPoint(const Camera& camera, const Vector2& p) {
    return p - Middle(camera);
}

Vector3 ScreenToScreenCenteredPoint(const Camera& camera, const Vector3& p) {
    return p - MiddleInSpace(camera);
}

Vector2 ScreenCenteredToScreenPoint(const Camera& camera, const Vector2& p) {
    return p + Middle(camera);
}

Vector3 ScreenCenteredToScreenPoint(const Camera& camera, const Vector3& p) {
    return p + MiddleInSpace(camera);
}

Vector3 ScreenCenteredViewPortToScreenPoint(const Camera& camera, const Vector3& p) {
    const Vector2 middle = Middle(camera);
    // The result counts from the corner: on a picture 800 pixels wide, x = -1 gives 0, x = 0 gives
    // 400 and x = 1 gives 800.
    return {(p.x + 1) * middle.x, (p.y + 1) * middle.y, p.z};
}

Vector3 WorldToScreenCenteredPoint(const Camera& camera, const Vector3& p) {
    return ScreenToScreenCenteredPoint(camera, camera.WorldToScreenPoint(p));
}

Vector3 ScreenCenteredToWorldPoint(const Camera& camera, const Vector3& p) {
    return camera.ScreenToWorldPoint(ScreenCenteredToScreenPoint(camera, p));
}

Vector3 ViewportToScreenCenteredPoint(const Camera& camera, const Vector3& p) {
    return ScreenToScreenCenteredPoint(camera, camera.ViewportToScreenPoint(p));
}

Vector3 ScreenCenteredToViewportPoint(const Camera& camera, const Vector3& p) {
    return camera.ScreenToViewportPoint(ScreenCenteredToScreenPoint(camera, p));
}

}  // namespace CameraExtensions
