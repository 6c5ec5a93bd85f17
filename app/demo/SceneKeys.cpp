#include "app/demo/SceneKeys.h"

#include "app/calendar/CalendarProvider.h"
#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/input/Input.h"
#include "engine/runtime/Settings.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::SceneKeys, "SceneKeys")

using Engine::Key;
using Engine::Input::KeyDown;

namespace {

constexpr const char* Tags[] = {"Sun",     "Mercury", "Venus",  "Earth",   "Mars",
                                "Jupiter", "Saturn",  "Uranus", "Neptune", "Pluto"};

void MoveSlider(double by) {
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    clock.SetProgress(MathLib::MathEx::clamp(clock.SpeedProgress() + by, -1, 1));
}

bool IsWanted() {
    return Engine::Settings::Flag("SceneKeys");
}

}  // namespace

void SceneKeys::Describe(Engine::ClassBuilder<SceneKeys>& c) {
    c.FrameOrder(-895);  // With the other input, before what it moves.
}

void SceneKeys::OnFrame() {
    if (!Engine::Input::AnyKeyDown() || !IsWanted())
        return;
    static const Key Slower = *Engine::KeyNamed(","), Faster = *Engine::KeyNamed(".");
    for (int i = 0; i < 10; ++i)
        if (KeyDown(Key('0' + i)))
            GoTo(Tags[i]);
    if (KeyDown(Key::Backspace))
        GoBack();
    if (KeyDown(Key::Home))
        SkyCore::skyViewer->followStageDelta = 1;
    if (KeyDown(Key::End))
        SkyCore::skyViewer->followStageDelta = -1;
    if (KeyDown(Key::O))
        ToggleOrrery();
    if (KeyDown(Faster))
        MoveSlider(0.1);
    if (KeyDown(Slower))
        MoveSlider(-0.1);
    if (KeyDown(Key::Space))
        ToggleTime();
    if (KeyDown(Key::N))
        KelvaraTimeManager::Instance().SetNowMode(true);
    if (KeyDown(Key::C))
        ShowNextEvent();
    if (KeyDown(Key::S))
        TogglePanel("SelectionPanel");
    if (KeyDown(Key::T))
        TogglePanel("InfoViewTV");
}

void SceneKeys::GoTo(const std::string& tag) {
    SkyCore::BreakInitialFlight();
    if (Sky::SolarObject* body = Sky::Objects::Instance().SolarObjectByTag(tag))
        SkyCore::selection->SelectObjectFromSearch(body, SelectTime::Nothing());
}

void SceneKeys::GoBack() {
    SkyCore::selection->SelectPrevious();
}

void SceneKeys::ToggleOrrery() {
    IMainScreen* screen = IMainScreen::Current();
    if (screen && SkyObjectExtensions::IsEnabledInOrrery(SkyCore::selection->SelectedObject()))
        screen->SetOrreryMode(!States::isOrreryMode, false);
}

void SceneKeys::ToggleTime() {
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    if (clock.Stopped())
        clock.IsOptimal(true);
    else
        clock.Stop();
}

void SceneKeys::TogglePanel(const std::string& name) {
    auto* screen = dynamic_cast<InterfaceScript*>(IMainScreen::Current());
    if (!screen)
        return;
    if (screen->panelManager->IsOpen(name))
        screen->panelManager->Close(name);
    else
        screen->OpenPanel(name);
}

void SceneKeys::ShowNextEvent() {
    constexpr double Minute = 1 / 1440.0;
    const CalendarProvider& calendar = CalendarProvider::Instance();
    const CalendarEvents events = calendar.GetEvents();
    const size_t next = CalendarProvider::FindIndex(Sky::ShownJD() + Minute, events);
    if (next < events->size())
        calendar.ShowEvent((*events)[next]);
}

}  // namespace Corvane::Kelvara2
