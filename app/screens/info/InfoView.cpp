#include "app/screens/info/InfoView.h"

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/screens/info/MissionView.h"
#include "app/screens/info/TableList.h"
#include "app/screens/info/TextList.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/assets/Template.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "services/online/PictureProvider.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Button;
using Interface::Control;
using Interface::ListControl;
using Interface::ControlExtensions::GetChild;
using Interface::UIUtils::MakeStyled;
using MathLib::Curve;

ENGINE_REGISTER(Corvane::Kelvara2::InfoView, "Corvane.Kelvara2.InfoView")
void InfoView::Describe(Engine::ClassBuilder<InfoView>& c) {
    c.Field("menuPanel", &InfoView::menuPanel)
        .Field("mainView", &InfoView::mainView)
        .Field("menuScrollView", &InfoView::menuScrollView)
        .Field("safeZoneControl", &InfoView::safeZoneControl)
        .Field("menuPanelFadeIcons", &InfoView::menuPanelFadeIcons)
        .Field("factView", &InfoView::factView)
        .Field("factText", &InfoView::factText)
        .Field("rateView", &InfoView::rateView)
        .Field("interiorView", &InfoView::interiorView)
        .Field("BorderOverlay", &InfoView::BorderOverlay);
}

namespace {

struct ViewName {
    const char* menuName;
    const char* node;  // below the main view
};

constexpr ViewName ViewNames[] = {{"MenuInfographics", "InfographicsList"},
                                  {"MenuFigures", "TableList"},
                                  {"MenuGenInfo", "TextList"},
                                  {"MenuMyth", "MythList"},
                                  {"MenuMissions", "MissionView"},
                                  {"MenuInterior", "InteriorList"},
                                  {"MenuAtlas", "AtlasView"},
                                  {"MenuCalendar", "CalendarObjectView"},
                                  {"MenuGallery", "GalleryList"},
                                  {"MenuWiki", "WebWiki"}};

constexpr const char* Shadow = "Templates/Interface/PanelShadow";
constexpr const char* ShadowVertical = "Templates/Interface/PanelShadowVertical";

}  // namespace

// --- Set-up ---

void InfoView::OnCreate() {
    Panel::OnCreate();
    isWhole_ = FindParts();
    if (!isWhole_)
        return;
    FindViews();
    AddShadows();
    FollowButtons();
    FollowLists();
    MakeBigGallery();
    slider_.ShowSection = [this] { UpdateSliderActiveView(); };
    infoProvider_.Init(onInfoItemOpen_);
    subscriptions_.push_back(infoProvider_.PopulateGallery.Add([this] { PopulateGallery(); }));
    InfoPanelParts& parts = InfoPanelParts::Current();
    parts.CloseSlider = [panel = Engine::Ref(this)](bool animated) {
        if (panel)
            panel->CloseSlider(animated);
    };
    parts.ShowBigGallery = [panel = Engine::Ref(this)](int imageIndex) {
        if (panel)
            panel->ShowBigGallery(imageIndex);
    };
}

bool InfoView::FindParts() {
    screen_ = Engine::Node::FindFirst<InterfaceScript>();
    topBar_ = Engine::Node::FindFirst<TopBar>();
    sliderPanel_ = GetChild<Control>(*this, "PanelSlider");
    slideButtonView_ = GetChild<Control>(*this, "PanelSlider/SlideButtonView");
    slideButton_ = GetChild<Button>(*this, "PanelSlider/SlideButtonView/SlideButton");
    const char* missing =
        Interface::ControlExtensions::FirstMissing({{"menuPanel", menuPanel.Get()},
                                                    {"mainView", mainView.Get()},
                                                    {"menuScrollView", menuScrollView.Get()},
                                                    {"PanelSlider", sliderPanel_.Get()},
                                                    {"SlideButtonView", slideButtonView_.Get()},
                                                    {"SlideButton", slideButton_.Get()}});
    if (missing) {
        Interface::ControlExtensions::ReportMissing(*this, missing);
        return false;
    }
    slideButtonView_->DesignSize = {};
    menuLandscape_ = GetChild<Control>(*menuPanel, "BackViewLandscape");
    menuPortrait_ = GetChild<Control>(*menuPanel, "BackViewPortrait");
    sliderLandscape_ = GetChild<Control>(*sliderPanel_, "BackViewLandscape");
    sliderPortrait_ = GetChild<Control>(*sliderPanel_, "BackViewPortrait");
    return true;
}

