/*
 * Builds the main screen's controls from templates and then drives them frame by frame. OnCreate
 * installs the hooks that other services call back and records which panels have a template;
 * OnStart relies on that record when it decides what to make, and hangs most controls below one
 * safe zone node. After that OnFrame does the regular work in a fixed order: input, layout,
 * visibility, and then whatever depends on where controls ended up. Panels, alerts, the state
 * machine and the clock report back through callbacks, whose handlers update the shared flags and
 * control references that the next frame reads.
 */
#include "app/screens/main_screen/InterfaceScript.h"

#include <algorithm>

#include "app/core/camera/CameraControl.h"
#include "app/core/camera/CameraManager.h"
#include "app/core/input/MouseToDPadControl.h"
#include "app/core/scene/ICaptions.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/startup/RunApplication.h"
#include "app/core/startup/StartFailure.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/state/StateMachine.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/bridge/Bridge.h"
#include "engine/bridge/Fullscreen.h"
#include "engine/bridge/StartProgram.h"
#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/render/Window.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/ApplicationExtensions.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/screen/SceneObjectExtensions.h"
#include "sky/model/InfoState.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Button;
using Interface::Control;
using Interface::Panel;

namespace {

// One panel that can be registered. The name is the key used with IsAvailable and the panel
// manager; the path finds the template, so the two may differ, as for NewMenuView, which loads
// Menu/MenuView.
struct PanelTemplate {
    const char* name;
    const char* path;  // below Templates/Interface/
};

// A row whose template isn't in the library is passed over by RegisterPanels. The names are
// repeated as plain strings in the calls below, so a change here must be made there too.
constexpr PanelTemplate PanelTemplates[] = {
    {"SearchView", "Search/SearchView"},       {"InfoView", "Info/InfoView"},
    {"NewMenuView", "Menu/MenuView"},          {"TutorialView", "Tutorial/TutorialView"},
    {"CalendarView", "Calendar/CalendarView"}, {"NewsFeedView", "NewsFeed/NewsFeedView"},
    {"SelectionPanel", "SelectionPanel"},      {"InfoViewTV", "Info/InfoViewTV"},
    {"PacksView", "Packs/PacksView"},          {"TutorialViewTV", "Tutorial/TutorialViewTV"}};

constexpr const char* SkyScreen = "SpaceView";

// The menu is refused when both conditions hold: a lock outside the Brennick version leaves it
// allowed.
bool MenuIsAllowed() {
    return !(LockObjectManager::IsLocked() && LockObjectManager::IsBrennickVersion());
}

/// Who started the program by a link, a notice or a shortcut wants to see what that leads to.
bool BeganElsewhere() {
    return !Engine::Runtime::Current()->GetOptions().launch.IsEmpty();
}

std::string PathOf(const std::string& name) {
    return "Templates/Interface/" + name;
}

}  // namespace

ENGINE_REGISTER(Corvane::Kelvara2::InterfaceScript, "Corvane.Kelvara2.InterfaceScript")
void InterfaceScript::Describe(Engine::ClassBuilder<InterfaceScript>& c) {
    c.FrameOrder(-900)
        .Field("panelManager", &InterfaceScript::panelManager)
        .Field("alertManager", &InterfaceScript::alertManager)
        .Field("interfaceCamera", &InterfaceScript::interfaceCamera)
        .Field("lockLogo", &InterfaceScript::lockLogo)
        .Field("infoButton", &InterfaceScript::infoButton)
        .Field("lockedMode", &InterfaceScript::lockedMode);
}

// --- Set-up ---

