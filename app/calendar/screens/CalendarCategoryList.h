#pragma once

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarList.h"

namespace Corvane::Kelvara2 {

class CalendarCategoryList : public CalendarList {
    ENGINE_CLASS(CalendarCategoryList)

public:
    /// The button of a row.
    ClickEvent ItemDetailClicked;

    void SetCategories(CalendarCategories categories);
    /// Null when there is none.
    std::shared_ptr<CalendarCategory> CategoryAt(int index) const;

    int ItemCount(int section) override;
    Interface::Control* CreateItem(int section, int index) override;

private:
    CalendarCategories categories_;
};

}  // namespace Corvane::Kelvara2