void InfoView::FindViews() {
    for (const auto& [menuName, node] : ViewNames)
        if (auto* view = GetChild<Control>(*mainView, node))
            views_[menuName] = view;
    genInfoList_ = GetChild<Interface::TextList>(*mainView, "TextList");
    interiorList_ = GetChild<Interface::TextList>(*mainView, "InteriorList");
    mythList_ = GetChild<Interface::TextList>(*mainView, "MythList");
    tableList_ = GetChild<Interface::TableList>(*mainView, "TableList");
    missionView_ = GetChild<MissionView>(*mainView, "MissionView");
    HideContent();
    if (auto* web = dynamic_cast<IInfoWebView*>(ViewOf("MenuWiki"))) {
        web->Init();
        web->SetVisibility(false);
    }
    if (auto* gallery = dynamic_cast<IInfoGalleryGrid*>(ViewOf("MenuGallery")))
        gallery->SetPictureProvider(infoProvider_.GalleryProvider());
    if (auto* interior = dynamic_cast<IInteriorView*>(interiorView.Get())) {
        interior->SetOwnerButtonClick([this](const std::string& name) { OnButtonClick(name); });
        interior->SetProvider(infoProvider_);
    }
}

void InfoView::AddShadows() {
    const auto add = [](const Engine::Ref<Control>& ground, const char* shadow) -> Control* {
        if (!ground)
            return nullptr;
        auto* control = MakeStyled<Control>(shadow);
        control->GetNode()->SetParent(ground->GetNode(), false);
        control->GetNode()->SetLocalPosition({0, 0, 100});
        Utils::SetLayerRecursively(control->GetNode(), ground->GetNode()->Layer());
        return control;
    };
    add(menuLandscape_, Shadow);
    add(menuPortrait_, ShadowVertical);
    factShadow_ = add(factView, ShadowVertical);
    if (!factShadow_)
        return;
    factShadow_->GetNode()->SetLocalRotation(Engine::Quaternion::Euler(0, 0, 180));
    factShadow_->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
    factShadow_->BorderMax.y = std::exchange(factShadow_->BorderMin.y, 0);
}

void InfoView::FollowButtons() {
    slideButton_->OnButtonClick.Set([this](Button&) { slider_.Handle(InfoSlider::Event::Toggle); });
    for (Control* row : MenuRows())
        if (auto* button = dynamic_cast<Button*>(row))
            subscriptions_.push_back(button->OnButtonClick.Add([this](Button& sender) {
                Audio::PlayClick();
                OnButtonClick(sender.GetNode()->Name());
            }));
    if (auto* facts = factView ? GetChild<Button>(*factView, "Button") : nullptr)
        subscriptions_.push_back(facts->OnButtonClick.Add([this](Button&) {
            if (factText)
                factText->SetText(infoProvider_.GetFact());
        }));
    if (auto* rate = dynamic_cast<IInfoRateStrip*>(rateView.Get()))
        subscriptions_.push_back(rate->OnSubmit().Add([this] { UpdateOnEnabled(false); }));
}

/// A tap on what one reads closes the slider.
void InfoView::FollowLists() {
    const auto toggle = [this](const char* menuName) {
        return [this, menuName] { OnButtonClick(menuName); };
    };
    if (genInfoList_)
        genInfoList_->OnItemClickAction = toggle("MenuGenInfo");
    if (mythList_)
        mythList_->OnItemClickAction = toggle("MenuMyth");
    if (interiorList_)
        interiorList_->OnItemClickAction = toggle("MenuInterior");
    if (tableList_)
        tableList_->OnItemClickAction = toggle("MenuFigures");
    if (auto* infographics = dynamic_cast<IInfographicsList*>(ViewOf("MenuInfographics")))
        subscriptions_.push_back(infographics->ItemClicked().Add(toggle("MenuInfographics")));
    if (missionView_)
        subscriptions_.push_back(
            missionView_->OnMissionItemSelected.Add([this](const Sky::MissionData& mission) {
                CloseSlider(true);
                infoProvider_.MissionItemSelected(mission);
            }));
}

