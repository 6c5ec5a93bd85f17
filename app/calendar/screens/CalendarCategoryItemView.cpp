/*
 * Registers the category row with the engine and binds its detail button to the field that the
 * scene data names.
 */
#include "app/calendar/screens/CalendarCategoryItemView.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarCategoryItemView,
                "Corvane.Kelvara2.CalendarCategoryItemView")
void CalendarCategoryItemView::Describe(Engine::ClassBuilder<CalendarCategoryItemView>& c) {
    c.Field("_detailButton", &CalendarCategoryItemView::detailButton_);
}

}  // namespace Corvane::Kelvara2
