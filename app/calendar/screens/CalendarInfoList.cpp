#include "app/calendar/screens/CalendarInfoList.h"

#include "engine/scene/Node.h"
#include "foundation/device/SafeZones.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarInfoList, "Corvane.Kelvara2.CalendarInfoList")
void CalendarInfoList::Describe(Engine::ClassBuilder<CalendarInfoList>& c) {
    c.Field("_textControl", &CalendarInfoList::textControl_)
        .Field("_textControlItem", &CalendarInfoList::textControlItem_)
        .Field("_viewButton", &CalendarInfoList::viewButton_)
        .Field("_viewButtonItem", &CalendarInfoList::viewButtonItem_);
}

void CalendarInfoList::SetText(const std::string& text) {
    if (textString_ == text)
        return;  // Whoever reads it keeps the place.
    textString_ = text;
    shouldUpdateTexts_ = true;
}

bool CalendarInfoList::IsViewButtonHidden() const {
    return !viewButton_->GetNode()->ActiveSelf();
}

void CalendarInfoList::SetIsViewButtonHidden(bool hidden) {
    if (IsViewButtonHidden() == hidden)
        return;
    viewButton_->SetActive(!hidden);
    ShowFromStart();
}

void CalendarInfoList::ShowFromStart() {
    ResetContent();
    ScrollToPos(0, false, false);
}

float CalendarInfoList::HeightWithBorders(const Interface::Control& part) {
    return part.DesignSize.y + part.BorderMin.y + part.BorderMax.y;
}

void CalendarInfoList::OnLayout() {
    const Engine::Vector2 points = Size(true);
    const bool isResized = !(points == prevSize_);
    textControl_->SetExpectedWidth(points.x - textControl_->BorderMin.x -
                                   textControl_->BorderMax.x);
    if (shouldUpdateTexts_ || isResized)
        WriteText();
    if (isResized) {
        prevSize_ = points;
        maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
        ShowFromStart();
    }
    ListControl::OnLayout();
}

void CalendarInfoList::WriteText() {
    shouldUpdateTexts_ = false;
    textControl_->SetText(textString_);
    if (textString_.empty())
        textControl_->DesignSize.y = 0;
    ShowFromStart();
}

}  // namespace Corvane::Kelvara2
