// How the main screen answers taps and buttons.

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/core/EnumNames.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "foundation/texts/StringExtensions.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Kelvara2 {

using Interface::Button;
using Interface::Panel;

void InterfaceScript::OnClick(Engine::Vector2 pos) {
    // While a panel is open, a tap ends here, except in the information mode, where the sky still
    // answers.
    if (!IsInfo && panelManager->IsAnyOpened())
        return;
    // Click comes first in the condition, so the selection gets the tap even in the version that
    // never toggles the interface.
    if (SkyCore::selection->Click(pos) || LockObjectManager::IsBrennickVersion())
        return;
    IsInterfaceVisible = !IsInterfaceVisible;
    // In its place from the first frame on.
    if (IsInterfaceVisible)
        PlaceSpeedControl();
}

void InterfaceScript::OnButtonClick(Button& sender) {
    if (&sender == searchButton_.Get()) {
        Audio::PlayClick();
        if (!panelManager->IsAnyOpened())
            panelManager->Open("SearchView");
    } else if (&sender == calendarButton_.Get()) {
        Audio::PlayClick();
        OpenCalendar();
    } else if (topBar_)
        OnTopBarClick(sender);
}

void InterfaceScript::OnTopBarClick(Button& sender) {
    if (&sender == topBar_->PanoramaButton.Get())
        ShowShareView();
    else if (&sender == topBar_->BackButton.Get()) {
        // With a locked object there is no way back through earlier selections; the button returns
        // to that object instead.
        if (LockObjectManager::IsLocked())
            SelectLockedObject();
        else
            SkyCore::selection->SelectPrevious();
    } else {
        // Below, whatever isn't the title, menu or orrery button counts as the info button. A new
        // button in the bar needs its own branch before that.
        Audio::PlayClick();
        if (&sender == topBar_->TitleButton.Get())
            SkyCore::selection->SelectCurrent();
        else if (&sender == topBar_->MenuButton.Get())
            OpenMenu();
        else if (&sender == topBar_->OrreryButton.Get()) {
            // SetOrreryMode also sets this button, so the mode is switched only when the two
            // really differ.
            if (topBar_->OrreryButton->GetOn() != States::isOrreryMode)
                SetOrreryMode(topBar_->OrreryButton->GetOn(), false);
        } else if (topBar_->InfoButton->GetOn())
            OpenInfo();
        else
            CloseInfo();
    }
}

void InterfaceScript::OpenPanel(const std::string& name) {
    if (name == "NewMenuView")
        OpenMenu();
    else if (name == "InfoView") {
        // Opened by name and not by a tap, the panel has to switch its button on itself; otherwise
        // the next tap would open it again instead of closing it.
        if (topBar_)
            topBar_->InfoButton->SetOn(true);
        OpenInfo();
    } else {
        panelManager->CloseAll();
        panelManager->Open(name);
    }
}

void InterfaceScript::OpenMenu() {
    panelManager->CloseAll();
    // The menu is created only while no such panel exists, and before the GetPanel below, whose
    // result is used without a check.
    if (!panelManager->GetPanel("NewMenuView", false))
        if (const auto create = MainScreenParts::Current().CreateMenu)
            create(*this);
    Panel* menu = panelManager->GetPanel("NewMenuView", true);
    // Starts a full width away from its place: a menu 300 wide gets a border of -300.
    menu->BorderMax.x = -menu->DesignSize.x;
    panelManager->Open("NewMenuView");
}

void InterfaceScript::OpenCalendar() {
    if (panelManager->IsOpen("CalendarView"))
        return;
    panelManager->CloseAll();
    panelManager->Open("CalendarView");
}

void InterfaceScript::OpenNews() {
    // Set ahead of the early return, so it holds even when the news can't be shown or are open
    // already.
    blockInfo_ = true;
    if (!IsAvailable("NewsFeedView") || panelManager->IsOpen("NewsFeedView"))
        return;
    panelManager->CloseAll();
    panelManager->Open("NewsFeedView");
}

// --- Modes ---

void InterfaceScript::SetOrreryMode(bool isOrrery, bool immediately) {
    // Keeps the button in step when the change comes from elsewhere, as after a choice in the
    // search.
    if (topBar_ && topBar_->OrreryButton->GetOn() != isOrrery)
        topBar_->OrreryButton->SetOn(isOrrery, true);
    updateInterface_ = true;
    orrery_.Set(isOrrery, immediately);
}

void InterfaceScript::OpenInfo() {
    panelManager->CloseAll();
    shareViewEnabled_ = false;  // Its slider needs the lower edge.
    Panel* panel = panelManager->GetPanel("InfoView", true);
    // Prepare has to run before IsInfo is set: its first argument tells whether the mode is only
    // now beginning, and afterwards that would always be false.
    if (auto* info = dynamic_cast<IInfoPanel*>(panel))
        info->Prepare(!IsInfo, true);
    IsInfo = true;
    panelManager->Open("InfoView");
}

void InterfaceScript::CloseInfo() {
    panelManager->Close("InfoView");
    if (SkyObject* selected = SkyCore::selection->SelectedObject(); selected && topBar_)
        topBar_->SetTitle(selected->ShortTitle());
    IsInfo = false;
}

void InterfaceScript::ShowShareView() {
    auto* view = dynamic_cast<IShareView*>(shareView_.Get());
    if (!view)
        return;
    view->SetIs360On(true);
    // CloseInfo is needed besides the CloseAll below, because it also resets IsInfo and the title.
    if (IsInfo)
        CloseInfo();
    if (topBar_)
        topBar_->InfoButton->SetOn(false);  // Perhaps the menu covered the panel.
    panelManager->CloseAll();
    shareViewEnabled_ = true;
    shareView_->alpha = 1;
}

