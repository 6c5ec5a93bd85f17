#pragma once

#include <cstdint>
#include <optional>

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// Keeps what lies in it clear of notches and round corners: on each protected side its border is
/// that of the safe zone, on the others 0.
class SafeZoneControl : public Control {
    ENGINE_CLASS(SafeZoneControl)

public:
    enum class ForcedState : int32_t { NotForced, ForcedEnabled, ForcedDisabled };

    /// Protects a side when the parent reaches that edge of the screen and this control is attached
    /// to that side of the parent. Forced states win.
    bool Automatic() const { return automatic_; }
    void SetAutomatic(bool automatic);
    ForcedState ForcedLeftSafeZone() const { return left_.forced; }
    ForcedState ForcedRightSafeZone() const { return right_.forced; }
    ForcedState ForcedTopSafeZone() const { return top_.forced; }
    ForcedState ForcedBottomSafeZone() const { return bottom_.forced; }
    void SetForcedLeftSafeZone(ForcedState state) { Force(left_, state); }
    void SetForcedRightSafeZone(ForcedState state) { Force(right_, state); }
    void SetForcedTopSafeZone(ForcedState state) { Force(top_, state); }
    void SetForcedBottomSafeZone(ForcedState state) { Force(bottom_, state); }

    void Layout(Control* parent) override;

private:
    struct Side {
        ForcedState forced = ForcedState::NotForced;
        bool enabled = false;  // Found out by itself

        float Border(float inset) const;
    };
    /// What the borders depend on.
    struct Place {
        Engine::Vector2 screen;
        Engine::Vector2 parentPosition;
        Engine::Vector2 parentSize;
        bool operator==(const Place&) const = default;
    };

    void Force(Side& side, ForcedState state);
    void FindSides();
    void UpdateBorders();

    bool automatic_ = false;
    Side left_, right_, top_, bottom_;
    std::optional<Place> place_;  // At the last layout
};

}  // namespace Corvane::Interface
