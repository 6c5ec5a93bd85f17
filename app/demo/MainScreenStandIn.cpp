/*
 * Builds a row of buttons from a template at start, then drives input, texts and layout itself in
 * each frame. A button's click runs the action it was added with, which goes to SceneKeys; a click
 * on the sky goes to the selection. The texts are read afresh from the viewer, the selection and
 * the clock, so no state of theirs is kept here.
 */
#include "app/demo/MainScreenStandIn.h"

#include <fmt/format.h>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/startup/RunApplication.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "app/demo/SceneKeys.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/culture/Culture.h"
#include "sky/model/SkyObject.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::MainScreenStandIn, "MainScreenStandIn")

using Interface::anchor;
using Interface::TextButton;

void MainScreenStandIn::Describe(Engine::ClassBuilder<MainScreenStandIn>& c) {
    c.FrameOrder(-900)
        .Field("view", &MainScreenStandIn::view_)
        .Field("time", &MainScreenStandIn::time_);
}

void MainScreenStandIn::OnStart() {
    orrery_.Restore();
    for (const char* tag : {"Sun", "Mercury", "Venus", "Earth", "Moon", "Mars", "Jupiter", "Saturn",
                            "Uranus", "Neptune"})
        AddButton(tag, [tag] { SceneKeys::GoTo(tag); });
    AddButton("Back", SceneKeys::GoBack);
    AddButton("Orrery", SceneKeys::ToggleOrrery);
    AddButton("Stop", SceneKeys::ToggleTime);
    Interface::UIUtils::ApplyStyles(GetNode());
    // Widths are updated after the styles are applied, so that OnLayout places the buttons by
    // their styled size.
    for (const auto& button : buttons_)
        button->UpdateWidth();
    RunApplication::Step();
}

void MainScreenStandIn::AddButton(const std::string& text, std::function<void()> action) {
    const auto original =
        Engine::Resources::Load<Engine::Template>("Templates/Interface/TextButton");
    const Engine::Node* node = Engine::Instantiate(original, GetNode());
    // Without an instance or its TextButton nothing is added, so buttons_ holds no null entries.
    TextButton* button = node ? node->Get<TextButton>() : nullptr;
    if (!button)
        return;
    button->SetName(text);
    button->SetText(text);
    button->Anchor = {anchor::MIN_SIDE, anchor::MIN_SIDE};
    buttons_.push_back(button);
    // The subscription is stored beside the button, so it lasts as long as this screen. The
    // handler owns the action and drops the button it is given.
    subscriptions_.push_back(
        button->OnButtonClick.Add([action = std::move(action)](Interface::Button&) { action(); }));
}

void MainScreenStandIn::OnFrame() {
    orrery_.Update();
    // The mouse is left out while the camera flies, except in the initial flight; hardware input
    // is read in either case.
    if (SkyCore::Instance->InitialFlight() || !SkyCore::skyViewer->cameraManager->Flying())
        Interface::MouseManager::Update();
    Interface::HardwareInputManager::Update();
    UpdateTexts();
    Layout(nullptr);
}

void MainScreenStandIn::OnClick(Engine::Vector2 position) {
    SkyCore::selection->Click(position);
}

void MainScreenStandIn::OnLayout() {
    constexpr float Gap = 8;
    Engine::Vector2 place(Gap, Gap);
    for (const auto& button : buttons_) {
        // A button that would pass the right edge starts a new row. With a width of 300 and
        // buttons of 100, they stand at 8 and 116; the third would end at 224 + 100 = 324, so it
        // goes back to 8, one row down. The first in a row stays even if it is too wide, or it
        // would be moved down for nothing.
        if (place.x > Gap && place.x + button->Width() > Size(true).x)
            place = {Gap, place.y + button->Height() + Gap};
        button->BorderMin = place;
        place.x += button->Width() + Gap;
    }
}

void MainScreenStandIn::UpdateTexts() {
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    Sky::SkyObject* followed = viewer.FollowObject();
    Sky::SkyObject* selected = SkyCore::selection->SelectedObject();
    // Until something is both followed and selected, the texts stay as they are.
    if (!followed || !selected || !view_ || !time_)
        return;
    const KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    view_->SetText(fmt::format("{}: {:.3g} Earth radii (selected: {})", followed->Title(),
                               viewer.cameraManager->CameraDistance(), selected->Title()));
    // Three significant digits: real time, 1/86400 of a day a second, shows as 1.16e-05.
    time_->SetText(fmt::format(
        "{}: {:.3g} days a second",
        Engine::Culture::Current().FormatDate(TimeUtils::LocalDate(clock.JD()), "d MMMM y, HH:mm"),
        clock.JDspeed()));
}

}  // namespace Corvane::Kelvara2
