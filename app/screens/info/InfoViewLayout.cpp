// Where the parts of the information panel are. Lengths are points.

#include <algorithm>

#include "app/screens/info/InfoView.h"
#include "app/screens/info/TextList.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"
#include "foundation/device/SafeZones.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Control;
using Interface::ListControl;
using Interface::ControlExtensions::GetChild;

namespace {

constexpr float MenuSize = 60, RowGap = 2, RowStep = 50 + RowGap;
constexpr float StripSize = 42;  // of the slide button
// Wider than this, the screen has room for the object beside a slider of a good width for reading.
constexpr float WideScreen = 900, WideScreenSlider = 480;
constexpr float LineLength = 540, TextMargin = 11;

void Show(const Engine::Ref<Control>& control, bool active) {
    if (control)
        control->SetActive(active);
}

}  // namespace

void InfoView::OnLayout() {
    if (!isWhole_)
        return;
    const bool portrait = Device::IsPortrait();
    // When the device is turned, the bar gets its height for the notch a frame later.
    const float barHeight = topBar_ ? topBar_->DesignSize.y : 0;
    if (!(Size(true) == infoSize_) || barHeight != barHeight_) {
        infoSize_ = Size(true);
        barHeight_ = barHeight;
        PlacePanels();
    }
    Show(menuLandscape_, !portrait);
    Show(sliderLandscape_, !portrait);
    Show(menuPortrait_, portrait);
    Show(sliderPortrait_, portrait);
    RevealMenu();
    SliderLayout();
    ShortFactsLayout();
    RateLayout();
    MenuLayout();
}

// --- After a change of size ---

void InfoView::PlacePanels() {
    const bool portrait = Device::IsPortrait();
    portrait ? PlaceInPortrait() : PlaceInLandscape();
    slider_.SetLengths(portrait ? sliderPanel_->DesignSize.y : sliderPanel_->DesignSize.x,
                       StripSize);
    PlaceContent(portrait);
    for (Control* strip : {factView.Get(), rateView.Get()})
        if (strip)
            strip->BorderMin.x = portrait ? 0 : MenuSize;
    if (rateView)
        rateView->BorderMax.x = portrait ? 0 : StripSize;
    for (Control* row : MenuRows())
        if (auto* arrow = GetChild<Control>(*row, "arrow"))
            arrow->Anchor = portrait ? std::array{anchor::CENTER, anchor::MIN_SIDE}
                                     : std::array{anchor::MAX_SIDE, anchor::CENTER};
    PlaceFadeIcons(portrait);
}

/// Arrows show that there are more rows than fit: beside a row of icons, or above and below a
/// column.
void InfoView::PlaceFadeIcons(bool portrait) {
    if (!menuPanelFadeIcons)
        return;
    menuPanelFadeIcons->Anchor = menuPanel->Anchor;
    menuPanelFadeIcons->DesignSize = menuPanel->DesignSize;
    for (const auto& [name, isBeside] :
         {std::pair("Left", true), {"Right", true}, {"Top", false}, {"Bottom", false}})
        if (auto* arrow = GetChild<Control>(*menuPanelFadeIcons, name)) {
            arrow->SetActive(isBeside == portrait);
            if (!isBeside)
                arrow->BorderMin.x = menuScrollView->BorderMin.x;
        }
}

void InfoView::PlaceInPortrait() {
    menuPanel->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
    menuPanel->BorderMin.x = menuPanel->BorderMax.x = 0;
    menuPanel->DesignSize.y = MenuSize;
    menuScrollView->BorderMin.x = menuScrollView->maxInset = 0;
    sliderPanel_->Anchor = {anchor::BOTH_SIDE, anchor::MIN_SIDE};
    sliderPanel_->BorderMin.x = sliderPanel_->BorderMax.x = sliderPanel_->BorderMax.y = 0;
    sliderPanel_->DesignSize.y = infoSize_.y - MenuSize - barHeight_ - BorderOverlay;
    slideButtonView_->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
    slideButtonView_->DesignSize = {0, StripSize};
    slideButtonView_->GetNode()->SetLocalRotation(Engine::Quaternion::Euler(0, 0, -90));
}

