/*
 * Subscribes to the controls found below the node at creation and turns their events into lines
 * such as "name: value". The lines go through Say, which logs them and shows the newest. The
 * search runs once, so controls added later aren't followed. The handlers capture this component,
 * and their subscriptions are kept in one member list. Two kinds of control are also given sample
 * content on the way.
 */
#include "ui/demo/DemoReports.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/drawing/CrossedText.h"
#include "ui/toolkit/drawing/Spinner.h"
#include "ui/toolkit/widgets/EditText.h"
#include "ui/toolkit/widgets/RangeSlider.h"
#include "ui/toolkit/widgets/Slider.h"
#include "ui/toolkit/widgets/SortView.h"
#include "ui/toolkit/widgets/Switcher.h"
#include "ui/toolkit/widgets/TabControl.h"
#include "ui/toolkit/widgets/TextButton.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoReports, "Corvane.Interface.DemoReports")
void DemoReports::Describe(Engine::ClassBuilder<DemoReports>& c) {
    c.Field("line", &DemoReports::line_);
}

void DemoReports::Say(const std::string& text) {
    Engine::Log::Info(text);
    // The text control is optional; without it the lines still reach the log.
    if (line_)
        line_->SetText(text);
}

void DemoReports::OnCreate() {
    FollowButtons();
    FollowSliders();
    FollowSpinners();
    FollowTexts();
}

void DemoReports::FollowButtons() {
    const auto onOff = [this](const Control& control, bool on) {
        Say(control.Name() + (on ? ": on" : ": off"));
    };
    for (auto* button : GetNode()->GetAllInChildren<TextButton>(true))
        subscriptions_.push_back(
            button->OnButtonClick.Add([this](Button& who) { Say(who.Name() + ": clicked"); }));
    for (auto* switcher : GetNode()->GetAllInChildren<Switcher>(true))
        subscriptions_.push_back(switcher->OnStateChanged.Add(onOff));
    for (auto* tabs : GetNode()->GetAllInChildren<TabControl>(true))
        subscriptions_.push_back(tabs->OnElementSelected.Add(
            [this](TabControl& who, CheckBox& tab) { Say(who.Name() + ": " + tab.Name()); }));
    for (auto* sorting : GetNode()->GetAllInChildren<SortView>(true)) {
        // Comes before the subscription, so a selection that Apply itself might report isn't
        // printed.
        sorting->Apply({"Name", "Distance", "Size"}, 0);
        subscriptions_.push_back(sorting->OnItemSelected.Add([this, sorting](int index) {
            // Indices start at 0, people count from 1: index 0 reads "number 1".
            Say(fmt::format("{}: number {}", sorting->Name(), index + 1));
        }));
    }
    for (auto* box : GetNode()->GetAllInChildren<CheckBox>(true)) {
        // Tab controls and sort views already report for their boxes above, so a box directly
        // below one is left out, or a tap would print two lines. Only the direct parent is looked
        // at.
        const Control* group = box->parent();
        if (!dynamic_cast<const TabControl*>(group) && !dynamic_cast<const SortView*>(group))
            subscriptions_.push_back(
                box->OnButtonClick.Add([onOff, box](Button& who) { onOff(who, box->GetOn()); }));
    }
}

void DemoReports::FollowSliders() {
    for (auto* slider : GetNode()->GetAllInChildren<Slider>(true))
        subscriptions_.push_back(
            slider->OnChanged.Add([this](Slider& who, double progress, bool moving) {
                // Values on the way are dropped, and only the one where the slider comes to rest
                // is printed: 0.254 becomes "25 %".
                if (!moving)
                    Say(fmt::format("{}: {:.0f} %", who.Name(), progress * 100));
            }));
    for (auto* slider : GetNode()->GetAllInChildren<RangeSlider>(true))
        subscriptions_.push_back(
            slider->OnChanged.Add([this](RangeSlider& who, const FloatRange& range, bool moving) {
                // The same rule for both ends: a range from 0.2 to 0.75 reads "20 to 75 %".
                if (!moving)
                    Say(fmt::format("{}: {:.0f} to {:.0f} %", who.Name(), range.Low() * 100,
                                    range.High() * 100));
            }));
}

void DemoReports::FollowSpinners() {
    for (auto* spinner : GetNode()->GetAllInChildren<Spinner>(true))
        subscriptions_.push_back(spinner->OnChanged.Add(
            [this, last = 0L](Spinner* who, double position, double) mutable {
                // Rounds to the nearest step: with a discretization of 0.5, position 1.2 is 2.4
                // steps and gives 2, while 1.3 gives 3.
                const long step = std::lround(position / who->discretization);
                // The exchange stores the new step and returns the old one, so a line appears only
                // when the step changes. Each spinner's handler has its own `last`, which begins
                // at 0; a spinner that starts at step 0 says nothing until it leaves it.
                if (std::exchange(last, step) != step)
                    Say(fmt::format("{}: step {}", who->Name(), step));
            }));
}

void DemoReports::FollowTexts() {
    for (auto* text : GetNode()->GetAllInChildren<SpriteText>(true))
        subscriptions_.push_back(
            text->OpenHref.Add([this](SpriteText& who, const OpenHrefEventsArg& link) {
                Say(who.Name() + ": " + link.Href);
            }));
    // These report nothing here; they only receive a text to show.
    for (auto* crossed : GetNode()->GetAllInChildren<CrossedText>(true))
        crossed->SetText("Planet Pluto");
    for (auto* field : GetNode()->GetAllInChildren<EditText>(true))
        subscriptions_.push_back(field->OnTextChanged.Add(
            [this](EditText& who, const std::string& text) { Say(who.Name() + ": " + text); }));
}

}  // namespace Corvane::Interface