void InterfaceScript::OpenTutorial() {
    panelManager->CloseAll();
    panelManager->Open("TutorialView");
}

// --- Search ---

void InterfaceScript::OpenSearch() {
    // Comes before the check, so the initial flight is broken off even if the search is already
    // open.
    SkyCore::BreakInitialFlight();
    if (panelManager->IsOpen("SearchView"))
        return;
    panelManager->CloseAll();
    panelManager->Open("SearchView");
}

void InterfaceScript::HandlePanelLoaded(Panel& panel) {
    // Taken from the panel's dynamic type, so a part registered under that name is found although
    // only a base reference is passed. That part runs first; after it, only calendars are wired
    // up.
    const std::string name = Interface::PanelManager::NameOf(typeid(panel));
    const auto& loaded = MainScreenParts::Current().PanelLoaded;
    if (const auto part = loaded.find(name); part != loaded.end())
        part->second(*this, panel);
    auto* calendar = dynamic_cast<ICalendarPanel*>(&panel);
    if (!calendar)
        return;
    panel.GetNode()->SetActive(true);
    subscriptions_.push_back(calendar->JdSelected().Add(
        [this](double jd, const Completion& completion) { HandleJDSelected(jd, completion); }));
    // A calendar may offer no event for "now"; then only the choice of a date is connected.
    if (auto* now = calendar->NowSelected())
        subscriptions_.push_back(
            now->Add([this](const Completion& completion) { HandleNowSelected(completion); }));
}

void InterfaceScript::HandleItemSelected(SkyObject* object, const SelectTime& time,
                                         bool enabledInOrrery) {
    // Outside the orrery, or for an object that may be selected in it, the selection happens at
    // once. Otherwise the routine leaves the orrery first, while the search closes in either case.
    if (!States::isOrreryMode || enabledInOrrery)
        SelectObjectFromSearch(object, time);
    else
        StartRoutine(LeaveOrreryAndSelect(object, time));
    panelManager->Close("SearchView");
}

// `time` is taken by value: the caller's reference may be gone when the routine resumes. The
// selection follows 0.35 + 0.1 = 0.45 seconds after the start.
Engine::Routine InterfaceScript::LeaveOrreryAndSelect(SkyObject* object, SelectTime time) {
    constexpr float PanelIsGone = 0.35f, ViewIsSettled = 0.1f;  // seconds
    co_await Engine::Seconds(PanelIsGone);
    SetOrreryMode(false, true);
    co_await Engine::Seconds(ViewIsSettled);
    SelectObjectFromSearch(object, time);
}

void InterfaceScript::SelectObjectFromSearch(SkyObject* object, const SelectTime& time) {
    // Only the log entry needs an object; the selection below is called with null as well.
    if (object)
        LaterServices::Current().LogEvent(
            "SelectObject", "Search",
            std::string(Engine::EnumName(object->type())) + "-" + object->name, false);
    SkyCore::selection->SelectObjectFromSearch(object, time);
}

// --- Clock ---

void InterfaceScript::HandleNowSelected(const Completion& completion) {
    // The present goes through the same range check as a chosen date. The completion is copied
    // into the action, since that may run only after the alert is answered.
    TrySetTime({TimeUtils::GetNowJD(), [completion] {
                    KelvaraTimeManager::Instance().SetNowMode(true);
                    if (completion)
                        completion();
                }});
}

void InterfaceScript::HandleJDSelected(double jd, const Completion& completion) {
    TrySetTime({jd, [jd, completion] {
                    KelvaraTimeManager::Instance().SetJD(jd);
                    if (completion)
                        completion();
                }});
}

void InterfaceScript::TrySetTime(const SetTimeAction& action) {
    const KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    // Both limits belong to the range, so a date equal to MaxJD is set without asking.
    if (action.JD >= clock.MinJD && action.JD <= clock.MaxJD) {
        action.Action();
        return;
    }
    const SkyObject* selected = SkyCore::selection->SelectedObject();
    const std::string name =
        selected ? SkyCore::selection->SelectedObject()->ShortTitle() : std::string();
    // With nothing selected the name is empty, and the placeholder simply vanishes from the text.
    const auto text = [&](const char* key) {
        std::string result = LaterServices::Current().Localize(key, "");
        StringExtensions::ReplaceAll(result, "%OBJECTNAME%", name);
        return result;
    };
    // The action is captured by copy because the answer can come after this method has returned
    // and its argument is gone.
    alertManager->ShowAlert(
        "UnavailableTime", text("TIME_UNAVAILABLE_MESSAGE_TITLE"),
        text("TIME_UNAVAILABLE_MESSAGE_TEXT"), text("TIME_UNAVAILABLE_BUTTON1_TEXT"),
        text("TIME_UNAVAILABLE_BUTTON2_TEXT"), [action](const std::string& button) {
            // The Sun's life has room for every date.
            if (button == "ButtonOk")
                SkyCore::selection->SetSelectedObject(Sky::Objects::sun());
            // Runs for either answer. After "ButtonOk" the Sun is already selected by now;
            // otherwise the object stays, gets the date outside the range, and is then selected
            // again for exactly that date.
            action.Action();
            // Landers that came home end as a dot above an empty sea.
            if (button != "ButtonOk")
                SelectTime::ExactOrNothing(action.JD, action.JD)
                    .Select(SkyCore::selection->SelectedObject());
        });
}

}  // namespace Corvane::Kelvara2
