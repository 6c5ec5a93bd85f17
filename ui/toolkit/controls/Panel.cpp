/*
 * Moves a panel between closed and open by animating one progress value from 0 to 1. WillOpen and
 * WillClose set the state and start the animation from its present value, OnFrame advances it, and
 * UpdateAppearanceProgress turns the value into alpha or a border according to the horizontal
 * anchor. When the animation finishes, its callback runs DidOpen or DidClose, which settle the
 * state and raise the last event.
 */
#include "ui/toolkit/controls/Panel.h"

#include <cmath>

#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/device/SafeZones.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Panel, "Corvane.Interface.Panel")

void Panel::Describe(Engine::ClassBuilder<Panel>& c) {
    c.Field("animationCurve", &Panel::animationCurve)
        .Field("_openingTime", &Panel::openingTime_)
        .Field("_notificationTag", &Panel::notificationTag_);
}

namespace {

constexpr float MaxWidth = 1;                         // Share of the screen's width
constexpr float FullScreenShare = 0.6666667f;         // A wider panel takes the whole screen.
constexpr float PhoneWidth = 320, TabletWidth = 400;  // Points

float DefaultWidth() {
    static auto& width = Engine::Application::PerRun<std::optional<float>>();
    if (!width)
        width = Device::IsTablet() ? TabletWidth : PhoneWidth;
    return *width;
}

}  // namespace

void Panel::Open() {
    // A panel that is open or on its way there is left alone, so its events are not raised twice.
    if (IsClosed() || IsClosing())
        WillOpen();
}

void Panel::Close() {
    if (IsOpened() || IsOpening())
        WillClose();
}

void Panel::OnBackButtonPressed() {
    Close();
}

void Panel::WillOpen() {
    state_ = PanelState::Opening;
    SetActive(true);
    InitSize();
    // Puts the panel at progress 0, even one caught halfway through closing, which is why the
    // present progress is applied again below.
    InitAppearance();
    // A panel that was closing turns back from where it is.
    if (animation_.Current() != CLOSED)
        UpdateAppearanceProgress(animation_.Current());
    // The first layout showed it where the template has it.
    Layout(parent());
    // Replaces the callback of an interrupted closing, which would otherwise hide the panel once
    // it has opened.
    animation_.OnFinish = [this] { DidOpen(); };
    animation_.StartAnimation(OPENED, animation_.Current(), animationCurve, openingTime_);
    OnWillOpen.Raise(this);
}

void Panel::DidOpen() {
    state_ = PanelState::Opened;
    OnDidOpen.Raise(this);
}

void Panel::WillClose() {
    state_ = PanelState::Closing;
    animation_.OnFinish = [this] { DidClose(); };
    animation_.StartAnimation(CLOSED, animation_.Current(), animationCurve, openingTime_);
    OnWillClose.Raise(this);
}

void Panel::DidClose() {
    // State and node are settled before the event, so a handler finds the panel closed and may
    // open it again at once.
    state_ = PanelState::Closed;
    SetActive(false);
    OnDidClose.Raise(this);
}

void Panel::OnFrame() {
    UpdateAppearanceProgress(animation_.Update(Engine::Time::Delta()));
}

PanelAnchorType Panel::PanelAnchorX() const {
    switch (Anchor[0]) {
        case anchor::MIN_SIDE:
            return PanelAnchorType::Left;
        case anchor::MAX_SIDE:
            return PanelAnchorType::Right;
        case anchor::BOTH_SIDE:
            return PanelAnchorType::Full;
        default:
            return PanelAnchorType::Custom;
    }
}

float Panel::MaxPanelWidth() const {
    return maxPanelWidth_.value_or(MaxWidth);
}

float Panel::PanelWidth() const {
    const float screen = float(Engine::Screen::Width());
    float width = DefaultWidth();
    // On a screen of 750 pixels at scale 2, 320 points are 640 pixels, more than the 500 allowed,
    // so the width becomes 375 points. At 2048 pixels and the same scale, 400 points are 800
    // pixels, below 1365, and stay.
    if (PixelScale() * width > FullScreenShare * screen)
        width = std::trunc(screen / PixelScale());
    // The share caps the result last, also for a full-screen width: 0.5 of those 750 pixels leaves
    // 187.5 points.
    return std::min(MaxPanelWidth() * screen / PixelScale(), width);
}

float Panel::PanelWidthSafeZones() const {
    const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
    // Only the inset on the panel's own side counts. It is divided by the scale to get points.
    switch (PanelAnchorX()) {
        case PanelAnchorType::Left:
            return PanelWidth() + insets.left / PixelScale();
        case PanelAnchorType::Right:
            return PanelWidth() + insets.right / PixelScale();
        default:
            return PanelWidth();
    }
}

void Panel::InitSize() {
    const PanelAnchorType type = PanelAnchorX();
    if (type == PanelAnchorType::Left || type == PanelAnchorType::Right)
        DesignSize.x = PanelWidthSafeZones();
}

void Panel::InitAppearance() {
    UpdateAppearanceProgress(CLOSED);
}

void Panel::UpdateAppearanceProgress(float progress) {
    switch (PanelAnchorX()) {
        case PanelAnchorType::Full:
            alpha = progress;
            break;
        case PanelAnchorType::Left:
            // With a width of 320 the border runs from -320, just outside the edge, over -160 at
            // half way to 0 when open.
            BorderMin.x = (progress - 1) * PanelWidthSafeZones();
            break;
        case PanelAnchorType::Right:
            BorderMax.x = (progress - 1) * PanelWidthSafeZones();
            break;
        case PanelAnchorType::Custom:
            break;
    }
}

bool Panel::NeedRedraw(float /*progress*/) const {
    return PanelAnchorX() == PanelAnchorType::Custom;
}

bool Panel::ShouldSkipTouch() const {
    return PanelAnchorX() == PanelAnchorType::Full;
}

}  // namespace Corvane::Interface
