#pragma once

#include <array>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/OrreryView.h"
#include "app/core/selection/SelectTime.h"
#include "app/core/time/SpeedControl.h"
#include "app/core/time/TextClock.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "app/screens/main_screen/TopBar.h"
#include "app/screens/widgets/DynamicButton.h"
#include "engine/render/Camera.h"
#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/PanelManager.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class StateMachine;

/// The main screen: the root of the interface over the sky. It makes the controls that are always
/// there, opens panels, and hands out fingers and keys once a frame. Panels of areas that come
/// later join through `MainScreenParts`; their buttons appear when their templates exist.
///
/// Its sources: set-up and frame here, clicks and modes in InterfaceClicks.cpp, what is shown when
/// in InterfaceVisibility.cpp.
class InterfaceScript : public Interface::Control, public IMainScreen {
    ENGINE_CLASS(InterfaceScript)

public:
    using SkyObject = Sky::SkyObject;
    using Completion = std::function<void()>;

    // Scene data; those in the second group may be missing.
    Engine::Ref<Interface::PanelManager> panelManager;
    Engine::Ref<Interface::AlertManager> alertManager;

    Engine::Ref<Engine::Camera> interfaceCamera;
    Engine::Ref<Interface::Sprite> lockLogo;
    Engine::Ref<Interface::DynamicButton> infoButton;
    bool lockedMode = false;

    /// The information panel is meant to be shown for what is selected.
    bool IsInfo = false;
    /// The controls over the sky are shown.
    bool IsInterfaceVisible = false;

    /// The screen has another size.
    Engine::Event<> OrientationChanged;

    // IMainScreen
    Engine::Node* RootNode() override { return GetNode(); }
    bool CloseAll() override;
    void OnClick(Engine::Vector2 pos) override;
    void SetOrreryMode(bool isOrrery, bool immediately) override;

    /// While it holds, no finger reaches a control.
    bool SkipTouch() const;
    /// While it holds, nobody is asked for a rating.
    bool SkipAlert() const;

    /// From "Templates/Interface/Buttons/NAME"; null when there is none.
    static Interface::Button* CreateButton(const std::string& name, Interface::anchor x,
                                           Interface::anchor y, Engine::Node& parent,
                                           std::function<void(Interface::Button&)> onClick);

    // Panels
    /// Whether there is such a panel in this version of the program.
    bool IsAvailable(const std::string& panel) const { return available_.contains(panel); }
    /// As the button for it does; throws an ArgumentError when nobody registered the name.
    void OpenPanel(const std::string& name);
    void OpenInfo();
    void CloseInfo();
    void OpenSearch();
    void OpenTutorial();
    /// It opens by itself as soon as nothing else is going on, but not at a start with an errand.
    bool IsTutorialWanted() const;
    /// Both leave the panel alone when it is open.
    void OpenCalendar();
    void OpenNews();
    /// It slides in when the other controls are there.
    void ShowShareView();
    /// Goes there from the search, which closes; leaves the orrery first when the object isn't in
    /// it.
    void HandleItemSelected(SkyObject* object, const SelectTime& time, bool enabledInOrrery);

    // The clock. A date outside the life of what is selected asks first.
    void HandleNowSelected(const Completion& completion);
    void HandleJDSelected(double jd, const Completion& completion);

    // What is shown: InterfaceVisibility.cpp
    bool IsTopBarVisible() const;
    bool IsSearchButtonVisible() const;
    bool IsLockLogoVisible() const;
    bool IsSpeedControlVisible() const;
    bool IsTextClockVisible() const;
    bool IsCalendarButtonVisible() const;
    bool IsShareViewVisible() const;
    void UpdateVisibility(bool animated);
    float SpeedControlBorderMinY() const;
    void PlaceSpeedControl();
    void UpdatePreviousItem();
    void SelectLockedObject();
    /// -1 hidden, 0 shown.
    void SetShareOpenState(float state);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    static constexpr float SpeedControlBorder = 5;  // points; below the top bar's icons

    struct SetTimeAction {
        double JD;
        std::function<void()> Action;
    };

    // Set-up
    void RegisterPanels();
    void MakeTopBar();
    void MakeShareView();
    void MakeSpeedControl();
    void MakeTextClock();
    void FollowPanels();
    void FollowStateMachine();
    /// Where a touch pad's gestures go in the active panel. Null: they become presses.
    Interface::Control* ControlOfGestures() const;
    void RefreshColors();
    static void SetFullscreen();
    void RunStartSteps(int first, int last);
    template <class T>
    T* Make(const std::string& path, Engine::Node& parent);

    // Frame
    void UpdateInfoButton();
    void UpdateClock();
    void DimBackButton();
    void UpdatePointer();
    void CheckScreenSize();
    void OpenTutorialIfNeeded();
    void UpdateBottomControls();
    void KeepNamesAway() const;
    float InterfaceAnimationSpeed() const;

    // Reactions
    void HandlePanelLoaded(Interface::Panel& panel);
    void HandlePanelDidClose(Interface::Panel& panel);
    void HandleAlertDidClose();
    void OnBackButtonPressed();
    void OnButtonClick(Interface::Button& sender);
    void OnTopBarClick(Interface::Button& sender);
    void OpenMenu();
    void TrySetTime(const SetTimeAction& action);
    void SelectObjectFromSearch(SkyObject* object, const SelectTime& time);
    Engine::Routine LeaveOrreryAndSelect(SkyObject* object, SelectTime time);

    // Visibility
    void SlideTopBar(bool animated);
    void FadeControl(Interface::Control* control, bool visible, float speed, bool animated);
    void SlideShareView();
    float ShareViewVisibleSize() const;
    float DesiredShareBorder() const;
    void RefreshTitles();
    void UpdateLockedMode();
    /// Loaded, or null.
    IInfoPanel* InfoView() const;
    bool IsInfoOpen() const;

    std::set<std::string> available_;  // panels that have a template
    Engine::Ref<Interface::Control> safeZoneControl_;
    Engine::Ref<TopBar> topBar_;
    Engine::Ref<Interface::Button> searchButton_, calendarButton_;
    Engine::Ref<SpeedControl> speedControl_;
    Engine::Ref<TextClock> textClock_;
    Engine::Ref<Interface::Control> shareView_;
    std::array<Engine::Ref<Interface::Control>, 4> bottomControls_;
    Engine::Ref<StateMachine> stateMachine_;
    OrreryView orrery_;

    SkyObject* infoObject_ = nullptr;  // whose titles are shown
    float infoLimit_ = 0;              // this control's width when they were set
    bool updateInterface_ = false;
    bool blockInfo_ = false;  // the information panel doesn't come back after the next panel
    bool shareViewEnabled_ = false;
    float shareOpenState_ = -1;
    int screenWidth_ = 0, screenHeight_ = 0;
    double pointerTime_ = 0;  // when it was last looked what lies below it
    std::vector<Engine::Subscription> subscriptions_;
    int quitCheck_ = 0;
};

}  // namespace Corvane::Kelvara2
