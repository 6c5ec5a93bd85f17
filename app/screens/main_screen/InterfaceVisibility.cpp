// Which controls of the main screen are shown, the titles, and the exhibit's screen.

#include <algorithm>

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/BodyId.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyObject.h"
#include "ui/toolkit/controls/MouseManager.h"

namespace Corvane::Kelvara2 {

using MathLib::MathEx::go_to;

// The info view is the one panel that may be open or opening while the bar stays; any other hides
// it. The share bar and the speed control build on this answer, and through the speed control so
// do the clock and the calendar button.
bool InterfaceScript::IsTopBarVisible() const {
    return IsInterfaceVisible && !panelManager->IsAnyOpenExceptOne("InfoView") &&
           !panelManager->IsAnyOpeningExceptOne("InfoView");
}

// Shares its conditions with the lock logo except for the lock itself, so the two are not wanted
// at the same moment. A panel that is still closing counts as animating, and the button waits for
// its end.
bool InterfaceScript::IsSearchButtonVisible() const {
    return IsInterfaceVisible && !panelManager->IsAnyOpened() && !panelManager->IsAnyAnimating() &&
           !Sky::InfoState::Current().IsAnimating && !LockObjectManager::IsLocked();
}

bool InterfaceScript::IsLockLogoVisible() const {
    return IsInterfaceVisible && !panelManager->IsAnyOpened() && !panelManager->IsAnyAnimating() &&
           !Sky::InfoState::Current().IsAnimating && LockObjectManager::IsLocked() &&
           LockObjectManager::IsBrennickVersion();
}

// With info closed the top bar's condition decides alone. With info open the control also waits
// until the rate view is closed and the slider is away.
bool InterfaceScript::IsSpeedControlVisible() const {
    if (!IsInterfaceVisible || !IsTopBarVisible())
        return false;
    const IInfoPanel* info = InfoView();
    return !info || !IsInfoOpen() || (!info->IsRateViewOpen() && info->IsSliderAway());
}

bool InterfaceScript::IsTextClockVisible() const {
    return IsInterfaceVisible && IsSpeedControlVisible() &&
           !(IsInfoOpen() && InfoView()->AreFactsOpen());
}

bool InterfaceScript::IsCalendarButtonVisible() const {
    return !IsInfoOpen() && IsTextClockVisible();
}

bool InterfaceScript::IsShareViewVisible() const {
    return IsTopBarVisible() && shareViewEnabled_;
}

// With `animated` a call moves each control one step of this frame's size, so it has to be called
// again and again until the targets are reached. Without it the controls land on their targets at
// once.
void InterfaceScript::UpdateVisibility(bool animated) {
    SlideTopBar(animated);
    FadeControl(searchButton_.Get(), IsSearchButtonVisible(), 1, animated);
    FadeControl(lockLogo.Get(), IsLockLogoVisible(), 1, animated);
    FadeControl(calendarButton_.Get(), IsCalendarButtonVisible(), 1, animated);
    FadeControl(textClock_.Get(), IsTextClockVisible(), 1, animated);
    FadeControl(speedControl_.Get(), IsSpeedControlVisible(), 1, animated);
    FadeControl(shareView_.Get(), IsShareViewVisible(), 0.5f, animated);
}

void InterfaceScript::SlideTopBar(bool animated) {
    if (!topBar_)
        return;
    constexpr float SlidesPerSecond = 4;
    const float height = topBar_->DesignSize.y;
    // 0 is the bar in place, -height the bar pushed out by its whole height. The step grows with
    // the height, so a full slide takes a quarter of a second for any bar: at height 60 it is 240
    // points a second.
    const float target = IsTopBarVisible() ? 0 : -height;
    if (animated)
        go_to(topBar_->BorderMax.y, target, height * Engine::Time::Delta() * SlidesPerSecond);
    else
        topBar_->BorderMax.y = target;
    // The comparison is exact. The bar is switched off only when the border holds the very value
    // -height, so the slide has to end on its target and not near it.
    topBar_->SetActive(topBar_->BorderMax.y != -height);
}

// `speed` scales the fade: the share bar passes 0.5 and takes half the step of the other controls.
void InterfaceScript::FadeControl(Control* control, bool visible, float speed, bool animated) {
    if (!control)
        return;
    const float target = visible ? 1 : 0;
    if (animated)
        go_to(control->alpha, target, InterfaceAnimationSpeed() * speed);
    else
        control->alpha = target;
    // A control stays active until the last of its alpha is gone, otherwise a fade-out would be
    // cut off at its first step.
    control->SetActive(control->alpha > 0);
}

// --- The bar for sharing ---

float InterfaceScript::ShareViewVisibleSize() const {
    // The cast gives null both without a share bar and for a control that isn't an IShareView;
    // either way the size is 0.
    const auto* share = dynamic_cast<const IShareView*>(shareView_.Get());
    return share ? share->VisibleSize() : 0;
}

float InterfaceScript::DesiredShareBorder() const {
    // The share bar comes in only after the speed control has faded in completely, and leaves as
    // soon as that control begins to fade. Without a speed control it stays out.
    if (!shareView_ ||
        (IsTopBarVisible() && shareViewEnabled_ && speedControl_ && speedControl_->alpha == 1))
        return 0;
    return -shareView_->DesignSize.y;
}

// The state is a share of the bar's own height: 0 is in place, -1 is out by one height. With a
// height of 50, a state of -0.5 gives a border of -25.
void InterfaceScript::SetShareOpenState(float state) {
    shareOpenState_ = state;
    if (shareView_)
        shareView_->BorderMin.y = shareView_->DesignSize.y * state;
}

void InterfaceScript::SlideShareView() {
    // The height is a divisor below, so a bar that has none yet is left alone.
    if (!shareView_ || shareView_->DesignSize.y == 0)
        return;
    constexpr float SlidesPerSecond = 2;
    float state = shareOpenState_;
    // The quotient is 0 or -1, so at 2 per second a full slide takes half a second. The step is
    // made on a copy, because SetShareOpenState has to move the bar along with the stored value.
    go_to(state, DesiredShareBorder() / shareView_->DesignSize.y,
          SlidesPerSecond * Engine::Time::Delta());
    SetShareOpenState(state);
}

// Stacks up what lies below the control. Without info and share bar it is 32 + 32 = 64. As info
// appears the second gap shrinks, from 32 at progress 0 to nothing at progress 1, so the control
// doesn't jump. Of the share bar only the part above the safe zone counts: 80 visible over a zone
// of 30 adds 50.
float InterfaceScript::SpeedControlBorderMinY() const {
    constexpr float Gap = 32;  // points
    float border = Gap;
    if (shareView_)
        border += std::max(ShareViewVisibleSize() - safeZoneControl_->BorderMin.y, 0.0f);
    const IInfoPanel* info = InfoView();
    if (!info)
        return border + Gap;
    border += info->TakenEdges().y;
    if (IsInfoOpen() && info->AreFactsOpen())
        border += std::max(0.0f, info->FactsHeight());
    return border + (1 - info->AppearanceProgress()) * Gap;
}

void InterfaceScript::PlaceSpeedControl() {
    if (!speedControl_)
        return;
    constexpr float Least = 120, HalfButton = 20;  // points
    // Has to be set before `room` is worked out, which subtracts it.
    speedControl_->BorderMin.y = SpeedControlBorderMinY();
    const IInfoPanel* info = InfoView();
    speedControl_->BorderMax.x = SpeedControlBorder + (info ? info->TakenEdges().x : 0);
    if (!topBar_)
        return;
    // In a low window its tracks are shorter, so that it ends below the top bar.
    const float room = Size(true).y - topBar_->DesignSize.y - safeZoneControl_->BorderMin.y -
                       speedControl_->BorderMin.y - HalfButton;
    const float full = speedControl_->InitialSize.y;
    // With a full height of 300, a room of 200 gives 200 and a room of 50 gives 120. The inner min
    // keeps the lower bound from passing the upper one, which std::clamp forbids; a control of
    // full height 100 simply stays at 100.
    speedControl_->DesignSize.y = std::clamp(room, std::min(Least, full), full);
}

// --- Titles ---

void InterfaceScript::RefreshTitles() {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    const float width = Size(true).x;
    // With nothing selected the old titles stay. A changed width or updateInterface_ forces a pass
    // even for the same object.
    if (width == infoLimit_ && (!selected || selected == infoObject_) && !updateInterface_)
        return;
    infoObject_ = selected;
    infoLimit_ = width;
    if (infoObject_ && infoButton)
        infoButton->SetCaptionText(infoObject_->Title());
    if (infoObject_ && topBar_) {
        const IInfoPanel* info = InfoView();
        topBar_->SetTitle(info && IsInfo ? info->BarTitle() : infoObject_->ShortTitle());
        // Planets other than NinthPlanet have an orrery. For the rest the button takes the
        // disabled colour and turns idle, so the two settings have to change together.
        const bool hasOrrery = infoObject_->type() == Sky::SkyObjectType::Planet &&
                               infoObject_->id != Sky::BodyId::NinthPlanet;
        TopBar::UpdateColorTag(*topBar_->OrreryButton,
                               hasOrrery ? "MainInterface" : "MainInterfaceDisabled");
        topBar_->OrreryButton->isIdle = !hasOrrery;
    }
    UpdatePreviousItem();
}

void InterfaceScript::UpdatePreviousItem() {
    if (!topBar_)
        return;
    SkyObject* previous = SkyCore::selection->PreviousInHistory();
    // Under a lock the history is set aside and the way back leads to the locked object. When that
    // one is selected already, there is nowhere to go and the back button disappears.
    if (LockObjectManager::IsLocked()) {
        previous = LockObjectManager::LockObject();
        if (previous == SkyCore::selection->SelectedObject())
            previous = nullptr;
    }
    topBar_->Previous->SetText(previous ? previous->ShortTitle() : "");
    topBar_->BackButton->SetActive(previous != nullptr);
}

// --- Exhibits ---

void InterfaceScript::UpdateLockedMode() {
    // A request for one time: the flag is cleared before the link is opened, so the next call
    // doesn't lock again.
    if (lockedMode) {
        lockedMode = false;
        if (const auto& open = MainScreenParts::Current().OpenLink)
            open("kelvara2://lock/typeID=2&objectID=6&org=Brennick");
    }
    if (!LockObjectManager::IsBrennickVersion() || !LockObjectManager::IsLocked())
        return;
    constexpr double IdleSeconds = 120;
    const double idle =
        Engine::Time::RealSinceStart() - Interface::MouseManager::LastActivityTime();
    // Exactly 120 idle seconds still wait. Once the locked object is selected again the second
    // condition ends the matter, so the date isn't reset over and over while nobody is there.
    if (idle <= IdleSeconds ||
        SkyCore::selection->SelectedObject() == LockObjectManager::LockObject())
        return;
    // In this order: the present may lie outside the life of a spacecraft that somebody left, and
    // nobody is there to answer a question.
    SelectLockedObject();
    HandleNowSelected({});
}

void InterfaceScript::SelectLockedObject() {
    if (SkyObject* locked = LockObjectManager::LockObject())
        SkyCore::selection->SetSelectedObject(locked);
    else
        Engine::Log::Error("Locked object is null, can't select");
}

}  // namespace Corvane::Kelvara2
