#pragma once

#include <limits>

#include "app/core/time/TimeStruct.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

/// A button that shows a date and time. Its owner writes `localTime`; only texts whose figure has
/// changed are drawn anew.
class TextClock : public Interface::Button {
    ENGINE_CLASS(TextClock)

public:
    TimeStruct localTime;
    bool UseAmPm = false;
    /// A press leads somewhere: a frame around the clock tells it.
    bool looksPressable = false;

    Engine::Ref<Interface::SpriteText> YearText, MonthText, DayText, HourText, MinuteText, AM;
    // Either may be missing.
    Engine::Ref<Interface::Control> dotBehindYear, ring;

    /// Without one of its texts it does nothing.
    const char* MissingPart() const;

    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnLayout() override;

private:
    void ShowYear();
    void ShowHour();
    void ShowRing();

    std::string characterSizeTag_;
    TimeStruct lastLocalTime_{std::numeric_limits<int32_t>::min(), -1, -1, -1, -1};
};

}  // namespace Corvane::Kelvara2
