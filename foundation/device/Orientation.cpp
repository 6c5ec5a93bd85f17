/*
 * Compares the screen size with the stored one and, on a difference, resets the pixel scale and
 * raises the event.
 */
#include "foundation/device/Orientation.h"

#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"

ENGINE_REGISTER(Orientation, "Orientation")

void Orientation::Describe(Engine::ClassBuilder<Orientation>& c) {
    c.Instance(&Orientation::Instance);
}

void Orientation::OnFrame() {
    const int width = Engine::Screen::Width();
    const int height = Engine::Screen::Height();
    if (width == previousScreenWidth_ && height == previousScreenHeight_)
        return;
    // The first call only stores the size. The scale is reset first, so listeners don't work with
    // the old one.
    if (previousScreenWidth_ != Undefined && previousScreenHeight_ != Undefined) {
        Utils::ResetPixelScale();
        OrientationChanged.Raise();
    }
    previousScreenWidth_ = width;
    previousScreenHeight_ = height;
}
