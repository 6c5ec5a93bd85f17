/*
 * Saves building rows anew while the list scrolls. WillItemDestroy puts a row that leaves at the
 * back of a queue, and TakeRow gives out the one at the front, or builds one from the templates
 * when the queue is empty. A reused row still has its old contents, so whoever takes it must fill
 * in all that it shows.
 */
#include "app/screens/info/RowList.h"

#include "foundation/device/Orientation.h"
#include "foundation/device/SafeZones.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/ListItemDetails.h"

namespace Corvane::Kelvara2 {

using Interface::ListItem;
using Interface::ListItemDetails;

ENGINE_REGISTER(Corvane::Kelvara2::RowList, "RowList")
void RowList::Describe(Engine::ClassBuilder<RowList>&) {}

namespace {

constexpr size_t MostWaitingRows = 5;

}  // namespace

ListItem& RowList::TakeRow() {
    if (!itemCache_.empty()) {
        ListItem& row = *itemCache_.front();
        itemCache_.pop_front();
        return row;
    }
    auto* row = Interface::UIUtils::MakeStyled<ListItem>("Templates/Interface/ListItem");
    auto* details =
        Interface::UIUtils::MakeStyled<ListItemDetails>("Templates/Interface/ListItemDetails");
    details->Anchor = {Interface::anchor::MAX_SIDE, Interface::anchor::CENTER};
    row->SetRight(details);
    details->SetCurrentType(Interface::ItemDetailsType::None);
    return *row;
}

bool RowList::WillItemDestroy(Interface::Control* row, int /*section*/, int /*index*/) {
    // With five rows waiting, a sixth is not kept and the answer is true.
    if (itemCache_.size() >= MostWaitingRows)
        return true;
    // Rows must be of type ListItem, since TakeRow dereferences what is stored here.
    itemCache_.emplace_back(dynamic_cast<ListItem*>(row));
    return false;
}

void RowList::OnCreate() {
    ListControl::OnCreate();
    FollowSafeZone();
    orientation_ = Orientation::Instance()->OrientationChanged.Add([this] { FollowSafeZone(); });
}

void RowList::FollowSafeZone() {
    maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
}

}  // namespace Corvane::Kelvara2