void InfoView::PlaceInLandscape() {
    const float inset = SafeZones::GetInterfaceSafeZoneInsets().left / PixelScale();
    menuPanel->Anchor = {anchor::MIN_SIDE, anchor::MIN_SIDE};
    menuPanel->BorderMax.x = 0;
    menuPanel->DesignSize = {MenuSize + inset, infoSize_.y - barHeight_};
    menuScrollView->BorderMin.x = inset;
    menuScrollView->maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
    sliderPanel_->Anchor = {anchor::MAX_SIDE, anchor::BOTH_SIDE};
    sliderPanel_->BorderMin.y = 0;
    sliderPanel_->BorderMax.y = barHeight_ - BorderOverlay;
    sliderPanel_->DesignSize.x = infoSize_.x > WideScreen
                                     ? WideScreenSlider
                                     : infoSize_.x - menuPanel->DesignSize.x - BorderOverlay;
    slideButtonView_->Anchor = {anchor::MIN_SIDE, anchor::BOTH_SIDE};
    slideButtonView_->DesignSize = {StripSize, 0};
    slideButtonView_->GetNode()->SetLocalRotation(Engine::Quaternion::Identity);
}

/// Beside the strip with the slide button. Lines that are too long tire the eyes.
void InfoView::PlaceContent(bool portrait) {
    const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
    mainView->BorderMin.x = mainView->BorderMax.y = 0;
    float width = portrait ? infoSize_.x : sliderPanel_->DesignSize.x - StripSize;
    if (Control* content = mainView->parent(); content && content != sliderPanel_.Get()) {
        content->BorderMin.x = portrait ? 0 : StripSize;
        content->BorderMax.y = portrait ? StripSize : 0;
        content->BorderMax.x = insets.right / PixelScale();
        width -= content->BorderMax.x;
    }
    for (const auto& [menuName, view] : views_) {
        if (auto* list = dynamic_cast<ListControl*>(view.Get()))
            list->maxInset = insets.bottom / list->PixelScale();
        if (dynamic_cast<Interface::TextList*>(view.Get()))
            view->BorderMin.x = view->BorderMax.x =
                std::max(TextMargin, WholePixel((width - LineLength) / 2));
    }
}

// --- Each frame ---

/// 0: out of view, 1: in its place.
float InfoView::Reveal() const {
    return appearanceProgress_ < 1 ? appearanceProgress_ : externalProgress_;
}

void InfoView::RevealMenu() {
    if (Device::IsPortrait()) {
        const float bar = topBar_ ? topBar_->BorderMax.y + topBar_->DesignSize.y : 0;
        menuPanel->BorderMax.y = bar - BorderOverlay;
        menuPanel->alpha = Reveal();
    } else {
        menuPanel->BorderMin.x = (Reveal() - 1) * menuPanel->DesignSize.x;
        menuPanel->alpha = 1;
        menuPanel->SetActive(Reveal() != 0);
    }
    if (!menuPanelFadeIcons)
        return;
    menuPanelFadeIcons->BorderMin = menuPanel->BorderMin;
    menuPanelFadeIcons->BorderMax = menuPanel->BorderMax;
    menuPanelFadeIcons->alpha = menuPanel->alpha;
}

void InfoView::SliderLayout() {
    const auto place = [this](float length) {
        return std::min(slider_.Position(), (Reveal() - 1) * length);
    };
    if (Device::IsPortrait())
        sliderPanel_->BorderMin.y = place(sliderPanel_->DesignSize.y);
    else
        sliderPanel_->BorderMax.x = place(sliderPanel_->DesignSize.x);
}

