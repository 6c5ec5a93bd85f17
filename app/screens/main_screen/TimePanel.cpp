/*
 * Opens the date and time drums at the moment the sky shows and stops them when the panel closes.
 */
#include "app/screens/main_screen/TimePanel.h"

#include "foundation/device/Audio.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::TimePanel, "TimePanel")
void TimePanel::Describe(Engine::ClassBuilder<TimePanel>& c) {
    c.Field("timePickView", &TimePanel::timePickView).Field("backButton", &TimePanel::backButton);
}

void TimePanel::OnCreate() {
    Panel::OnCreate();
    backButton->OnButtonClick.Set([this](Interface::Button&) {
        Audio::PlayClick();
        Close();
    });
}

// The time is read anew at each opening, and set before the text is updated, so the text can
// follow it.
void TimePanel::WillOpen() {
    Panel::WillOpen();
    timePickView->timePicker->SetTime(TimeStruct(Sky::ShownJD()));
    timePickView->UpdateText();
}

void TimePanel::WillClose() {
    Panel::WillClose();
    timePickView->timePicker->Stop();
}

}  // namespace Corvane::Kelvara2