void InterfaceScript::OnCreate() {
    // The lock can change before OnStart has made the top bar, and the bar stays null when its
    // template can't be used, hence the test.
    subscriptions_.push_back(LockObjectManager::LockChanged().Add([this] {
        UpdatePreviousItem();
        if (topBar_)
            topBar_->TurnMenu(IsAvailable("NewMenuView") && MenuIsAllowed());
    }));
    // With launch options present, alerts for "launch" are dropped at once. Without them, and for
    // other places, SkipAlert decides at the moment of the question.
    alertManager->IgnoreAlert = [this](const std::string& place) {
        return (place == "launch" && BeganElsewhere()) || SkipAlert();
    };
    Engine::SetCanOpenPrograms(MenuIsAllowed);
    Control::OnCreate();
    Engine::Screen::SetPixelsPerPoint([] { return Utils::PixelScale(Utils::BigScale); });
    // These functions read the settings each time they are called, so a changed setting counts
    // without being handed over again.
    Audio::IsSoundsOn = [] { return States::isSounds; };
    Audio::IsMusicOn = [] { return States::isMusic; };
    Audio::CustomVolume = [] { return 1.0f; };
    // Until this has run, IsAvailable answers false for each name, so it must come before OnStart,
    // which asks it what to build.
    RegisterPanels();
    subscriptions_.push_back(
        Interface::HardwareInputManager::BackPressed().Add([this] { OnBackButtonPressed(); }));
    // When LeaveFullscreen answers true, the check answers false: the first request to quit is
    // spent on leaving full screen, and the next one can go through. The number is kept because
    // OnDestroy needs it to remove the check.
    quitCheck_ =
        ApplicationExtensions::AddCanQuitCheck([] { return !Engine::Window::LeaveFullscreen(); });
}

void InterfaceScript::RegisterPanels() {
    for (const auto& [name, path] : PanelTemplates)
        if (Engine::Resources::Library().Contains(PathOf(path))) {
            // Both steps belong together: InfoView, for one, asks IsAvailable before it calls
            // GetPanel.
            panelManager->RegisterPanel(name, path);
            available_.insert(name);
        }
}

/// A copy of a template below a node; null, with an error line, when it can't be used.
template <class T>
T* InterfaceScript::Make(const std::string& path, Engine::Node& parent) {
    const auto original = Engine::Resources::Load<Engine::Template>(PathOf(path));
    Engine::Node* node = original ? Engine::Instantiate(original, &parent) : nullptr;
    T* control = node ? node->Get<T>() : nullptr;
    // One test covers three failures: no template, no copy, or a copy without a T. In the last
    // case there is a node, which mustn't stay in the scene.
    if (!control) {
        Engine::Log::Error("InterfaceScript: no usable template " + PathOf(path));
        Engine::Destroy(node);
        return nullptr;
    }
    // The node is named after the last part of the path: "TimeMachine/TextClock" gives
    // "TextClock". For "TopBar" rfind finds no slash and returns npos; adding 1 wraps round to 0,
    // so the whole string is kept.
    node->SetName(path.substr(path.rfind('/') + 1));
    // Compiled just for types that have a MissingPart method. A name returned by it means the
    // template is incomplete; the report needs the control, so it comes before the node is
    // destroyed.
    if constexpr (requires { control->MissingPart(); })
        if (const char* part = control->MissingPart()) {
            Interface::ControlExtensions::ReportMissing(*control, part);
            Engine::DestroyNow(node);
            return nullptr;
        }
    return control;
}

// The result is null, after an error line, when the template or its Button is missing. Callers
// therefore have to test what they keep, as UpdateBottomControls does.
Button* InterfaceScript::CreateButton(const std::string& name, anchor x, anchor y,
                                      Engine::Node& parent, std::function<void(Button&)> onClick) {
    const auto original = Engine::Resources::Load<Engine::Template>(PathOf("Buttons/" + name));
    Engine::Node* node = original ? Engine::Instantiate(original, &parent) : nullptr;
    Button* button = node ? node->Get<Button>() : nullptr;
    if (!button) {
        Engine::Log::Error("InterfaceScript: no usable template " + PathOf("Buttons/" + name));
        return nullptr;
    }
    node->SetName(name);
    node->SetLocalPosition({0, 0, -1});
    // The copy takes over its parent's layer, children included, instead of keeping the one from
    // the template.
    SceneObjectExtensions::SetLayerRecursively(node, parent.Layer());
    button->Anchor = {x, y};
    button->OnButtonClick.Set(std::move(onClick));
    return button;
}

