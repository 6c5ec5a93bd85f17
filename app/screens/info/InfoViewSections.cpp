// The menu of the information panel, what a chosen section does, and what follows each frame.

#include "app/screens/info/InfoView.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

using Interface::Control;
using Interface::ListControl;
using Interface::SpriteBase;
using MathLib::Curve;

namespace {

constexpr std::string_view MenuPrefix = "Menu";

/// They are about the sky, which the slider would cover.
bool IsSeenInTheSky(const std::string& menuName) {
    return menuName == "MenuAtlas" || menuName == "MenuInterior";
}

}  // namespace

// --- Menu ---

std::vector<Control*> InfoView::MenuRows() const {
    std::vector<Control*> rows;
    const Engine::Node& menu = *menuScrollView->GetNode();
    for (int i = 0; i < menu.ChildCount(); ++i)
        if (auto* row = menu.Child(i)->Get<Control>();
            row && menu.Child(i)->Name().starts_with(MenuPrefix))
            rows.push_back(row);
    return rows;
}

void InfoView::UpdateMenuItems() {
    menuDict_.clear();
    const std::vector<std::string>& available = infoProvider_.availableItems;
    for (Control* row : MenuRows()) {
        const std::string identifier = row->GetNode()->Name().substr(MenuPrefix.size());
        const auto place = std::ranges::find(available, identifier);
        row->SetActive(place != available.end());
        if (place != available.end())
            menuDict_[static_cast<int>(place - available.begin())] = row;
    }
    menuScrollView->ResetContent();
    MenuLayout();
}

void InfoView::ScrollMenuTo(const std::string& menuName) {
    for (const auto& [place, row] : menuDict_) {
        if (row->GetNode()->Name() != menuName)
            continue;
        const float at = menuScrollView->Dimension == 1 ? row->BorderMax.y : row->BorderMin.x;
        menuScrollView->ScrollToPos(at - menuScrollView->Displacement(), false, false);
    }
}

void InfoView::OnButtonClick(const std::string& senderName, std::optional<bool> open) {
    if (senderName == "InfoButton")
        return SwitchObject();
    if (senderName == selectedItem_) {
        LaterServices::Current().LogEvent("InfoMenuButton", "SwitchSlider", senderName, true);
        return slider_.Handle(InfoSlider::Event::Toggle);
    }
    onInfoItemOpen_(senderName);
    selectedItem_ = senderName;
    LaterServices::Current().LogEvent("InfoMenuButton", "ChangeMode", senderName, true);
    MenuButtonClicked(senderName, open);
}

void InfoView::MenuButtonClicked(const std::string& menuName, std::optional<bool> open) {
    activeView_ = ViewOf(menuName);
    if (auto* list = dynamic_cast<ListControl*>(activeView_.Get()))
        list->ScrollToItem(0, 0, false);
    if (auto* web = dynamic_cast<IInfoWebView*>(activeView_.Get()); web && !wikiLoaded_) {
        web->LoadURL(infoProvider_.wikiUrlString);
        wikiLoaded_ = true;
    }
    slider_.Handle(open.value_or(!IsSeenInTheSky(menuName)) ? InfoSlider::Event::ChooseToRead
                                                            : InfoSlider::Event::ChooseToLook);
    if (topBar_)
        topBar_->SetTitle(BarTitle());
    MenuLayout();
}

std::string InfoView::BarTitle() const {
    const std::string title = infoProvider_.Title();
    return selectedItem_.empty() ? title
                                 : title + " - " + infoProvider_.LocalizeItem(selectedItem_);
}

// --- Content views ---

Control* InfoView::ViewOf(const std::string& menuName) const {
    const auto view = views_.find(menuName);
    return view == views_.end() ? nullptr : view->second.Get();
}

/// Several lists lie in one rectangle, and its camera shows all that is there.
void InfoView::UpdateSliderActiveView() {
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
        showPanel_ = infoProvider_.ShowPanelOnCameraAnimationDone.Add([this] { ShowPanel(); });
        infoProvider_.AddInfoObject();
        Prepare(true, true);
    };
    switchObjectAnimation_.StartAnimation(0, 1, Curve::NonLinear, InfoSlider::MoveTime);
}

void InfoView::ShowPanel() {
    showPanel_.Reset();
    switchObjectAnimation_.StartAnimation(1, 0, Curve::NonLinear, InfoSlider::MoveTime);
}

// --- Each frame ---

void InfoView::OnFrame() {
    Panel::OnFrame();
    if (!isWhole_)
        return;
    const float time = Engine::Time::Delta();
    slider_.Update(time);
    if (switchObjectAnimation_.Processing())
        switchObjectAnimation_.Update(time);
    if (auto* interior = dynamic_cast<IInteriorView*>(interiorView.Get()))
        interior->SetCovered(!IsSliderAway());
    UpdateInfoButton();
    UpdateWebViews();
    ColorMenuRows();
}

void InfoView::UpdateInfoButton() {
    if (!infoButton_)
        return;
    const bool isSliderGone =
        SliderState() == SliderState::CLOSED || SliderState() == SliderState::HIDDEN;
    const bool isOffered = infoProvider_.ShowInfoButton() && isSliderGone && activeView_ &&
                           activeView_ == ViewOf("MenuMissions");
    infoButton_->SetAlpha(isOffered ? switchObjectAnimation_.Current() : 0, false);
    infoButton_->SetMouseControl(infoButton_->alpha > 0.5f);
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
    web->SetVisibility(view->GetNode()->ActiveInHierarchy() && !isCovered);
}

void InfoView::ColorMenuRows() {
    const bool portrait = Device::IsPortrait();
    const bool isOpen = slider_.IsOpenOrOpening();
    const float angle = portrait ? (isOpen ? 90 : 270) : (isOpen ? 180 : 0);
    for (Control* row : MenuRows()) {
        const bool isSelected = row->GetNode()->Name() == selectedItem_;
        for (int i = 0; i < row->GetNode()->ChildCount(); ++i) {
            Engine::Node* child = row->GetNode()->Child(i);
            auto* sprite = child->Get<SpriteBase>();
            if (!sprite)
                continue;
            sprite->colorTag =
                isSelected ? "infoSelectedSectionTextColor" : "infoUnselectedSectionTextColor";
            sprite->color = Styles::Instance().ColorByKey(sprite->colorTag);
            if (child->Name() != "arrow")
                continue;
            sprite->alpha = isSelected ? 1 : 0;
            if (isSelected)
                child->SetLocalRotation(Engine::Quaternion::Euler(0, 0, angle));
        }
    }
}

}  // namespace Corvane::Kelvara2