void InfoView::OnStart() {
    if (!isWhole_)
        return;
    switchObjectAnimation_.StartAnimation(1, 1, Curve::Linear, 0);
    MakeInfoButton();
    FollowSelection();
}

void InfoView::MakeInfoButton() {
    Control& parent = safeZoneControl ? *safeZoneControl : *this;
    infoButton_ = dynamic_cast<Interface::DynamicButton*>(InterfaceScript::CreateButton(
        "InfoButton", anchor::CENTER, anchor::MIN_SIDE, *parent.GetNode(),
        [this](Button& sender) { OnButtonClick(sender.GetNode()->Name()); }));
    if (!infoButton_)
        return;
    infoButton_->SetAlpha(0, true);
    infoButton_->interfaceAnimationSpeed = 10;
    Interface::UIUtils::ApplyStyles(infoButton_->GetNode());
    infoButton_->Layout(&parent);
}

void InfoView::FollowSelection() {
    if (!SkyCore::selection)
        return;
    subscriptions_.push_back(SkyCore::selection->UpdateSelection.Add([this] {
        if (!IsOpened() && !(screen_ && screen_->IsInfo))
            return;
        if (auto* rate = dynamic_cast<IInfoRateStrip*>(rateView.Get());
            rate && rateView->GetNode()->ActiveInHierarchy())
            rate->Close();
        Prepare(true, false);
    }));
}

// --- Opening and closing ---

void InfoView::WillOpen() {
    Panel::WillOpen();
    if (bigGalleryView_)
        bigGalleryView_->SetActive(false);
}

void InfoView::WillClose() {
    Panel::WillClose();
    if (auto* rate = dynamic_cast<IInfoRateStrip*>(rateView.Get());
        rate && rateView->GetNode()->ActiveInHierarchy())
        rate->Close();
}

void InfoView::DidClose() {
    Panel::DidClose();
    if (Control* web = ViewOf("MenuWiki"))
        web->SetActive(false);
    if (!isWhole_ || (screen_ && screen_->IsInfo))
        return;  // Something else covers it for a while.
    selectedItem_.clear();
    onInfoItemOpen_("");
    if (auto* infographics = dynamic_cast<IInfographicsList*>(ViewOf("MenuInfographics")))
        infographics->UnloadContent();
}

bool InfoView::Opened() const {
    return GetNode()->ActiveInHierarchy();
}

void InfoView::CloseMode() {
    if (Opened() && screen_)
        screen_->CloseInfo();
}

void InfoView::OnBackButtonPressed() {
    auto* calendar = dynamic_cast<IInfoCalendar*>(ViewOf("MenuCalendar"));
    if (infoProvider_.InfoMode() == "MenuCalendar" && calendar && !calendar->CantGoBack())
        calendar->OnBackButtonPressed();
    else if (bigGalleryView_ && bigGalleryView_->GetNode()->ActiveInHierarchy())
        HideBigGallery();
    else
        CloseMode();
}

void InfoView::UpdateAppearanceProgress(float animationState) {
    appearanceProgress_ = switchObjectAnimation_.Current() * animationState;
}

void InfoView::OnDisableImplCorvane() {
    Panel::OnDisableImplCorvane();
    if (!isWhole_)
        return;
    if (auto* web = dynamic_cast<IInfoWebView*>(ViewOf("MenuWiki")))
        web->SetVisibility(false);
    activeView_ = nullptr;
    UpdateSliderActiveView();
}

// --- Content ---

