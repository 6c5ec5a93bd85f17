/*
 * Plays a picture instead of a film: Prepare starts a routine that reports readiness a frame
 * later, and Play draws the picture that Texture returns.
 */
#include "tests/support/FakeVideoPlayer.h"

#include "engine/render/Immediate.h"

using namespace Engine;

void FakeVideoPlayer::Prepare() {
    StartRoutine(Answer());
}

Routine FakeVideoPlayer::Answer() {
    // The wait lets a caller subscribe to Prepared even after calling Prepare.
    co_await NextFrame();
    Prepared.Raise();
}

void FakeVideoPlayer::Play() {
    constexpr int Width = 160, Height = 120;
    const std::pair<Rect, Color> quarters[] = {
        {{0, 0, Width / 2, Height / 2}, {0, 0, 1, 1}},
        {{0, Height / 2, Width / 2, Height / 2}, {1, 1, 1, 1}},
        {{Width / 2, 0, Width / 2, Height / 2}, {0, 1, 0, 1}},
        {{Width / 2, Height / 2, Width / 2, Height / 2}, {1, 0, 0, 1}}};
    picture_ = Make<RenderTarget>(Width, Height, 0);
    // Remembered so that drawing here doesn't redirect the caller's.
    RenderTarget* before = RenderTarget::Active();
    RenderTarget::SetActive(picture_.Get());
    for (const auto& [pixels, color] : quarters) {
        Immediate::Viewport(pixels);
        Immediate::Clear(false, true, color);
    }
    RenderTarget::SetActive(before);
}
