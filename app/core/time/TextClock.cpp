/*
 * Copies the figures of `localTime` into six texts, frame by frame, by comparing them with those
 * of the frame before. The device's 12-hour setting is read at creation and on return from a
 * pause, and decides whether the AM text shows and where the clock ends. Year texts can widen to
 * the left, and the optional ring moves with them.
 */
#include "app/core/time/TextClock.h"

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/numbers/MathEx.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Kelvara2 {

using Interface::SpriteText;

ENGINE_REGISTER(Corvane::Kelvara2::TextClock, "TextClock")
void TextClock::Describe(Engine::ClassBuilder<TextClock>& c) {
    c.Field("_characterSizeTag", &TextClock::characterSizeTag_)
        .Field("YearText", &TextClock::YearText)
        .Field("MonthText", &TextClock::MonthText)
        .Field("DayText", &TextClock::DayText)
        .Field("HourText", &TextClock::HourText)
        .Field("MinuteText", &TextClock::MinuteText)
        .Field("AM", &TextClock::AM)
        .Field("dotBehindYear", &TextClock::dotBehindYear)
        .Field("ring", &TextClock::ring);
}

void TextClock::OnCreate() {
    Button::OnCreate();
    if (MissingPart())
        return;
    for (SpriteText* text : {YearText.Get(), MonthText.Get(), DayText.Get(), HourText.Get(),
                             MinuteText.Get(), AM.Get()})
        text->characterSizeTag = characterSizeTag_;
    UseAmPm = Device::Is12HourFormat();
    AM->SetActive(UseAmPm);
}

const char* TextClock::MissingPart() const {
    return Interface::ControlExtensions::FirstMissing({{"YearText", YearText.Get()},
                                                       {"MonthText", MonthText.Get()},
                                                       {"DayText", DayText.Get()},
                                                       {"HourText", HourText.Get()},
                                                       {"MinuteText", MinuteText.Get()},
                                                       {"AM", AM.Get()}});
}

void TextClock::OnPause(bool paused) {
    // The user may have changed the setting while the application was away; `OnFrame` notices the
    // difference and redraws the hour.
    if (!paused)
        UseAmPm = Device::Is12HourFormat();
}

void TextClock::OnLayout() {
    Button::OnLayout();
    // The clock is as wide as its last visible text reaches, so without AM and PM it ends after
    // the minutes.
    const SpriteText& last = UseAmPm ? *AM : *MinuteText;
    DesignSize.x = last.BorderMin.x + last.DesignSize.x;
}

void TextClock::OnFrame() {
    Button::OnFrame();
    const TimeStruct& time = localTime;
    if (time.Year != lastLocalTime_.Year)
        ShowYear();
    if (time.Month != lastLocalTime_.Month)
        MonthText->SetText(time.GetMonthString());
    if (time.Day != lastLocalTime_.Day)
        DayText->SetText(time.GetDayString());
    // The second test catches a changed 12-hour setting within the same hour. `ShowHour` makes
    // both sides equal again, so it runs once for a change.
    if (time.Hour != lastLocalTime_.Hour || AM->GetNode()->ActiveSelf() != UseAmPm)
        ShowHour();
    if (time.Minute != lastLocalTime_.Minute)
        MinuteText->SetText(time.GetMinuteString());
    // Stored only after all comparisons. Its initial figures fit no real time, so the first frame
    // fills every text.
    lastLocalTime_ = time;
    ShowRing();
}

void TextClock::ShowRing() {
    constexpr float Speed = 4;  // of the whole way, a second
    if (!ring)
        return;
    MathLib::MathEx::go_to(ring->alpha, looksPressable ? 1 : 0, Speed * Engine::Time::Delta());
    // Switched off only when the fade has reached 0, and on again as soon as it leaves it.
    ring->SetActive(ring->alpha > 0);
}

/// Years of three figures with their era need more room, to the left.
void TextClock::ShowYear() {
    constexpr int FirstLongYear = -99;
    constexpr float RingMargin = 8;  // points
    YearText->SetText(localTime.GetYearString());
    if (dotBehindYear)
        dotBehindYear->SetActive(!TimeStruct::HasEra(localTime.Year));
    // Taken from the initial size, since `DesignSize` is changed below and would grow with each
    // long year. A width of 60 becomes 90 with a left border of -30, so the right edge stays at 60
    // and the ring starts at -38.
    const float width = YearText->InitialSize.x;
    const bool isLong = localTime.Year <= FirstLongYear;
    YearText->DesignSize.x = isLong ? 1.5f * width : width;
    YearText->BorderMin.x = isLong ? -0.5f * width : 0;
    if (ring)
        ring->BorderMin.x = YearText->BorderMin.x - RingMargin;
}

void TextClock::ShowHour() {
    // The suffix is renewed together with the hour, as a 12-hour figure says little without it.
    AM->SetActive(UseAmPm);
    AM->SetText(localTime.GetAmPmSuffix(UseAmPm));
    HourText->SetText(localTime.GetHourString(UseAmPm));
}

}  // namespace Corvane::Kelvara2
