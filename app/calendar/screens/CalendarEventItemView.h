#pragma once

#include "app/calendar/screens/CalendarItemView.h"

namespace Corvane::Kelvara2 {

/// A row about one event, with its date below the name.
class CalendarEventItemView : public CalendarItemView {
    ENGINE_CLASS(CalendarEventItemView)

public:
    void SetComment(const std::string& comment) { commentControl_->SetText(comment); }
    /// Both texts then begin where the icon would.
    void SetIconHidden(bool hidden);
    /// The line below the row.
    Interface::Control& Separator() const { return *separator_; }

private:
    static constexpr float BORDER_BEFORE_TEXT = 12;  // points

    Engine::Ref<Interface::SpriteText> commentControl_;
    Engine::Ref<Interface::Control> separator_;
};

}  // namespace Corvane::Kelvara2
