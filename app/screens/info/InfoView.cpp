/*
 * Sets up the information panel and fills it with what `InfoProvider` knows. `OnCreate` finds the
 * parts, links menu, strips and slider by callbacks, and stops when a needed part is missing;
 * `isWhole_` then keeps `OnStart` and `Prepare` from running. A change of selection goes through
 * `Prepare`, which has the provider read its data, resets the slider, fills the views and chooses
 * a section. Taps on menu rows, on texts and tables and on the information button meet in
 * `OnButtonClick`. Closing clears the choice and the mode unless the information mode goes on.
 */
#include "app/screens/info/InfoView.h"

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/screens/info/MissionView.h"
#include "app/screens/info/TableList.h"
#include "app/screens/info/TextList.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "services/online/PictureProvider.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Button;
using Interface::Control;
using Interface::ControlExtensions::GetChild;
using MathLib::Curve;

ENGINE_REGISTER(Corvane::Kelvara2::InfoView, "Corvane.Kelvara2.InfoView")
void InfoView::Describe(Engine::ClassBuilder<InfoView>& c) {
    // The scene data names its fields by these strings, so they have to stay the same when a
    // member is renamed.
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

// A section whose node the template lacks gets no entry in `views_`, and the code that fills the
// sections then skips it.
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

}  // namespace

// --- Set-up ---

void InfoView::OnCreate() {
    Panel::OnCreate();
    isWhole_ = FindParts();
    if (!isWhole_)
        return;
    FindViews();
    FollowLists();
    MakeBigGallery();
    menu_.Init(*menuPanel, *menuScrollView, menuPanelFadeIcons.Get());
    menu_.OnTap = [this](const std::string& name) { OnButtonClick(name); };
    strips_.Init(factView.Get(), factText.Get(), rateView.Get());
    // An answer chooses strip and section anew for the same object, without reading its data
    // again.
    strips_.OnRated = [this] { UpdateOnEnabled(false); };
    slideButton_->OnButtonClick.Set([this](Button&) { slider_.Handle(InfoSlider::Event::Toggle); });
    constexpr float AnyDistance = 1e6f;  // It looks like a grip, so fingers pull it.
    slideButton_->SetMoveSensitivity(AnyDistance);
    slider_.ShowSection = [this] { UpdateSliderActiveView(); };
    // `onInfoItemOpen_` gets its target here; `DidClose` calls it untested, but only for a whole
    // panel, which has passed this line.
    infoProvider_.Init(onInfoItemOpen_);
    subscriptions_.push_back(infoProvider_.PopulateGallery.Add([this] { PopulateGallery(); }));
    // These closures are kept outside the panel, so they hold a `Ref` and test it instead of
    // relying on `this`.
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
    // These two may be absent: they are not in the list of needed parts below, so `screen_` has to
    // be tested before use.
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
    sliderLandscape_ = GetChild<Control>(*sliderPanel_, "BackViewLandscape");
    sliderPortrait_ = GetChild<Control>(*sliderPanel_, "BackViewPortrait");
    return true;
}

void InfoView::FindViews() {
    for (const auto& [menuName, node] : ViewNames)
        if (auto* view = GetChild<Control>(*mainView, node))
            views_[menuName] = view;
    HideContent();
    if (auto* web = ViewAs<IInfoWebView>("MenuWiki")) {
        web->Init();
        web->SetVisibility(false);
    }
    if (auto* gallery = ViewAs<IInfoGalleryGrid>("MenuGallery"))
        gallery->SetPictureProvider(infoProvider_.GalleryProvider());
    // This view is a scene field, apart from the "InteriorList" in `views_`; its buttons take the
    // same way as the menu rows.
    if (auto* interior = dynamic_cast<IInteriorView*>(interiorView.Get())) {
        interior->SetOwnerButtonClick([this](const std::string& name) { OnButtonClick(name); });
        interior->SetProvider(infoProvider_);
    }
}

void InfoView::FollowLists() {
    // A tap on what one reads closes the slider.
    for (const auto& [menuName, view] : views_) {
        // Copies the name, as the handler outlives the loop. It acts like another tap on the
        // section's own menu row.
        const auto toggle = [this, name = menuName] { OnButtonClick(name); };
        if (auto* text = dynamic_cast<Interface::TextList*>(view.Get()))
            text->OnItemClickAction = toggle;
        else if (auto* table = dynamic_cast<Interface::TableList*>(view.Get()))
            table->OnItemClickAction = toggle;
        else if (auto* infographics = dynamic_cast<IInfographicsList*>(view.Get()))
            subscriptions_.push_back(infographics->ItemClicked().Add(toggle));
    }
    if (auto* missions = ViewAs<MissionView>("MenuMissions"))
        subscriptions_.push_back(
            missions->OnMissionItemSelected.Add([this](const Sky::MissionData& mission) {
                CloseSlider(true);
                infoProvider_.MissionItemSelected(mission);
            }));
}

void InfoView::OnStart() {
    if (!isWhole_)
        return;
    // At rest at 1, as `UpdateAppearanceProgress` multiplies by it; at 0 the panel would count as
    // not there.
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
        // Has to come before `Prepare`, which chooses the strip anew; after that, a question that
        // was seen might no longer count as in view.
        strips_.LeaveQuestion();
        Prepare(true, false);
    }));
}

// --- Opening and closing ---

void InfoView::WillOpen() {
    Panel::WillOpen();
    ClosePicture();
}

