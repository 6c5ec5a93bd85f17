#pragma once

namespace Corvane::Sky {

class SkyObject;

/// The change to and from the information view: the camera flies to an object while others fade.
/// The scene core writes these values. Main thread.
struct InfoState {
    float infoFade = 1;
    float solarInfoFade = 1;
    bool isInfoMode = false;
    SkyObject* skyObject = nullptr;      // the one that is shown
    SkyObject* prevSkyObject = nullptr;  // the one before
    float FlyProgress = 0;               // of the camera, 0 to 1
    bool IsAnimating = false;

    static InfoState& Current();

    /// 1.5 times the screen's longer side by its shorter one.
    static double InfoScreenGap();

    float CommonAnimationAlpha(const SkyObject* object, float objInfoFade) const;
    /// How much of the object is to be seen during the change. It first brings `infoFade` up to
    /// date with the renderer of the object's kind.
    float AnimationAlpha(SkyObject& object);
};

}  // namespace Corvane::Sky
