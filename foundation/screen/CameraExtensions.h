#pragma once

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/render/Camera.h"

/// A camera's picture in pixels counted from its middle ("screen-centered"), which is how the
/// interface counts.
namespace CameraExtensions {

Engine::Vector2 ScreenToScreenCenteredPoint(const Engine::Camera& camera, const Engine::Vector2& p);
Engine::Vector3 ScreenToScreenCenteredPoint(const Engine::Camera& camera, const Engine::Vector3& p);
Engine::Vector2 ScreenCenteredToScreenPoint(const Engine::Camera& camera, const Engine::Vector2& p);
Engine::Vector3 ScreenCenteredToScreenPoint(const Engine::Camera& camera, const Engine::Vector3& p);

/// From -1…1 over the picture.
Engine::Vector3 ScreenCenteredViewPortToScreenPoint(const Engine::Camera& camera,
                                                    const Engine::Vector3& p);

Engine::Vector3 WorldToScreenCenteredPoint(const Engine::Camera& camera, const Engine::Vector3& p);
Engine::Vector3 ScreenCenteredToWorldPoint(const Engine::Camera& camera, const Engine::Vector3& p);
/// From and to 0…1 over the picture.
Engine::Vector3 ViewportToScreenCenteredPoint(const Engine::Camera& camera,
                                              const Engine::Vector3& p);
Engine::Vector3 ScreenCenteredToViewportPoint(const Engine::Camera& camera,
                                              const Engine::Vector3& p);

}  // namespace CameraExtensions
