// Where the parts of the information panel are. Lengths are points.

#include <algorithm>

#include "app/screens/info/InfoView.h"
#include "app/screens/info/TextList.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/device/SafeZones.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Control;
using Interface::ListControl;

namespace {

// Wider than this, the screen has room for the object beside a slider of a good width for reading.
constexpr float WideScreen = 900, WideScreenSlider = 480;
constexpr float LineLength = 540, TextMargin = 11;

void Show(const Engine::Ref<Control>& control, bool active) {
    if (control)
        control->SetActive(active);
}

}  // namespace

// Runs in two parts. Sizes and anchors are set again when the panel's size or the bar's height has
// changed; the positions that follow the slider and the opening animation are set on every pass.
void InfoView::OnLayout() {
    if (!isWhole_)
        return;
    const bool portrait = Device::IsPortrait();
    // When the device is turned, the bar gets its height for the notch a frame later.
    const float barHeight = topBar_ ? topBar_->DesignSize.y : 0;
    // Both values are remembered before `PlacePanels`, which reads them from the members. The
    // bar's height is compared too, since it can change while the size stays the same.
    if (!(Size(true) == infoSize_) || barHeight != barHeight_) {
        infoSize_ = Size(true);
        barHeight_ = barHeight;
        PlacePanels();
    }
    Show(sliderLandscape_, !portrait);
    Show(sliderPortrait_, portrait);
    const float barEnd = topBar_ ? topBar_->BorderMax.y + topBar_->DesignSize.y : 0;
    menu_.Layout(Reveal(), barEnd - BorderOverlay);
    SliderLayout();
    strips_.Layout(slider_, appearanceProgress_);
}

// --- After a change of size ---

void InfoView::PlacePanels() {
    const bool portrait = Device::IsPortrait();
    menu_.Place(infoSize_.y - barHeight_);
    portrait ? PlaceInPortrait() : PlaceInLandscape();
    // The slider's length is the panel's extent along its direction of travel: height in portrait,
    // width in landscape. It can be read after the panel has been placed, not before, as those
    // methods set it.
    slider_.SetLength(portrait ? sliderPanel_->DesignSize.y : sliderPanel_->DesignSize.x);
    PlaceContent(portrait);
}

void InfoView::PlaceInPortrait() {
    sliderPanel_->Anchor = {anchor::BOTH_SIDE, anchor::MIN_SIDE};
    sliderPanel_->BorderMin.x = sliderPanel_->BorderMax.x = sliderPanel_->BorderMax.y = 0;
    // What the section menu and the bar leave of the height goes to the slider.
    sliderPanel_->DesignSize.y = infoSize_.y - SectionMenu::Width - barHeight_ - BorderOverlay;
    slideButtonView_->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
    slideButtonView_->DesignSize = {0, InfoSlider::ButtonStrip};
    // The strip lies across in portrait and stands upright in landscape, so the button is turned
    // by a quarter. The landscape branch has to undo this when the device is turned back.
    slideButtonView_->GetNode()->SetLocalRotation(Engine::Quaternion::Euler(0, 0, -90));
}

void InfoView::PlaceInLandscape() {
    sliderPanel_->Anchor = {anchor::MAX_SIDE, anchor::BOTH_SIDE};
    sliderPanel_->BorderMin.y = 0;
    sliderPanel_->BorderMax.y = barHeight_ - BorderOverlay;
    // A screen 1000 wide gets a slider of 480 and shows the object beside it. One of 900 or less
    // gives the slider all that the menu leaves.
    sliderPanel_->DesignSize.x = infoSize_.x > WideScreen
                                     ? WideScreenSlider
                                     : infoSize_.x - menuPanel->DesignSize.x - BorderOverlay;
    slideButtonView_->Anchor = {anchor::MIN_SIDE, anchor::BOTH_SIDE};
    slideButtonView_->DesignSize = {InfoSlider::ButtonStrip, 0};
    slideButtonView_->GetNode()->SetLocalRotation(Engine::Quaternion::Identity);
}