void InterfaceScript::OnStart() {
    // The steps below use SkyCore::Instance without further tests, so a scene without one ends the
    // set-up here, before any control is made.
    if (!SkyCore::Instance)
        return LoadingScreen::GiveUp(*GetNode()->GetScene(), "the scene has no SkyCore");
    LaterServices::Current().LogScreen(SkyScreen);
    FollowStateMachine();
    subscriptions_.push_back(SkyCore::Instance->InitialFlightChanged.Add(
        [this](bool running) { IsInterfaceVisible = !running; }));
    // The controls start hidden; the subscription above shows them when the first flight is
    // reported as over.
    IsInterfaceVisible = false;
    safeZoneControl_ = Make<Control>("MainSafeZone", *GetNode());
    // This control stands in for a missing safe zone, so the code below and UpdateBottomControls
    // can use safeZoneControl_ without a test for null.
    if (!safeZoneControl_)
        safeZoneControl_ = this;
    const auto onClick = [this](Button& sender) { OnButtonClick(sender); };
    Engine::Node& safeZone = *safeZoneControl_->GetNode();
    if (IsAvailable("SearchView"))
        searchButton_ =
            CreateButton("SearchButton", anchor::MIN_SIDE, anchor::MIN_SIDE, safeZone, onClick);
    MakeTopBar();
    FollowPanels();
    MakeShareView();
    // The button is made to match the saved mode, and is left alone when it already does.
    if (topBar_ && topBar_->OrreryButton->GetOn() != States::isOrreryMode)
        topBar_->OrreryButton->SetOn(States::isOrreryMode);
    orrery_.Restore();
    MakeSpeedControl();
    MakeTextClock();
    if (IsAvailable("CalendarView"))
        calendarButton_ =
            CreateButton("NowButton", anchor::MAX_SIDE, anchor::MIN_SIDE, safeZone, onClick);
    subscriptions_.push_back(Styles::Instance().OnModeChanged.Add([this] { RefreshColors(); }));
    // Styles are applied once by hand, after the controls above exist; later changes of mode come
    // through the subscription.
    RefreshColors();
    // The pointers are read now, so this has to follow the making of all of them. A control that
    // wasn't made leaves an empty slot.
    bottomControls_ = {searchButton_.Get(), calendarButton_.Get(), textClock_.Get(),
                       lockLogo.Get()};
    // The start steps run in two parts. Those for Sharing come before the first UpdateVisibility,
    // which sets the controls without animation; the rest follow RunApplication::Step. The second
    // range begins at Sharing + 1, so no step runs twice.
    RunStartSteps(MainScreenParts::Sharing, MainScreenParts::Sharing);
    SetFullscreen();
    UpdateVisibility(false);
    RunApplication::Step();
    RunStartSteps(MainScreenParts::Sharing + 1, MainScreenParts::LaunchMessages);
}

void InterfaceScript::RunStartSteps(int first, int last) {
    // A copy: a step may install others.
    const auto steps = MainScreenParts::Current().StartSteps;
    // Both ends are included, so first == last runs the steps of exactly that key. Keys run in
    // ascending order, and first mustn't be greater than last, or the loop could start beyond its
    // end. A step installed during the loop isn't in the copy, but a later call sees it.
    for (auto step = steps.lower_bound(first); step != steps.upper_bound(last); ++step)
        step->second(*this);
}

// Uses stateMachine_ untested: it is called from ActivePanelChanged, which FollowStateMachine sets
// after it has found the state machine.
Control* InterfaceScript::ControlOfGestures() const {
    const StateMachine::Panel panel = stateMachine_->ActivePanel();
    if (panel == StateMachine::Panel::Sky)
        return SkyCore::skyViewer->cameraManager->cameraControl.Get();
    return panel == StateMachine::Panel::Info ? panelManager->GetPanel("InfoViewTV", false)
                                              : nullptr;
}

void InterfaceScript::FollowStateMachine() {
    stateMachine_ = GetNode()->Get<StateMachine>();
    if (!stateMachine_)
        return;
    stateMachine_->ActivePanelChanged = [this] {
        constexpr float Delay = 0.5f;  // seconds
        if (auto* touchPad = GetNode()->GetInChildren<MouseToDPadControl>(true))
            touchPad->actionRetranslator = ControlOfGestures();
        // The answer is fixed now and written after the delay, whatever panel is active by then.
        // If the tutorial is entered at 0 s and left at 0.2 s, the flag becomes true at 0.5 s and
        // false at 0.7 s.
        const bool allow = stateMachine_->ActivePanel() == StateMachine::Panel::Tutorial;
        CallLater(Delay, [allow] { States::AllowExitToHome = allow; });
        // Time stands still while the information panel is active; a change to any other panel
        // brings back the optimal speed.
        if (stateMachine_->ActivePanel() == StateMachine::Panel::Info)
            KelvaraTimeManager::Instance().SetSpeedExternal(0);
        else
            KelvaraTimeManager::Instance().IsOptimal(true);
    };
}

