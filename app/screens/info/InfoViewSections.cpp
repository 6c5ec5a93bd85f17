// The menu of the information panel, what a chosen section does, and what follows each frame.

#include "app/screens/info/InfoView.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

using Interface::Control;
using Interface::ListControl;
using MathLib::Curve;

namespace {

/// They are about the sky, which the slider would cover.
bool IsSeenInTheSky(const std::string& menuName) {
    return menuName == "MenuAtlas" || menuName == "MenuInterior";
}

}  // namespace

// --- Choosing ---

void InfoView::OnButtonClick(const std::string& senderName, std::optional<bool> open) {
    // This button is no section: it must be caught before the menu is asked, or it would be chosen
    // like one.
    if (senderName == "InfoButton")
        return SwitchObject();
    // A second tap on the chosen section opens or closes the slider and leaves its content and
    // scroll position as they are.
    if (senderName == menu_.Chosen()) {
        LaterServices::Current().LogEvent("InfoMenuButton", "SwitchSlider", senderName, true);
        return slider_.Handle(InfoSlider::Event::Toggle);
    }
    onInfoItemOpen_(senderName);
    // The choice has to be stored before `MenuButtonClicked`, because `BarTitle` reads it from the
    // menu.
    menu_.Choose(senderName);
    LaterServices::Current().LogEvent("InfoMenuButton", "ChangeMode", senderName, true);
    MenuButtonClicked(senderName, open);
}

void InfoView::MenuButtonClicked(const std::string& menuName, std::optional<bool> open) {
    // Null for a section that has no view of its own; the casts below then fail and are skipped.
    activeView_ = ViewOf(menuName);
    if (auto* list = dynamic_cast<ListControl*>(activeView_.Get()))
        list->ScrollToItem(0, 0, false);
    // The page is loaded when its section is first chosen, not when the panel opens. While the
    // flag is set, coming back to the section does not load it again.
    if (auto* web = dynamic_cast<IInfoWebView*>(activeView_.Get()); web && !wikiLoaded_) {
        web->LoadURL(infoProvider_.wikiUrlString);
        wikiLoaded_ = true;
    }
    // A caller's explicit wish goes first. Without one, "MenuAtlas" and "MenuInterior" lead to
    // `ChooseToLook` and other sections to `ChooseToRead`.
    slider_.Handle(open.value_or(!IsSeenInTheSky(menuName)) ? InfoSlider::Event::ChooseToRead
                                                            : InfoSlider::Event::ChooseToLook);
    if (topBar_)
        topBar_->SetTitle(BarTitle());
}

std::string InfoView::BarTitle() const {
    const std::string title = infoProvider_.Title();
    const std::string& chosen = menu_.Chosen();
    // With the title "Mars" and a chosen section the bar shows "Mars - " and the section's
    // localized name; with none chosen, just "Mars".
    return chosen.empty() ? title : title + " - " + infoProvider_.LocalizeItem(chosen);
}

// --- Content views ---

Control* InfoView::ViewOf(const std::string& menuName) const {
    const auto view = views_.find(menuName);
    return view == views_.end() ? nullptr : view->second.Get();
}

/// Several lists lie in one rectangle, and its camera shows all that is there.
void InfoView::UpdateSliderActiveView() {
    // The others are switched off first. If the active view is null, this loop leaves none of them
    // on.
    for (const auto& [menuName, view] : views_)
        if (view && view != activeView_)
            view->SetActive(false);
    if (!activeView_)
        return;
    activeView_->SetActive(true);
    if (auto* list = dynamic_cast<ListControl*>(activeView_.Get()); list && list->clippingPanel)
        list->clippingPanel->SetActive(true);
}

void InfoView::HideContent() {
    for (const auto& [menuName, view] : views_)
        view->SetActive(false);
}

void InfoView::CloseSlider(bool animated) {
    slider_.Handle(InfoSlider::Event::Close, animated);
}

// --- Another object ---

void InfoView::SwitchObject() {
    switchObjectAnimation_.OnFinish = [this] {
        switchObjectAnimation_.OnFinish = nullptr;
        // The subscription is made before the object is added, so that an announcement raised
        // during that call is not missed.
        showPanel_ = infoProvider_.ShowPanelOnCameraAnimationDone.Add([this] { ShowPanel(); });
        infoProvider_.AddInfoObject();
        Prepare(true, true);
    };
    switchObjectAnimation_.StartAnimation(0, 1, Curve::NonLinear, InfoSlider::MoveTime);
}

void InfoView::ShowPanel() {
    // It waits for one announcement. If the subscription stayed, later camera animations would
    // start this one again.
    showPanel_.Reset();
    switchObjectAnimation_.StartAnimation(1, 0, Curve::NonLinear, InfoSlider::MoveTime);
}

// --- Each frame ---

void InfoView::OnFrame() {
    Panel::OnFrame();
    if (!isWhole_)
        return;
    const float time = Engine::Time::Delta();
    // The slider moves first, so that the states read further down are those of this frame.
    slider_.Update(time);
    if (switchObjectAnimation_.Processing())
        switchObjectAnimation_.Update(time);
    if (auto* interior = dynamic_cast<IInteriorView*>(interiorView.Get()))
        interior->SetCovered(!IsSliderAway());
    UpdateInfoButton();
    UpdateWebViews();
    menu_.Color(slider_.IsOpenOrOpening());
}

void InfoView::UpdateInfoButton() {
    if (!infoButton_)
        return;
    // Stricter than `IsSliderAway`: a slider still on its way between closed and hidden does not
    // count, so the button waits for it to come to rest.
    const bool isSliderGone =
        SliderState() == SliderState::CLOSED || SliderState() == SliderState::HIDDEN;
    // `ViewOf` gives null for a missing view, which would equal an empty `activeView_`; hence the
    // separate test.
    const bool isOffered = infoProvider_.ShowInfoButton() && isSliderGone && activeView_ &&
                           activeView_ == ViewOf("MenuMissions");
    infoButton_->SetAlpha(isOffered ? switchObjectAnimation_.Current() : 0, false);
    // A button that is half faded or more takes no taps.
    infoButton_->SetMouseControl(infoButton_->alpha > 0.5f);
    // It stays active while either the present or the wanted alpha is not 0, so that a fade out
    // can run to its end.
    infoButton_->SetActive(infoButton_->TargetAlpha() != 0 || infoButton_->alpha != 0);
    infoButton_->SetWidthLimit(Size(true).x - 100);
    if (infoProvider_.ShowInfoButton())
        infoButton_->SetCaptionText(infoProvider_.InfoButtonCaption());
}

/// A page of the system's lies over everything that we draw.
void InfoView::UpdateWebViews() {
    Control* view = ViewOf("MenuWiki");
    auto* web = dynamic_cast<IInfoWebView*>(view);
    if (!web)
        return;
    if (SliderState() == SliderState::CLOSED || SliderState() == SliderState::HIDDEN)
        view->SetActive(false);
    const bool isCovered =
        (bigGalleryView_ && bigGalleryView_->GetNode()->ActiveInHierarchy()) ||
        (screen_ && screen_->alertManager && screen_->alertManager->IsAnyOpened()) ||
        appearanceProgress_ < 1;  // Other panels come and go over it.
    // Worked out anew each frame, because the gallery, alerts and the opening animation change
    // without telling the web view.
    web->SetVisibility(view->GetNode()->ActiveInHierarchy() && !isCovered);
}

}  // namespace Corvane::Kelvara2
