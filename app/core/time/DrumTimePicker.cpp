#include "app/core/time/DrumTimePicker.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

#include "engine/culture/DateTime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

using MathLib::MathEx::Remainder;

namespace {

constexpr const char* monthNames[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                      "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

/// 0 is January, the first day, midnight.
int MonthOf(int index) {
    return Remainder(index - 1, 12);
}
int DayOf(int index) {
    return Remainder(index - 1, 31);
}
int HourOf(int index) {
    return Remainder(index, 24);
}
int MinuteOf(int index) {
    return Remainder(index, 60);
}

}  // namespace

ENGINE_REGISTER(Corvane::Kelvara2::DrumTimePicker, "DrumTimePicker")
void DrumTimePicker::Describe(Engine::ClassBuilder<DrumTimePicker>& c) {
    c.Field("drumCamera", &DrumTimePicker::drumCamera)
        .Field("Year", &DrumTimePicker::Year)
        .Field("Month", &DrumTimePicker::Month)
        .Field("Day", &DrumTimePicker::Day)
        .Field("Hour", &DrumTimePicker::Hour)
        .Field("Minute", &DrumTimePicker::Minute)
        .Field("Am", &DrumTimePicker::Am);
}

void DrumTimePicker::OnCreate() {
    Control::OnCreate();
    AmPm = Device::Is12HourFormat();
    Am->SetActive(AmPm);
    SetLabels();
    ConnectDrums();
}

void DrumTimePicker::OnPause(bool paused) {
    if (!paused)
        AmPm = Device::Is12HourFormat();
}

void DrumTimePicker::SetLabels() {
    Year->GetString = TimeStruct::FormatYear;
    Month->GetString = [](int index) {
        return LaterServices::Current().Localize(monthNames[MonthOf(index)], "");
    };
    Day->GetString = [](int index) { return std::to_string(DayOf(index) + 1); };
    Hour->GetString = [this](int index) {
        return TimeStruct(0, 1, 1, HourOf(index), 0).GetHourString(AmPm);
    };
    Minute->GetString = [](int index) { return fmt::format("{:02}", MinuteOf(index)); };
    Am->GetString = [](int index) -> std::string {
        if (index == 0)
            return AMstring;
        return index == 1 ? PMstring : "";
    };
}

void DrumTimePicker::ConnectDrums() {
    Year->OnIndexChanged = [this](int index, int) {
        CheckBadDay(index, Month->CurrentIndex(), Day->CurrentIndex(), 0);
    };
    Month->OnIndexChanged = [this](int index, int) {
        CheckBadDay(Year->CurrentIndex(), index, Day->CurrentIndex(), 0);
    };
    Day->OnIndexChanged = [this](int index, int previous) {
        CheckBadDay(Year->CurrentIndex(), Month->CurrentIndex(), index, index - previous);
    };
    Hour->OnIndexChanged = [this](int index, int) { Am->ScrollToIndex(AmIndexByHourIndex(index)); };
    Am->OnIndexChanged = [this](int index, int previous) {
        // The hour drum turns it too, which must not come back to the hours.
        if (Interface::MouseManager::FocusControl() == Am.Get())
            Hour->SetCurrentIndex(Hour->CurrentIndex() + (index > previous ? 12 : -12));
    };
    Minute->OnIndexChanged = nullptr;
}

TimeStruct DrumTimePicker::Time() const {
    return {Year->CurrentIndex(), MonthOf(Month->CurrentIndex()) + 1,
            DayOf(Day->CurrentIndex()) + 1, HourOf(Hour->CurrentIndex()),
            MinuteOf(Minute->CurrentIndex())};
}

void DrumTimePicker::SetTime(const TimeStruct& time) {
    Year->SetCurrentIndex(time.Year);
    Month->SetCurrentIndex(time.Month);
    Day->SetCurrentIndex(time.Day);
    Hour->SetCurrentIndex(time.Hour);
    Minute->SetCurrentIndex(time.Minute);
    Am->SetCurrentIndex(AmIndexByHourIndex(time.Hour));
}

void DrumTimePicker::Stop() {
    for (TextDrum* drum : {Year.Get(), Month.Get(), Day.Get(), Hour.Get(), Minute.Get(), Am.Get()})
        drum->Stop();
}

int DrumTimePicker::AmIndexByHourIndex(int hourIndex) {
    return HourOf(hourIndex) >= 12 ? 1 : 0;
}

void DrumTimePicker::CheckBadDay(int yearIndex, int monthIndex, int dayIndex, int direction) {
    // Leap years repeat every 400 years; the civil calendar has none before year 1.
    const int year = yearIndex <= 0 ? Remainder(yearIndex - 1, 2000) + 1 : yearIndex;
    const int days = Engine::DateTime::DaysInMonth(year, MonthOf(monthIndex) + 1);
    const int day = DayOf(dayIndex);
    if (day + 1 > days)
        Day->ScrollToIndex(dayIndex - day + (direction <= 0 ? days - 1 : 31));
}

void DrumTimePicker::OnFrame() {
    Control::OnFrame();
    DesignSize.x = Minute->BorderMin.x + Minute->DesignSize.x + (AmPm ? Am->DesignSize.x : 0);
}

void DrumTimePicker::OnLayout() {
    Control::OnLayout();
    if (Am->GetNode()->ActiveSelf() != AmPm) {
        Hour->Invalidate();
        Am->SetActive(AmPm);
    }
    PlaceCamera();
}

/// The picker's height fills the camera's picture at the drums' front.
void DrumTimePicker::PlaceCamera() {
    if (!drumCamera)
        return;
    const Engine::Rect area = Interface::ClippingPanel::ScreenClipping(position, size);
    const float halfView = drumCamera->FieldOfView() / 2 * std::numbers::pi_v<float> / 180;
    const float distance = size.y / 2 / std::tan(halfView) + Day->drumRadius * Day->PixelScale();
    const auto half = [](int pixels) { return static_cast<float>(pixels / 2); };
    // In the frame of the interface, whose origin is the middle of the screen.
    drumCamera->GetNode()->SetPosition({area.Center().x - half(Engine::Screen::Width()),
                                        area.Center().y - half(Engine::Screen::Height()),
                                        Day->GetNode()->Position().z - distance});
    drumCamera->SetPixelRect(area);
}

}  // namespace Corvane::Kelvara2