void InterfaceScript::MakeTopBar() {
    topBar_ = Make<TopBar>("TopBar", *GetNode());
    if (!topBar_)
        return;
    // The casts give the entries one type, Button*, without which the braced list wouldn't
    // compile.
    for (Button* button :
         {topBar_->MenuButton.Get(), static_cast<Button*>(topBar_->InfoButton.Get()),
          static_cast<Button*>(topBar_->OrreryButton.Get()), topBar_->PanoramaButton.Get(),
          topBar_->BackButton.Get(), topBar_->TitleButton.Get()})
        button->OnButtonClick.Set([this](Button& sender) { OnButtonClick(sender); });
    topBar_->BackButton->SetActive(false);
    topBar_->InfoButton->SetActive(IsAvailable("InfoView"));
    // ShareView isn't in PanelTemplates, so IsAvailable would answer false for it; the library is
    // asked directly.
    topBar_->PanoramaButton->SetActive(Engine::Resources::Library().Contains(PathOf("ShareView")));
    topBar_->TurnMenu(IsAvailable("NewMenuView") && MenuIsAllowed());
}

void InterfaceScript::FollowPanels() {
    subscriptions_.push_back(
        panelManager->OnPanelLoaded.Add([this](Panel* panel) { HandlePanelLoaded(*panel); }));
    subscriptions_.push_back(
        panelManager->OnPanelDidClose.Add([this](Panel* panel) { HandlePanelDidClose(*panel); }));
    subscriptions_.push_back(
        alertManager->OnAlertDidClose.Add([this](Panel*) { HandleAlertDidClose(); }));
}

void InterfaceScript::MakeShareView() {
    if (!Engine::Resources::Library().Contains(PathOf("ShareView")))
        return;
    shareView_ = Make<Control>("ShareView", *GetNode());
    auto* events = dynamic_cast<IShareView*>(shareView_.Get());
    if (!events)
        return;
    // Puts the view in its hidden state before the first frame can show it.
    SetShareOpenState(-1);
    // Cancelling just lowers the flag and leaves the movement to SlideShareView in the coming
    // frames.
    subscriptions_.push_back(events->OnCancelClick.Add([this] { shareViewEnabled_ = false; }));
    subscriptions_.push_back(events->OnShareClick.Add([this] {  // At once: it isn't in the picture.
        shareViewEnabled_ = false;
        SetShareOpenState(-1);
    }));
}

void InterfaceScript::MakeSpeedControl() {
    speedControl_ = Make<SpeedControl>("TimeMachine/SpeedControl", *safeZoneControl_->GetNode());
    if (!speedControl_)
        return;
    // The lambdas below capture by reference, but control and clock are themselves references, so
    // they reach the objects and not this function's locals. They stay usable for as long as those
    // objects live.
    SpeedControl& control = *speedControl_;
    control.Anchor = {anchor::MAX_SIDE, anchor::MIN_SIDE};
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    control.OnChanged.Set(
        [&](Interface::Slider&, double, bool) { clock.SetProgress(control.ProgressWithSign()); });
    control.OnOptimalSpeedSelected = [&] { clock.IsOptimal(true); };
    control.GetOptimalProgress = [&] {
        return static_cast<float>(clock.ProgressBySpeed(clock.OptimalSpeed()));
    };
    const auto follow = [&] { control.SetProgressWithSign(clock.SpeedProgress()); };
    // follow is a local object, so it has to be captured by copy; a reference to it would dangle
    // once this function returns. At speed 0 the slider isn't touched here, as stopping is
    // reported through OnStopTime.
    subscriptions_.push_back(clock.UpdateProgress.Add([&, follow] {
        if (clock.JDspeed() != 0)
            follow();
    }));
    // These two are plain callbacks and not kept in subscriptions_, so OnDestroy has to clear them
    // by hand.
    clock.OnStopTime = [&] { control.Stop(); };
    clock.OnSpeedChanged = follow;
    follow();
}

