/*
 * Lets people choose a moment on drums and confirm it with a button. Creation reads the clock
 * style, fills the warning line and connects the button; a new text starts a routine that fits the
 * line's height. Confirming hands the Julian date to the subscribers of `JdSelected` together with
 * a completion, and only that completion closes the view or its panel. `SettingTime` can still
 * refuse at that point.
 */
#include "app/core/time/TimePickView.h"

#include <algorithm>
#include <cmath>

#include "app/core/time/KelvaraTimeManager.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "foundation/texts/StringExtensions.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::TimePickView, "TimePickView")
void TimePickView::Describe(Engine::ClassBuilder<TimePickView>& c) {
    c.Field("timePicker", &TimePickView::timePicker)
        .Field("confirmButton", &TimePickView::confirmButton)
        .Field("_ownerPanel", &TimePickView::_ownerPanel)
        .Field("_warningText", &TimePickView::warningText_);
}

void TimePickView::OnCreate() {
    Control::OnCreate();
    useAmPm_ = Device::Is12HourFormat();
    UpdateText();
    confirmButton->OnButtonClick.Set([this](Interface::Button&) { ConfirmButton_OnButtonClick(); });
}

/// In a low window the drums yield, so that the button stays in sight.
void TimePickView::OnLayout() {
    Control::OnLayout();
    constexpr float Least = 100, Gap = 8;  // points
    // `change` is the step from the present height, not from the full one, so a second layout in
    // the same window adds 0 and the borders don't drift. With full 300, present 300 and room 240
    // it is -60, and then 0. The inner `min` keeps the lower bound of `clamp` from exceeding the
    // upper one when the drums are less than 100 high.
    const float full = timePicker->InitialSize.y;
    const float room = size.y / PixelScale() - confirmButton->DesignSize.y - Gap;
    const float change = std::clamp(room, std::min(Least, full), full) - timePicker->DesignSize.y;
    timePicker->DesignSize.y += change;
    confirmButton->BorderMax.y += change;
    if (warningText_)
        warningText_->BorderMax.y += change;
}

const std::string& TimePickView::FormatText() {
    if (formatText_.empty())
        formatText_ = LaterServices::Current().Localize("TIME_LIMITED_FOR_OBJECT", "");
    return formatText_;
}

void TimePickView::UpdateText() {
    if (!warningText_)
        return;
    const auto selected = Sky::SkyCoreBase::SelectedObject();
    const Sky::TimeManager& clock = Sky::TimeManager::Instance();
    // A copy, so that the placeholders stay in `formatText_` for the next object.
    std::string text = FormatText();
    StringExtensions::ReplaceAll(text, "%OBJECTNAME%", selected ? selected->ShortTitle() : "");
    // Old dates come out up to 42 seconds early, which would be the evening before.
    constexpr double Rounding = 45.0 / 86400;
    StringExtensions::ReplaceAll(text, "%timeMin%",
                                 TimeStruct(clock.MinJD + Rounding).Format(useAmPm_));
    StringExtensions::ReplaceAll(text, "%timeMax%", TimeStruct(clock.MaxJD).Format(useAmPm_));
    warningText_->SetText(text);
    if (IsActiveAndEnabled())
        StartRoutine(FixWarningHeight());
}

/// Gives the text as many lines as it needs.
Engine::Routine TimePickView::FixWarningHeight() {
    co_await Engine::EndOfFrame();
    const Engine::Vector2 line = warningText_->GetTextSizeSimple(warningText_->Text(), 0);
    const float room = Size(true).x - warningText_->BorderMin.x - warningText_->BorderMax.x;
    // Without room the division below would give an infinite or negative number of lines.
    if (room <= 0)
        co_return;
    // A text 500 wide in a room of 200 takes ceil(2.5) = 3 lines; with a line height of 20 that
    // makes 20 × 1.5 × 3 = 90.
    const float lines = std::ceil(line.x / room);
    warningText_->DesignSize.y = std::trunc(line.y * 1.5f * lines);
}

void TimePickView::ConfirmButton_OnButtonClick() {
    // A subscriber may keep this and call it later, so the view is tested again before use. An
    // unset `SettingTime` counts as consent.
    const Completion close = [self = Engine::Ref<TimePickView>(this)] {
        if (!self || (self->SettingTime && !self->SettingTime()))
            return;
        if (self->_ownerPanel)
            self->_ownerPanel->Close();
        else
            self->GetNode()->SetActive(false);
    };
    // Without subscribers nobody would call the completion, so it runs here.
    if (JdSelected.HasHandlers())
        JdSelected.Raise(timePicker->Time().JD(), close);
    else
        close();
}

}  // namespace Corvane::Kelvara2
