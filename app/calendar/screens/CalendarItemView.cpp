#include "app/calendar/screens/CalendarItemView.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarItemView, "Corvane.Kelvara2.CalendarItemView")
void CalendarItemView::Describe(Engine::ClassBuilder<CalendarItemView>& c) {
    c.Field("_textControl", &CalendarItemView::textControl_)
        .Field("_iconControl", &CalendarItemView::iconControl_);
}

void CalendarItemView::SetIcon(const MaterialSubregion& icon) {
    if (!icon.Material)
        return;
    iconControl_->uv_left = icon.Rect.x;
    iconControl_->uv_top = icon.Rect.y;
    iconControl_->uv_width = icon.Rect.width;
    iconControl_->uv_height = icon.Rect.height;
    iconControl_->uv_size = {};
    iconControl_->SetMaterialAsync(icon.Material);
}

}  // namespace Corvane::Kelvara2