void InterfaceScript::MakeTextClock() {
    textClock_ = Make<TextClock>("TimeMachine/TextClock", *safeZoneControl_->GetNode());
    if (textClock_)
        textClock_->OnButtonClick.Set([this](Button&) { HandleNowSelected({}); });
}

void InterfaceScript::RefreshColors() {
    Interface::UIUtils::ApplyStyles(GetNode());
}

void InterfaceScript::SetFullscreen() {
    Engine::Bridge::Current().Fullscreen().SetFullscreen(true);
}

void InterfaceScript::OnPause(bool paused) {
    if (!paused)
        SetFullscreen();
}

void InterfaceScript::OnDestroy() {
    ApplicationExtensions::RemoveCanQuitCheck(quitCheck_);
    // The clock outlives the scene.
    KelvaraTimeManager::Instance().OnStopTime = nullptr;
    KelvaraTimeManager::Instance().OnSpeedChanged = nullptr;
}

// --- Frame ---

float InterfaceScript::InterfaceAnimationSpeed() const {
    // The step for animations in this frame, scaled by its length so that speed doesn't depend on
    // the frame rate: a frame of 0.02 s gives 0.2.
    return Engine::Time::Delta() * 10;
}

bool InterfaceScript::SkipAlert() const {
    // The flight that opens the program doesn't count here, and other flights don't count while
    // the tutorial is open. An animation of InfoState counts in either case.
    const bool isFlying =
        SkyCore::skyViewer->cameraManager->Flying() && !SkyCore::Instance->InitialFlight();
    return Sky::InfoState::Current().IsAnimating ||
           (isFlying && !(IsAvailable("TutorialView") && panelManager->IsOpen("TutorialView")));
}

bool InterfaceScript::SkipTouch() const {
    return panelManager->IsAnyAnimating() || SkipAlert();
}

void InterfaceScript::OnFrame() {
    UpdateInfoButton();
    orrery_.Update();
    CheckScreenSize();
    // Half the current height, so 1080 pixels give 540. It is set anew each frame, so a resize
    // needs no handler for it.
    if (interfaceCamera)
        interfaceCamera->SetOrthographicSize(static_cast<float>(Engine::Screen::Height()) / 2);
    // SkipTouch holds back the mouse alone: keys, the Back key among them, are still handled
    // during flights and panel animations.
    if (!SkipTouch())
        Interface::MouseManager::Update();
    Interface::HardwareInputManager::Update();
    Layout(nullptr);
    OpenTutorialIfNeeded();
    UpdateVisibility(true);
    SlideShareView();
    UpdateBottomControls();
    RefreshTitles();
    UpdateClock();
    DimBackButton();
    UpdatePointer();
    PlaceSpeedControl();
    KeepNamesAway();
    // The panel's progress goes towards 1 while the interface is visible and towards 0 otherwise,
    // at half the usual step: 0.1 for a frame of 0.02 s.
    if (IInfoPanel* info = InfoView()) {
        float progress = info->ExternalProgress();
        MathLib::MathEx::go_to(progress, IsInterfaceVisible ? 1 : 0,
                               InterfaceAnimationSpeed() * 0.5f);
        info->SetExternalProgress(progress);
    }
    UpdateLockedMode();
    // Cleared last, so that a request for an update holds for all the steps above.
    updateInterface_ = false;
}

void InterfaceScript::UpdateClock() {
    // Julian dates count days, and a day has 24 * 60 = 1440 minutes. A clock half a minute off the
    // present doesn't look pressable; one two minutes off does, in the past as in the future.
    constexpr double Minute = 1 / 1440.0;
    if (!textClock_)
        return;
    const double shown = KelvaraTimeManager::Instance().JD();
    textClock_->localTime = TimeStruct(shown);
    textClock_->looksPressable = std::abs(shown - TimeUtils::GetNowJD()) > Minute;
}

