#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/screens/info/InfoPanelParts.h"
#include "app/screens/info/InfoProvider.h"
#include "app/screens/info/InfoSlider.h"
#include "app/screens/info/InfoStrips.h"
#include "app/screens/info/SectionMenu.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "app/screens/main_screen/TopBar.h"
#include "app/screens/widgets/DynamicButton.h"
#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Kelvara2 {

class InterfaceScript;

/// The information panel: it brings together the icons of the sections that the selected object has
/// (`SectionMenu`), a slider with the content of the chosen one (`InfoSlider` knows how it moves),
/// which comes from the right and in portrait from below, and the strips in its place while it is
/// away (`InfoStrips`). What is said comes from `InfoProvider`.
///
/// Its sources: set-up and content here, the sections in InfoViewSections.cpp, geometry in
/// InfoViewLayout.cpp, pictures in InfoViewGallery.cpp. Lengths are points.
class InfoView : public Interface::Panel, public IInfoPanel {
    ENGINE_CLASS(InfoView)

public:
    using Control = Interface::Control;

    // Scene data; those in the second group may be missing.
    Engine::Ref<Control> menuPanel, mainView;
    Engine::Ref<Interface::ScrollView> menuScrollView;

    Engine::Ref<Control> safeZoneControl;     // parent of the information button
    Engine::Ref<Control> menuPanelFadeIcons;  // lies over the menu panel
    Engine::Ref<Control> factView, rateView, interiorView;
    Engine::Ref<Interface::SpriteText> factText;
    float BorderOverlay = 0;  // how far menu and slider reach under the top bar

    // IInfoPanel
    void Prepare(bool reset, bool open) override;
    void UpdateBorderMin(float points) override;
    float ExternalProgress() const override { return externalProgress_; }
    void SetExternalProgress(float progress) override { externalProgress_ = progress; }
    bool IsSliderAway() const override;
    bool IsRateViewOpen() const override { return strips_.QuestionHeight() > 0; }
    bool AreFactsOpen() const override { return FactsHeight() > 0; }
    float FactsHeight() const override { return strips_.FactsHeight(); }
    float AppearanceProgress() const override { return appearanceProgress_; }
    Engine::Vector2 TakenEdges() const override;
    std::vector<const Control*> Covers() const override;
    void ClosePicture() override;
    std::string BarTitle() const override;

    Kelvara2::SliderState SliderState() const { return slider_.State(); }
    void CloseSlider(bool animated);
    /// The units have changed, but not the object.
    void ResetContent();
    /// A row of the menu, by its name; `open` overrides whether the slider shows its content.
    void OnButtonClick(const std::string& senderName, std::optional<bool> open = {});
    bool Opened() const;
    /// Ends the information mode.
    void CloseMode();

    void ShowBigGallery(int imageIndex);
    void HideBigGallery();

    // Panel
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLayout() override;
    void OnDisableImplCorvane() override;
    void OnBackButtonPressed() override;
    Interface::PanelAnchorType PanelAnchorX() const override {
        return Interface::PanelAnchorType::Custom;
    }
    void UpdateAppearanceProgress(float animationState) override;

protected:
    void WillOpen() override;
    void WillClose() override;
    void DidClose() override;

private:
    // Set-up
    bool FindParts();
    void FindViews();
    void FollowLists();
    void MakeBigGallery();
    void MakeInfoButton();
    void FollowSelection();

    // Content
    void UpdateOnEnabled(bool open);
    void FillSections();
    void FillFigures();
    void ChooseFirstSection(bool open);

    // Sections
    void MenuButtonClicked(const std::string& menuName, std::optional<bool> open);
    /// Null when the template has none.
    Control* ViewOf(const std::string& menuName) const;
    template <class T>
    T* ViewAs(const std::string& menuName) const {
        return dynamic_cast<T*>(ViewOf(menuName));
    }
    void UpdateSliderActiveView();
    void HideContent();
    void UpdateInfoButton();
    void UpdateWebViews();
    void SwitchObject();
    void ShowPanel();

    // Layout
    void PlacePanels();
    void PlaceInPortrait();
    void PlaceInLandscape();
    void PlaceContent(bool portrait);
    void SliderLayout();
    float Reveal() const;

    // Gallery
    void PopulateGallery();
    std::vector<std::string> MediaIds() const;

    InfoProvider& infoProvider_ = InfoProvider::Instance();
    OnInfoItemOpenDelegate onInfoItemOpen_;
    Engine::Ref<InterfaceScript> screen_;
    Engine::Ref<TopBar> topBar_;
    bool isWhole_ = false;  // has all the parts that it needs

    // Parts of the template
    Engine::Ref<Control> sliderPanel_, sliderLandscape_, sliderPortrait_, slideButtonView_;
    Engine::Ref<Interface::Button> slideButton_;
    Engine::Ref<Interface::DynamicButton> infoButton_;

    // Content views, by the menu names of their sections
    std::map<std::string, Engine::Ref<Control>> views_;
    Engine::Ref<Control> bigGalleryView_;

    SectionMenu menu_;
    InfoSlider slider_;
    InfoStrips strips_;
    Engine::Ref<Control> activeView_;               // of the chosen section
    bool wikiLoaded_ = false;                       // for the present object
    MathLib::AnimatedFloat switchObjectAnimation_;  // 0 while another object takes over
    float appearanceProgress_ = 0;
    float externalProgress_ = 0;
    // For which everything was placed
    Engine::Vector2 infoSize_;
    float barHeight_ = 0;
    std::optional<bool> prevIsImperial_, prevIsFahrenheit_;
    Engine::Subscription showPanel_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
