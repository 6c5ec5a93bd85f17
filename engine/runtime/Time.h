#pragma once

/// Time as the frames see it: all of it stands still during one frame, and while the program is
/// paused. Main thread only, but for `RealSinceStart`.
namespace Engine::Time {

/// Seconds since the last frame, scaled. A long frame gives a long time: nothing is clamped.
float Delta();
/// The same without the scale.
float UnscaledDelta();
/// Number of the frame, from 1; 0 before the first.
int FrameCount();
/// Scaled seconds from the start to the beginning of this frame.
double Now();
/// The same from the first frame of the scene that was loaded last.
double SinceSceneLoad();
/// Real seconds since the start, also inside a frame. With a fixed frame time it grows by that.
double RealSinceStart();

/// 1: real speed. Holds from the next frame on.
float Scale();
void SetScale(float scale);

/// Frames a second that are aimed at; reads back what was set. 0: as many as can be.
int TargetFrameRate();
void SetTargetFrameRate(int rate);

}  // namespace Engine::Time
