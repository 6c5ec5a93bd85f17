#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "foundation/motion/AnimatedEntity.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

enum class PanelState : int32_t { Closed, Opened, Closing, Opening };
enum class PanelAnchorType : int32_t { Left, Right, Full, Custom };

/// A screen or side panel that opens and closes by itself. Its horizontal anchor says how: at the
/// minimum or maximum side it slides in from the left or right, stretched between both it fades in,
/// and with any other it moves as its class likes.
///
/// Opening shows the node, closing hides it at the end. The events about the end come one frame
/// after the last visible change.
class Panel : public Control {
    ENGINE_CLASS(Panel)

public:
    /// Progress.
    static constexpr float CLOSED = 0;
    static constexpr float OPENED = 1;

    MathLib::Curve animationCurve = MathLib::Curve::NonLinear;

    Engine::Event<Panel*> OnWillOpen;
    Engine::Event<Panel*> OnDidOpen;
    Engine::Event<Panel*> OnWillClose;
    Engine::Event<Panel*> OnDidClose;

    /// Both go on from the present progress when the panel is still moving.
    void Open();
    virtual void Close();
    /// Closes, unless the class has something else to do first.
    virtual void OnBackButtonPressed();

    PanelState State() const { return state_; }
    void SetState(PanelState state) { state_ = state; }
    bool IsOpened() const { return state_ == PanelState::Opened; }
    bool IsClosed() const { return state_ == PanelState::Closed; }
    bool IsOpening() const { return state_ == PanelState::Opening; }
    bool IsClosing() const { return state_ == PanelState::Closing; }
    bool IsAnimating() const { return IsOpening() || IsClosing(); }

    virtual PanelAnchorType PanelAnchorX() const;
    /// Points: 320, on tablets 400, or the whole screen where that would leave little beside it.
    float PanelWidth() const;
    /// With the part of the screen that its content keeps clear of.
    float PanelWidthSafeZones() const;
    /// Share of the screen's width.
    float MaxPanelWidth() const;
    void SetMaxPanelWidth(float share) { maxPanelWidth_ = share; }

    const std::string& NotificationTag() const { return notificationTag_; }

    /// Sets the width; also run when the screen has another size.
    virtual void InitSize();
    virtual void InitAppearance();
    /// 0 closed, 1 open; each frame while it is shown.
    virtual void UpdateAppearanceProgress(float progress);
    virtual bool NeedRedraw(float progress) const;
    virtual bool ShouldSkipTouch() const;

    void OnFrame() override;
    void OnDestroy() override {}

protected:
    // The transitions; overrides call these.
    virtual void WillOpen();
    virtual void DidOpen();
    virtual void WillClose();
    virtual void DidClose();

    float openingTime_ = 0.25f;  // Seconds, for closing too

private:
    std::string notificationTag_;
    PanelState state_ = PanelState::Closed;
    std::optional<float> maxPanelWidth_;
    MathLib::AnimatedFloat animation_;  // Progress
};

}  // namespace Corvane::Interface
