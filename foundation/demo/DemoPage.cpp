/*
 * Converts page points into world places, where one unit is one pixel, and sets the camera to
 * match before it culls.
 */
#include "foundation/demo/DemoPage.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Camera.h"
#include "engine/runtime/Screen.h"
#include "foundation/device/SafeZones.h"

namespace Corvane {

ENGINE_REGISTER(DemoPage, "Corvane.DemoPage")

void DemoPage::Describe(Engine::ClassBuilder<DemoPage>&) {}

namespace {

constexpr Engine::Vector2 PageSize{420, 640};  // Points

}  // namespace

float DemoPage::PixelsPerPoint() {
    // The tighter side decides: 1080 by 1920 pixels give 2.57 across and 3 down, so 2.57 is used.
    return std::min(static_cast<float>(Engine::Screen::Width()) / PageSize.x,
                    static_cast<float>(Engine::Screen::Height()) / PageSize.y);
}

Engine::Vector3 DemoPage::PlaceOf(const Engine::Vector2& points) {
    const float scale = PixelsPerPoint();
    const float top = SafeZones::GetNativeSafeZoneInsets().top;  // Pixels
    // In a window of 840 by 1280 without an inset, the point (10, 20) lands at (20 - 420, 640 -
    // 40) = (-400, 600).
    return {std::round(points.x * scale - static_cast<float>(Engine::Screen::Width()) / 2),
            std::round(static_cast<float>(Engine::Screen::Height()) / 2 - top - points.y * scale),
            0};
}

void DemoPage::OnPreCull(Engine::Camera& camera) {
    camera.SetOrthographicSize(static_cast<float>(Engine::Screen::Height()) / 2);
}

}  // namespace Corvane
