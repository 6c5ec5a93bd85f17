#include "app/demo/SceneKeys.h"

#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "astronomy/time/TimeUtils.h"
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

struct ExampleEvent : IShownEvent {
    ExampleEvent(EventType kind, const char* tag, Engine::DateTime start,
                 std::optional<Engine::DateTime> finish = {})
        : kind_(kind), tag_(tag), start_(start), finish_(finish) {}

    Sky::SkyObject* SelectedObject() override {
        return Sky::Objects::Instance().SolarObjectByTag(tag_);
    }
    std::optional<double> StartDate() override { return TimeUtils::UTCtoJD(start_); }
    std::optional<double> FinishJD() override {
        return finish_ ? std::optional(TimeUtils::UTCtoJD(*finish_)) : std::nullopt;
    }
    std::vector<std::string> ObjectIDs() override { return {}; }
    bool IsOfType(EventType kind) override { return kind == kind_; }

private:
    EventType kind_;
    const char* tag_;  // empty: none
    Engine::DateTime start_;
    std::optional<Engine::DateTime> finish_;
};

const ExampleEvent Events[] = {
    {EventType::TotalSolarEclipse, "Earth", {2024, 4, 8, 16, 38, 0}, {{2024, 4, 8, 19, 55, 0}}},
    {EventType::LunarEclipse, "Moon", {2025, 9, 7, 17, 31, 0}, {{2025, 9, 7, 18, 53, 0}}},
    {EventType::Equinox, "", {2026, 3, 20, 14, 46, 0}},
    {EventType::Opposition, "Mars", {2025, 1, 16, 2, 0, 0}},
    {EventType::FirstQuarterMoon, "Moon", {2026, 3, 25, 19, 18, 0}},
};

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
    const ExampleEvent& next = Events[nextEvent_++ % std::size(Events)];
    SkyCore::Instance->OnShowEvent(std::make_shared<ExampleEvent>(next));
}

}  // namespace Corvane::Kelvara2
