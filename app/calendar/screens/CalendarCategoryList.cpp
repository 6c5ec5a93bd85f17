/*
 * Lists categories, one row each, and reports taps on a row's own button through
 * ItemDetailClicked. The formatter supplies names and icons, so it has to be set before the rows
 * are made.
 */
#include "app/calendar/screens/CalendarCategoryList.h"

#include "app/calendar/screens/CalendarCategoryItemView.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarCategoryList, "Corvane.Kelvara2.CalendarCategoryList")
void CalendarCategoryList::Describe(Engine::ClassBuilder<CalendarCategoryList>&) {}

void CalendarCategoryList::SetCategories(CalendarCategories categories) {
    // Given the list it already holds, it returns early and people keep their scroll position.
    if (categories_ == categories)
        return;
    categories_ = std::move(categories);
    ShowFromStart();
}

std::shared_ptr<CalendarCategory> CalendarCategoryList::CategoryAt(int index) const {
    const bool exists = categories_ && index >= 0 && index < static_cast<int>(categories_->size());
    return exists ? (*categories_)[index] : nullptr;
}

int CalendarCategoryList::ItemCount(int /*section*/) {
    return categories_ ? static_cast<int>(categories_->size()) : 0;
}

Interface::Control* CalendarCategoryList::CreateItem(int /*section*/, int index) {
    // The cast to a reference throws std::bad_cast if the row template holds another kind of row.
    auto& row = dynamic_cast<CalendarCategoryItemView&>(TakeRow(index));
    row.DetailButton().OnButtonClick.Set(
        [this, index](Interface::Button&) { Raise(ItemDetailClicked, index); });
    // Without a category or formatter the row is still returned, but its text and icon aren't set
    // here.
    if (const auto category = CategoryAt(index); category && formatter_) {
        row.GetNode()->SetName(category->ID());
        row.SetText(formatter_->FormatName(*category));
        row.SetIcon(formatter_->GetIcon(*category, PixelScale()));
    }
    Interface::UIUtils::ApplyStyles(row.GetNode());
    return &row;
}

}  // namespace Corvane::Kelvara2
