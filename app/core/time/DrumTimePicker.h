#pragma once

#include <string>

#include "app/core/time/TextDrum.h"
#include "app/core/time/TimeStruct.h"

namespace Corvane::Kelvara2 {

/// Six drums for a date and time that always agree: no day beyond the month's end, AM and PM after
/// the hour. Their indices are the figures themselves; but for the year they turn without end.
class DrumTimePicker : public Interface::Control {
    ENGINE_CLASS(DrumTimePicker)

public:
    static constexpr const char* AMstring = "AM";
    static constexpr const char* PMstring = "PM";

    /// Draws the drums; its node is placed here.
    Engine::Ref<Engine::Camera> drumCamera;
    Engine::Ref<TextDrum> Year, Month, Day, Hour, Minute, Am;
    bool AmPm = false;

    TimeStruct Time() const;
    void SetTime(const TimeStruct& time);
    void Stop();

    static int AmIndexByHourIndex(int hourIndex);
    /// Turns the day drum to a day that the month has: back to the last one, or on to the first
    /// when the day drum itself moved forward.
    void CheckBadDay(int yearIndex, int monthIndex, int dayIndex, int direction);

    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnLayout() override;

private:
    void SetLabels();
    void ConnectDrums();
    void PlaceCamera();
};

}  // namespace Corvane::Kelvara2