void InfoView::Prepare(bool reset, bool open) {
    if (!isWhole_)
        return;
    if (reset) {
        if (!GetNode()->ActiveInHierarchy())
            switchObjectAnimation_.StartAnimation(1, 1, Curve::Linear, 0);
        wikiLoaded_ = false;
        infoProvider_.UpdateData(true);
        LaterServices::Current().LogEvent("InfoView", "Prepare", infoProvider_.Tag(), true);
        slider_.Reset();
        UpdateOnEnabled(open);
    } else {
        activeView_ = ViewOf(infoProvider_.InfoMode());
        UpdateSliderActiveView();
    }
    const bool unitsDiffer = (prevIsImperial_ && *prevIsImperial_ != States::isImperial) ||
                             (prevIsFahrenheit_ && *prevIsFahrenheit_ != States::isFahrenheit);
    if (unitsDiffer)
        ResetContent();
    prevIsImperial_ = States::isImperial;
    prevIsFahrenheit_ = States::isFahrenheit;
}

void InfoView::ResetContent() {
    infoProvider_.UpdateData(false);
    if (tableList_)
        tableList_->UpdateTable(infoProvider_.figuresKeys, infoProvider_.figuresValues);
    if (auto* infographics = dynamic_cast<IInfographicsList*>(ViewOf("MenuInfographics")))
        infographics->UpdateTable(infoProvider_.infographicsItemsInfo, infoProvider_.Tag());
    if (auto* calendar = dynamic_cast<IInfoCalendar*>(ViewOf("MenuCalendar")))
        calendar->ResetContent();
}

void InfoView::UpdateOnEnabled(bool open) {
    FillSections();
    UpdateMenuItems();
    menuScrollView->ScrollToItem(0, 0, false);
    ShowStrips();
    selectedItem_.clear();
    ChooseFirstSection(open);
    UpdateSliderActiveView();
    PopulateGallery();
}

void InfoView::FillSections() {
    if (genInfoList_) {
        genInfoList_->SetText(Interface::UIUtils::ColorizeHrefs(
            infoProvider_.generalInfoBody,
            [](const std::string& key) { return Styles::Instance().ColorByKey(key); }));
        genInfoList_->SetCopyright("");
    }
    if (interiorList_) {
        interiorList_->SetText(infoProvider_.interiorBody);
        interiorList_->SetCopyright("");
    }
    if (mythList_) {
        mythList_->SetText(infoProvider_.mythBody);
        mythList_->SetCopyright(infoProvider_.mythLink);
    }
    if (tableList_)
        tableList_->UpdateTable(infoProvider_.figuresKeys, infoProvider_.figuresValues);
    if (auto* infographics = dynamic_cast<IInfographicsList*>(ViewOf("MenuInfographics")))
        infographics->UpdateTable(infoProvider_.infographicsItemsInfo, infoProvider_.Tag());
    if (missionView_)
        missionView_->Prepare(infoProvider_.objectMissions);
    if (auto* calendar = dynamic_cast<IInfoCalendar*>(ViewOf("MenuCalendar"))) {
        calendar->SetEvents(infoProvider_.calendarEvents);
        calendar->ShowObjectEvents();
    }
}

void InfoView::ShowStrips() {
    const bool rates = rateView && infoProvider_.RateAvailable();
    const bool facts = !rates && infoProvider_.FactsAvailable();
    if (rateView)
        rateView->SetActive(rates);
    if (!factView)
        return;
    if (facts && factText)
        factText->SetText(infoProvider_.GetFact());
    factView->SetActive(facts);
}

void InfoView::ChooseFirstSection(bool open) {
    const std::vector<std::string>& available = infoProvider_.availableItems;
    const std::string mode = infoProvider_.InfoMode();
    const auto isMode = [&](const std::string& identifier) { return "Menu" + identifier == mode; };
    if (open && std::ranges::any_of(available, isMode)) {
        OnButtonClick(mode);
        ScrollMenuTo(mode);
    } else if (!available.empty())
        OnButtonClick("Menu" + available.front(), open);
}

}  // namespace Corvane::Kelvara2
