/*
 * Works out how far layouts stay away from the screen's edges. The native insets come from the
 * safe area, or from fixed numbers for one device model, and are then scaled edge by edge by the
 * ratio of design to reference insets. The result is kept until the screen's size or safe area
 * changes.
 */
#include "foundation/device/SafeZones.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Screen.h"

namespace Corvane::SafeZones {

namespace Screen = Engine::Screen;
using Engine::Rect;

namespace {

// The first three fields are the key that the insets were computed for; no insets means nothing
// was computed yet.
struct Cache {
    int width = 0;
    int height = 0;
    Rect safeArea;
    std::optional<Insets> insets;
};

Cache& Last() {
    static auto& cache = Engine::Application::PerRun<Cache>();
    return cache;
}

float Scaled(float design, float reference, float native) {
    // With design 36, reference 44 and native 132 this gives 108. An edge where the reference
    // phone has no inset gets 0, whatever the native inset is, which also avoids dividing by 0.
    return reference == 0 ? 0 : design / reference * native;
}

Insets ComputeInterfaceInsets() {
    const Insets design = DesignInsets();
    const Insets reference = IPhoneXInsets();
    const Insets native = GetNativeSafeZoneInsets();
    return {Scaled(design.left, reference.left, native.left),
            Scaled(design.right, reference.right, native.right),
            Scaled(design.top, reference.top, native.top),
            Scaled(design.bottom, reference.bottom, native.bottom)};
}

}  // namespace

Insets GetInterfaceSafeZoneInsets() {
    Cache& last = Last();
    const Rect safeArea = Screen::SafeArea();
    if (!last.insets || last.width != Screen::Width() || last.height != Screen::Height() ||
        last.safeArea != safeArea)
        last = {Screen::Width(), Screen::Height(), safeArea, ComputeInterfaceInsets()};
    return *last.insets;
}

Insets GetNativeSafeZoneInsets() {
    return GetEngineSafeZoneInsets();
}

Insets GetEngineSafeZoneInsets() {
    if (const auto strange = SafeZoneInsetsForStrangeDevices())
        return *strange;
    const Rect safeArea = Screen::SafeArea();
    // The safe area's y counts from the bottom, so yMin is the bottom inset. With a height of 2436
    // and y from 102 to 2304, the top gets 132 and the bottom 102.
    return {safeArea.xMin(), static_cast<float>(Screen::Width()) - safeArea.xMax(),
            static_cast<float>(Screen::Height()) - safeArea.yMax(), safeArea.yMin()};
}

std::optional<Insets> SafeZoneInsetsForStrangeDevices() {
    if (Engine::DeviceProfile::Current().model != "Xiaomi Redmi Note 6 Pro")
        return std::nullopt;
    const float bottom = Screen::SafeArea().yMin();
    return IsPortrait() ? Insets{0, 0, 79, bottom} : Insets{79, 79, 0, bottom};
}

bool IsPortrait() {
    return Screen::Width() < Screen::Height();
}

Insets DesignInsets() {
    return IsPortrait() ? Insets{0, 0, 36, 28} : Insets{36, 36, 0, 21};
}

Insets IPhoneXInsets() {
    return IsPortrait() ? Insets{0, 0, 44, 34} : Insets{44, 44, 0, 21};
}

}  // namespace Corvane::SafeZones
