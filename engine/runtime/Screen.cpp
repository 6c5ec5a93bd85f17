#include "engine/runtime/Screen.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"

namespace Engine {

namespace Screen {

namespace {

constexpr float PointsPerInch = 160;

struct State {
    ScreenOrientation orientation = ScreenOrientation::AutoRotation;
    Rotations rotations;
    int sleepTimeout = SystemSleep;
    std::function<float()> pixelsPerPoint;
    bool fullscreen = false;
};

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
    return Shared().fullscreen;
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