/// In a flight no button answers, and this one is what people press to end it.
void InterfaceScript::DimBackButton() {
    const bool isFlying = SkyCore::skyViewer->cameraManager->Flying();
    // Returns when the button already has the right state, so the colour tag is set just when a
    // flight begins or ends.
    if (!topBar_ || topBar_->BackButton->isIdle == isFlying)
        return;
    topBar_->BackButton->isIdle = isFlying;
    TopBar::UpdateColorTag(*topBar_->BackButton,
                           isFlying ? "MainInterfaceDisabled" : "MainInterface");
}

void InterfaceScript::UpdatePointer() {
    constexpr double Pause = 0.05;  // seconds; bodies move under a pointer that rests
    const double now = Engine::Time::Now();
    // Looks at most 20 times a second, and keeps the shape while a button is held. pointerTime_
    // isn't moved on meanwhile, so after a longer press the first frame looks again at once.
    if (now - pointerTime_ < Pause || Engine::Input::Button(0) || Engine::Input::Button(1))
        return;
    pointerTime_ = now;
    const bool isHand =
        !SkipTouch() && Interface::MouseManager::IsClickable(Engine::Input::PointerPosition());
    Engine::Pointer::Show(isHand ? Engine::Pointer::Shape::Hand : Engine::Pointer::Shape::Arrow);
}

void InterfaceScript::UpdateInfoButton() {
    if (!infoButton)
        return;
    // Without a state machine nothing counts as selecting, and the button stays visible.
    const bool isSelecting =
        stateMachine_ && stateMachine_->ActivePanel() == StateMachine::Panel::Select;
    infoButton->interfaceAnimationSpeed = 10;
    infoButton->SetAlpha(isSelecting ? 0 : 1, false);
    infoButton->SetWidthLimit(400);
}

void InterfaceScript::CheckScreenSize() {
    const int width = Engine::Screen::Width(), height = Engine::Screen::Height();
    // The stored size starts as 0 by 0, so the first frame with a real size raises the event too.
    if (width == screenWidth_ && height == screenHeight_)
        return;
    screenWidth_ = width;
    screenHeight_ = height;
    OrientationChanged.Raise();
}

bool InterfaceScript::IsTutorialWanted() const {
    return States::shouldShowTutorial && IsAvailable("TutorialView") && !BeganElsewhere();
}

void InterfaceScript::OpenTutorialIfNeeded() {
    // It would cover the flight that opens the program.
    const bool isFlying = SkyCore::skyViewer->cameraManager->Flying();
    // Nothing is given up here: the wish stays in States, and the next frame tries again.
    if (!IsTutorialWanted() || isFlying || panelManager->IsAnyOpened() ||
        panelManager->IsAnyAnimating())
        return;
    if (Engine::Node::FindGlobal("LoadingControl"))
        return;  // The splash would lie over it until it has faded.
    // The flag is cleared and saved before the tutorial opens, so it doesn't open by itself again
    // even if the program ends while it is showing.
    States::shouldShowTutorial = false;
    States::Save();
    OpenTutorial();
}

void InterfaceScript::UpdateBottomControls() {
    // The controls already stand above the safe zone's lower border, so just the part of the share
    // view beyond it lifts them. With a visible size of 120 and a border of 34 they rise by 86;
    // with a size of 20, by 0.
    float border =
        shareView_ ? std::max(ShareViewVisibleSize() - safeZoneControl_->BorderMin.y, 0.0f) : 0;
    if (const IInfoPanel* info = InfoView())
        border += info->TakenEdges().y;
    for (const auto& control : bottomControls_)
        if (control)
            control->BorderMin.y = border;
    // The information panel gets the whole visible size, without the safe zone's border taken off.
    if (IInfoPanel* info = InfoView(); info && shareView_)
        info->UpdateBorderMin(ShareViewVisibleSize());
}

