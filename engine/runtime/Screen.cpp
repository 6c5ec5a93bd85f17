/*
 * Answers questions about the drawn picture and the window from two sources: sizes, density and
 * borders come straight from the current DeviceProfile, while wishes such as orientation, sleep
 * and fullscreen are kept in one shared State. SetSize writes into the profile, so the next
 * question already sees the new size. Orientation and sleep timeout are just stored and handed
 * back here.
 */
#include "engine/runtime/Screen.h"

#include <optional>

#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Preferences.h"

namespace Engine {

namespace Screen {

namespace {

constexpr float PointsPerInch = 160;

struct State {
    ScreenOrientation orientation = ScreenOrientation::AutoRotation;
    Rotations rotations;
    int sleepTimeout = SystemSleep;
    std::function<float()> pixelsPerPoint;
    bool fullscreen = true;
    std::optional<bool> chosenFullscreen;
};

constexpr const char* FullscreenKey = "Window.fullscreen";

// PerRun is asked only at the first call; the reference is kept from then on.
State& Shared() {
    static auto& state = Application::PerRun<State>();
    return state;
}

}  // namespace

int Width() {
    return DeviceProfile::Current().width;
}

int Height() {
    return DeviceProfile::Current().height;
}

float Dpi() {
    return DeviceProfile::Current().dpi;
}

// A function that was set decides alone. Otherwise 320 dpi gives 2 pixels a point, and an unknown
// density of 0 gives 1.
float PixelsPerPoint() {
    if (const auto& own = Shared().pixelsPerPoint)
        return own();
    return Dpi() > 0 ? Dpi() / PointsPerInch : 1;
}

void SetPixelsPerPoint(std::function<float()> pixelsPerPoint) {
    Shared().pixelsPerPoint = std::move(pixelsPerPoint);
}

Rect SafeArea() {
    const DeviceProfile::Border& border = DeviceProfile::Current().unsafeBorder;
    // The origin is at the lower left, so the top border is taken from the height: 1000 x 2000
    // with a top border of 100 gives y from 0 to 1900.
    return Rect::MinMax(border.left, border.bottom, Width() - border.right, Height() - border.top);
}

void SetSize(int width, int height) {
    DeviceProfile::Current().width = width;
    DeviceProfile::Current().height = height;
}

ScreenOrientation Orientation() {
    return Shared().orientation;
}

void SetOrientation(ScreenOrientation orientation) {
    Shared().orientation = orientation;
}

Rotations& AllowedRotations() {
    return Shared().rotations;
}

bool Fullscreen() {
    // The choice made in this run comes first, then the stored preference, and the program's wish
    // counts only when neither exists.
    if (const auto& chosen = Shared().chosenFullscreen)
        return *chosen;
    return Preferences::GetInt(FullscreenKey, Shared().fullscreen) != 0;
}

void ChooseFullscreen(bool fullscreen, bool lasting) {
    Shared().chosenFullscreen = fullscreen;
    // Without `lasting` an older stored preference stays as it is and counts again in the next
    // run.
    if (lasting)
        Preferences::SetInt(FullscreenKey, fullscreen);
}

void SetFullscreen(bool fullscreen) {
    Shared().fullscreen = fullscreen;
}

int SleepTimeout() {
    return Shared().sleepTimeout;
}

void SetSleepTimeout(int seconds) {
    Shared().sleepTimeout = seconds;
}

}  // namespace Screen

namespace Display {

int RenderingWidth() {
    return Screen::Width();
}

int RenderingHeight() {
    return Screen::Height();
}

int SystemWidth() {
    return DeviceProfile::Current().systemWidth;
}

int SystemHeight() {
    return DeviceProfile::Current().systemHeight;
}

}  // namespace Display

}  // namespace Engine