void InfoView::WillClose() {
    Panel::WillClose();
    strips_.LeaveQuestion();
}

void InfoView::DidClose() {
    Panel::DidClose();
    if (Control* web = ViewOf("MenuWiki"))
        web->SetActive(false);
    // Mode and choice stay in this case, so that `Prepare` without a reset can find the section
    // again by `InfoMode`.
    if (!isWhole_ || (screen_ && screen_->IsInfo))
        return;  // Something else covers it for a while.
    menu_.Choose("");
    onInfoItemOpen_("");
    if (auto* infographics = ViewAs<IInfographicsList>("MenuInfographics"))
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
    // One level at a time: first back within the calendar, then out of the big gallery, and only
    // then out of the information mode.
    auto* calendar = ViewAs<IInfoCalendar>("MenuCalendar");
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
    if (auto* web = ViewAs<IInfoWebView>("MenuWiki"))
        web->SetVisibility(false);
    // Only the reference is dropped; the mode stays, and `Prepare` without a reset finds the view
    // by it again.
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
        // Comes before everything that reads the provider: the tag for the log, the texts and the
        // list of sections.
        infoProvider_.UpdateData(true);
        LaterServices::Current().LogEvent("InfoView", "Prepare", infoProvider_.Tag(), true);
        // The slider has to be hidden before `UpdateOnEnabled` chooses a section, or that choice
        // would start from the last object's state.
        slider_.Reset();
        UpdateOnEnabled(open);
    } else {
        activeView_ = ViewOf(infoProvider_.InfoMode());
        UpdateSliderActiveView();
    }
    // Both are empty at the first call, so nothing differs then. Later a change from metric to
    // imperial, say, renews the figures and the calendar even without a reset.
    const bool unitsDiffer = (prevIsImperial_ && *prevIsImperial_ != States::isImperial) ||
                             (prevIsFahrenheit_ && *prevIsFahrenheit_ != States::isFahrenheit);
    if (unitsDiffer)
        ResetContent();
    prevIsImperial_ = States::isImperial;
    prevIsFahrenheit_ = States::isFahrenheit;
}

void InfoView::ResetContent() {
    // The object is the same, so the texts, the menu and the slider keep what they have; only
    // figures, infographics and calendar are renewed.
    infoProvider_.UpdateData(false);
    FillFigures();
    if (auto* calendar = ViewAs<IInfoCalendar>("MenuCalendar"))
        calendar->ResetContent();
}

void InfoView::UpdateOnEnabled(bool open) {
    FillSections();
    menu_.SetSections(infoProvider_.availableItems);
    menu_.ScrollToStart();
    // The last object's row is let go first, as an object without sections gets no new one.
    menu_.Choose("");
    strips_.Choose();
    ChooseFirstSection(open);
    UpdateSliderActiveView();
    // Works with the pictures known by now; the provider's event calls it again when those of the
    // object are known.
    PopulateGallery();
}

void InfoView::FillSections() {
    const auto tell = [this](const char* menuName, const std::string& text,
                             const std::string& copyright) {
        if (auto* list = ViewAs<Interface::TextList>(menuName)) {
            list->SetText(text);
            // Set even when empty, so that the last object's line doesn't stay under the new text.
            list->SetCopyright(copyright);
        }
    };
    tell("MenuGenInfo",
         Interface::UIUtils::ColorizeHrefs(
             infoProvider_.generalInfoBody,
             [](const std::string& key) { return Styles::Instance().ColorByKey(key); }),
         "");
    tell("MenuInterior", infoProvider_.interiorBody, "");
    tell("MenuMyth", infoProvider_.mythBody, infoProvider_.mythLink);
    FillFigures();
    if (auto* missions = ViewAs<MissionView>("MenuMissions"))
        missions->Prepare(infoProvider_.objectMissions);
    if (auto* calendar = ViewAs<IInfoCalendar>("MenuCalendar")) {
        calendar->SetEvents(infoProvider_.calendarEvents);
        calendar->ShowObjectEvents();
    }
}

/// They depend on the person's units.
void InfoView::FillFigures() {
    if (auto* table = ViewAs<Interface::TableList>("MenuFigures"))
        table->UpdateTable(infoProvider_.figuresKeys, infoProvider_.figuresValues);
    if (auto* infographics = ViewAs<IInfographicsList>("MenuInfographics"))
        infographics->UpdateTable(infoProvider_.infographicsItemsInfo, infoProvider_.Tag());
}

void InfoView::ChooseFirstSection(bool open) {
    const std::vector<std::string>& available = infoProvider_.availableItems;
    // A copy, because `OnButtonClick` can change the provider's mode while it still uses its
    // argument.
    const std::string mode = infoProvider_.InfoMode();
    // "Interior" matches the mode "MenuInterior"; an empty mode matches nothing.
    const auto isMode = [&](const std::string& identifier) { return "Menu" + identifier == mode; };
    // With `open`, the object returns to its last section if it still has it. Otherwise the first
    // one is chosen, and `open` decides whether its content shows. Without sections nothing is
    // chosen.
    if (open && std::ranges::any_of(available, isMode)) {
        OnButtonClick(mode);
        // `UpdateOnEnabled` has scrolled to the start, where the chosen row may be out of view.
        menu_.ScrollToChosen();
    } else if (!available.empty())
        OnButtonClick("Menu" + available.front(), open);
}

}  // namespace Corvane::Kelvara2