/// Beside the strip with the slide button. Lines that are too long tire the eyes.
void InfoView::PlaceContent(bool portrait) {
    const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
    mainView->BorderMin.x = mainView->BorderMax.y = 0;
    // In landscape the button strip takes a part of the width, in portrait a part of the height,
    // so the text loses width in landscape only.
    float width = portrait ? infoSize_.x : sliderPanel_->DesignSize.x - InfoSlider::ButtonStrip;
    // The borders belong to a container between the slider and the main view. If the main view
    // hangs directly in the slider panel, they must not be set, as they would move the slider
    // itself.
    if (Control* content = mainView->parent(); content && content != sliderPanel_.Get()) {
        content->BorderMin.x = portrait ? 0 : InfoSlider::ButtonStrip;
        content->BorderMax.y = portrait ? InfoSlider::ButtonStrip : 0;
        // The inset is divided by the pixel scale to get points like the other lengths here, and
        // then comes off the text's width too.
        content->BorderMax.x = insets.right / PixelScale();
        width -= content->BorderMax.x;
    }
    for (const auto& [menuName, view] : views_) {
        if (auto* list = dynamic_cast<ListControl*>(view.Get()))
            list->maxInset = insets.bottom / list->PixelScale();
        // Centres a column of 540: a width of 700 gives margins of (700 - 540) / 2 = 80. At 400
        // the result is -70, so the smallest margin of 11 holds.
        if (dynamic_cast<Interface::TextList*>(view.Get()))
            view->BorderMin.x = view->BorderMax.x =
                std::max(TextMargin, WholePixel((width - LineLength) / 2));
    }
}

// --- Each frame ---

/// 0: out of view, 1: in its place.
float InfoView::Reveal() const {
    // The panel's own opening animation counts until it has reached 1; from then on the progress
    // given from outside decides.
    return appearanceProgress_ < 1 ? appearanceProgress_ : externalProgress_;
}

void InfoView::SliderLayout() {
    const auto place = [this](float length) {
        // The border is 0 when the slider is fully in view and negative when it is pushed out.
        // With a length of 400 and a reveal of 0.25 the limit is -300, even if the slider itself
        // stands further in. At a reveal of 1 the limit is 0 and the slider's own position
        // decides.
        return std::min(slider_.Position(), (Reveal() - 1) * length);
    };
    if (Device::IsPortrait())
        sliderPanel_->BorderMin.y = place(sliderPanel_->DesignSize.y);
    else
        sliderPanel_->BorderMax.x = place(sliderPanel_->DesignSize.x);
}

// --- What the main screen asks ---

void InfoView::UpdateBorderMin(float points) {
    // The interior view gets the opposite border, to offset the shift of the panel.
    BorderMin.y = points;
    if (interiorView)
        interiorView->BorderMin.y = -points;
}

bool InfoView::IsSliderAway() const {
    using enum Kelvara2::SliderState;
    const Kelvara2::SliderState state = SliderState();
    // Movements between closed and hidden count as away, since the slider does not open in either
    // of them.
    return state == CLOSED || state == HIDDEN || state == CLOSE2HIDE || state == HIDE2CLOSE;
}

/// Right and lower edge of the screen, where the closed slider's strip lies.
Engine::Vector2 InfoView::TakenEdges() const {
    if (!isWhole_ || !Opened())
        return {};
    const bool portrait = Device::IsPortrait();
    // Length plus border is the part in view: 400 long with a border of -370 leaves 30. The clamp
    // below limits it to the strip, so a slider that stands open takes no more of the edge than a
    // closed one.
    const float inView = portrait ? sliderPanel_->DesignSize.y + sliderPanel_->BorderMin.y
                                  : sliderPanel_->DesignSize.x + sliderPanel_->BorderMax.x;
    const float strip = std::clamp(inView, 0.0f, InfoSlider::ButtonStrip);
    return portrait ? Engine::Vector2{0, strip} : Engine::Vector2{strip, 0};
}

std::vector<const Control*> InfoView::Covers() const {
    return {menuPanel.Get(), sliderPanel_.Get()};
}

}  // namespace Corvane::Kelvara2