void InfoView::ShortFactsLayout() {
    if (!factView)
        return;
    constexpr double TouchTime = 2;  // seconds without facts after the person moved the camera
    if (SliderState() == SliderState::HIDDEN && !slider_.AreFactsMoving()) {
        const double idle = Engine::Time::Now() - infoProvider_.InfoCameraLastActionTime();
        if (slider_.FactProgress() == 1 && idle < TouchTime)
            slider_.MoveFacts(0);
        else if (slider_.FactProgress() == 0 && idle >= TouchTime) {
            if (factText)
                factText->SetText(infoProvider_.GetFact());
            slider_.MoveFacts(1);
        }
    }
    const float shown = std::min(1 - slider_.Progress(), slider_.FactProgress());
    const float height = factView->DesignSize.y + (factShadow_ ? factShadow_->DesignSize.y : 0);
    factView->BorderMin.y = (shown * appearanceProgress_ - 1) * height;
}

/// In view while the slider is closed and the panel is fully there. The slide button stays free.
void InfoView::RateLayout() {
    if (!rateView)
        return;
    using enum Kelvara2::SliderState;
    const Kelvara2::SliderState state = SliderState();
    float away = slider_.Progress();
    if (state == CLOSED && appearanceProgress_ == 1)
        away = 0;
    else if (state == HIDDEN || state == HIDE2OPEN || slider_.IsChangingSection())
        away = 1;
    else if (state == OPEN2HIDE || state == OPEN2CLOSE)
        away = 1 - slider_.Progress();
    const float height = rateView->DesignSize.y;
    const float below = Device::IsPortrait() ? StripSize : 0;
    rateView->BorderMin.y = (height + below) * (1 - away) * appearanceProgress_ - height;
}

void InfoView::MenuLayout() {
    const bool portrait = Device::IsPortrait();
    const float content = std::max(0.0f, RowStep * static_cast<float>(menuDict_.size()) - RowGap);
    menuScrollView->SetContentSize(content);
    menuScrollView->Dimension = portrait ? 0 : 1;
    float place = menuScrollView->Displacement();
    if (portrait)  // In the middle, when there is room.
        place += std::max(
            (static_cast<float>(Engine::Screen::Width()) / PixelScale() - content) / 2, 0.0f);
    place = WholePixel(place);
    for (const auto& [index, row] : menuDict_) {
        if (portrait) {
            row->Anchor = {anchor::MIN_SIDE, anchor::CENTER};
            row->BorderMin.x = place;
            row->BorderMax.y = 0;
        } else {
            row->Anchor = {anchor::CENTER, anchor::MAX_SIDE};
            row->BorderMax.y = place;
            row->BorderMin.x = 0;
        }
        if (row->GetNode()->Layer() != menuScrollView->ItemLayer())
            Utils::SetLayerRecursively(row->GetNode(), menuScrollView->ItemLayer());
        place += RowStep;
    }
}

// --- What the main screen asks ---

void InfoView::UpdateBorderMin(float points) {
    BorderMin.y = points;
    if (interiorView)
        interiorView->BorderMin.y = -points;
}

bool InfoView::IsSliderAway() const {
    using enum Kelvara2::SliderState;
    const Kelvara2::SliderState state = SliderState();
    return state == CLOSED || state == HIDDEN || state == CLOSE2HIDE || state == HIDE2CLOSE;
}

/// Right and lower edge of the screen, where the closed slider's strip lies.
Engine::Vector2 InfoView::TakenEdges() const {
    if (!isWhole_ || !Opened())
        return {};
    const bool portrait = Device::IsPortrait();
    const float inView = portrait ? sliderPanel_->DesignSize.y + sliderPanel_->BorderMin.y
                                  : sliderPanel_->DesignSize.x + sliderPanel_->BorderMax.x;
    const float strip = std::clamp(inView, 0.0f, StripSize);
    return portrait ? Engine::Vector2{0, strip} : Engine::Vector2{strip, 0};
}

namespace {

float VisibleHeight(const Engine::Ref<Control>& strip) {
    return strip && strip->GetNode()->ActiveInHierarchy() ? strip->BorderMin.y + strip->DesignSize.y
                                                          : 0;
}

}  // namespace

float InfoView::FactsHeight() const {
    return VisibleHeight(factView);
}

float InfoView::RateHeight() const {
    return VisibleHeight(rateView);
}

}  // namespace Corvane::Kelvara2
