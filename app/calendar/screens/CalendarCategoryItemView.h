#pragma once

#include "app/calendar/screens/CalendarItemView.h"

namespace Corvane::Kelvara2 {

/// A row about a category; its own button leads straight to the events.
class CalendarCategoryItemView : public CalendarItemView {
    ENGINE_CLASS(CalendarCategoryItemView)

public:
    Interface::Button& DetailButton() const { return *detailButton_; }

private:
    Engine::Ref<Interface::Button> detailButton_;
};

}  // namespace Corvane::Kelvara2
