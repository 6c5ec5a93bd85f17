#pragma once

#include <functional>

#include "engine/math/Rect.h"

namespace Engine {

enum class ScreenOrientation {
    Unknown,
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight,
    AutoRotation
};

/// The window or picture that is drawn into. Its size may change at any time: ask again.
namespace Screen {

int Width();
int Height();
float Dpi();  // 0: unknown
/// How lengths of the interface become pixels. Until somebody says it, a point is 1/160 inch.
float PixelsPerPoint();
void SetPixelsPerPoint(std::function<float()> pixelsPerPoint);
/// What notches and round corners leave, in pixels from the lower left.
Rect SafeArea();
/// What the window says when its size changes; tests and scripts say it too.
void SetSize(int width, int height);

/// Kept for callers; without effect on a desktop.
ScreenOrientation Orientation();
void SetOrientation(ScreenOrientation orientation);
struct Rotations {
    bool portrait = true;
    bool portraitUpsideDown = true;
    bool landscapeLeft = true;
    bool landscapeRight = true;
};
Rotations& AllowedRotations();

/// What the program wishes: to fill the screen, until it says otherwise. What the person chose
/// counts more.
void SetFullscreen(bool fullscreen);
/// Until the end of the run, or with `lasting` for later ones, too.
void ChooseFullscreen(bool fullscreen, bool lasting);
/// What the window follows.
bool Fullscreen();

/// Seconds until the screen saver may start, or one of these two.
constexpr int NeverSleep = -1;
constexpr int SystemSleep = -2;
int SleepTimeout();
void SetSleepTimeout(int seconds);

}  // namespace Screen

namespace Display {

/// The picture that is drawn, and the whole monitor, in pixels.
int RenderingWidth();
int RenderingHeight();
int SystemWidth();
int SystemHeight();

}  // namespace Display

}  // namespace Engine
