/*
 * Decides for each of the four sides whether its border equals the screen's safe zone inset. A
 * layout compares the screen and the parent's position and size with those of the last one; only
 * when they differ does it look for touched edges again and write new borders, before the base
 * class lays out with them. What was found and what was forced are kept apart and meet only when a
 * border is computed.
 */
#include "ui/toolkit/controls/SafeZoneControl.h"

#include "engine/runtime/Screen.h"
#include "foundation/device/SafeZones.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(SafeZoneControl, "Corvane.Interface.SafeZoneControl")

void SafeZoneControl::Describe(Engine::ClassBuilder<SafeZoneControl>& c) {
    using S = SafeZoneControl;
    c.Field("_automatic", &S::automatic_)
        .Field("_forcedLeftSafeZone", &S::ForcedLeftSafeZone, &S::SetForcedLeftSafeZone)
        .Field("_forcedRightSafeZone", &S::ForcedRightSafeZone, &S::SetForcedRightSafeZone)
        .Field("_forcedTopSafeZone", &S::ForcedTopSafeZone, &S::SetForcedTopSafeZone)
        .Field("_forcedBottomSafeZone", &S::ForcedBottomSafeZone, &S::SetForcedBottomSafeZone);
}

void SafeZoneControl::SetAutomatic(bool automatic) {
    if (automatic_ == automatic)
        return;
    automatic_ = automatic;
    FindSides();
    UpdateBorders();
}

void SafeZoneControl::Force(Side& side, ForcedState state) {
    if (side.forced == state)
        return;
    side.forced = state;
    // Before the first layout the borders are the template's.
    if (place_)
        UpdateBorders();
}

void SafeZoneControl::Layout(Control* parent) {
    if (parent) {
        const Place place = {{float(Engine::Screen::Width()), float(Engine::Screen::Height())},
                             parent->position,
                             parent->Size(false)};
        // An empty `place_` differs from every place, so the first layout with a parent gets in
        // here.
        if (place_ != place) {
            place_ = place;
            FindSides();
            UpdateBorders();
        }
    }
    Control::Layout(parent);
}

void SafeZoneControl::FindSides() {
    if (!automatic_ || !place_)
        return;
    // An edge that was computed from points and rounded to pixels misses the screen's by a little.
    constexpr float Tolerance = 1;
    // The parent's position counts from the middle of the screen, with y upwards. On a screen 1000
    // wide a parent 998 wide at x 0 reaches from 1 to 999, and both edges still count as touched.
    const Vector2 centre = place_->screen / 2 + place_->parentPosition;
    const Vector2 half = place_->parentSize / 2;
    const auto attached = [&](int axis, anchor side) {
        return Anchor[axis] == side || Anchor[axis] == anchor::BOTH_SIDE;
    };
    left_.enabled = centre.x - half.x <= Tolerance && attached(0, anchor::MIN_SIDE);
    right_.enabled =
        centre.x + half.x >= place_->screen.x - Tolerance && attached(0, anchor::MAX_SIDE);
    top_.enabled =
        centre.y + half.y >= place_->screen.y - Tolerance && attached(1, anchor::MAX_SIDE);
    bottom_.enabled = centre.y - half.y <= Tolerance && attached(1, anchor::MIN_SIDE);
}

float SafeZoneControl::Side::Border(float inset) const {
    // Forcing hides `enabled` without changing it, so going back to NotForced brings the found
    // value back.
    const bool on =
        forced == ForcedState::NotForced ? enabled : forced == ForcedState::ForcedEnabled;
    return on ? inset : 0;
}

void SafeZoneControl::UpdateBorders() {
    const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
    // Borders are in points, so the insets are divided by the pixel scale: 90 at scale 3 gives 30.
    BorderMin = Vector2{left_.Border(insets.left), bottom_.Border(insets.bottom)} / PixelScale();
    BorderMax = Vector2{right_.Border(insets.right), top_.Border(insets.top)} / PixelScale();
}

}  // namespace Corvane::Interface