/// Names of the sky aren't written across the clock and the control of its speed, nor cut off by
/// the edges of panels.
void InterfaceScript::KeepNamesAway() const {
    ICaptions* captions = SkyCore::selection->captionsScript.Get();
    // Tests captions as well, and each KeepClear below stands behind this test, so without
    // captions nothing is called on null.
    const auto isSeen = [&](const Control* control) {
        return captions && control && control->IsActiveAndEnabled() && control->alpha > 0;
    };
    for (const Control* control : {static_cast<const Control*>(speedControl_.Get()),
                                   static_cast<const Control*>(textClock_.Get())})
        if (isSeen(control))
            captions->KeepClear(control->position, control->size);
    const IInfoPanel* info = InfoView();
    std::vector<const Control*> covers = info ? info->Covers() : std::vector<const Control*>();
    // Panels with a custom anchor are left out; the information panel adds its own covers through
    // Covers.
    for (const Panel* panel : panelManager->Panels())
        if (panel->PanelAnchorX() != Interface::PanelAnchorType::Custom)
            covers.push_back(panel);
    for (const Control* cover : covers)
        if (isSeen(cover))
            for (const float side : {-0.5f, 0.5f}) {
                // Four strips without thickness are kept clear, one along each edge, and not the
                // area between them. For a middle of (100, 50) and a size of (40, 20), side -0.5
                // gives the lines x = 80 and y = 40, and side 0.5 gives x = 120 and y = 60.
                const Engine::Vector2 middle = cover->position, size = cover->size;
                captions->KeepClear({middle.x + side * size.x, middle.y}, {0, size.y});
                captions->KeepClear({middle.x, middle.y + side * size.y}, {size.x, 0});
            }
}

// --- Panels and alerts ---

IInfoPanel* InterfaceScript::InfoView() const {
    // The false asks for the panel without loading it, so the result is also null before its first
    // use, and callers have to test it.
    return IsAvailable("InfoView")
               ? dynamic_cast<IInfoPanel*>(panelManager->GetPanel("InfoView", false))
               : nullptr;
}

bool InterfaceScript::IsInfoOpen() const {
    return IsAvailable("InfoView") && panelManager->IsOpen("InfoView");
}

// Answers whether panels were told to close. An open InfoView alone isn't reason enough and gives
// false, though its picture is closed even then.
bool InterfaceScript::CloseAll() {
    if (IInfoPanel* info = InfoView())
        info->ClosePicture();
    // The panel for televisions hands gestures on to the camera: they don't close it.
    if (!panelManager->IsAnyOpenExceptOne("InfoView") || panelManager->IsOpen("InfoViewTV"))
        return false;
    panelManager->CloseAll();
    return true;
}

void InterfaceScript::HandlePanelDidClose(Panel& panel) {
    const bool isInfo = dynamic_cast<IInfoPanel*>(&panel) != nullptr;
    // When the last panel has gone, the information panel comes back if it is still meant to be
    // shown. It doesn't when it was itself the one that closed, or when blockInfo_ forbids it.
    if (!panelManager->IsAnyOpened() && !panelManager->IsAnyAnimating()) {
        LaterServices::Current().LogScreen(SkyScreen);
        if (IsInfo && !isInfo && !blockInfo_)
            OpenInfo();
    }
    if (isInfo && topBar_ && !panelManager->IsAnyAnimating())
        topBar_->InfoButton->SetOn(false);
    // The block lasts for one closing panel, whether or not others are still open.
    blockInfo_ = false;
}

void InterfaceScript::HandleAlertDidClose() {
    const std::vector<Panel*> panels = panelManager->Panels();
    // A panel that is still opening counts as open, so the log names it and not the sky. typeid
    // gets the object itself, not the pointer, and so yields the panel's actual class.
    const auto open = std::ranges::find_if(
        panels, [](Panel* panel) { return panel->IsOpened() || panel->IsOpening(); });
    LaterServices::Current().LogScreen(
        open == panels.end() ? SkyScreen : Interface::PanelManager::NameOf(typeid(**open)));
}

void InterfaceScript::OnBackButtonPressed() {
    // Back goes to the first that takes it: an alert, then a panel, then the share view. Quitting
    // comes last, and the check added in OnCreate can still refuse it.
    if (alertManager->OnBackButtonPressed() || panelManager->OnBackButtonPressed())
        return;
    if (IsShareViewVisible())
        shareViewEnabled_ = false;
    else
        ApplicationExtensions::Quit();
}

}  // namespace Corvane::Kelvara2
