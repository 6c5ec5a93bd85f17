/*
 * Turns the provider's items into rows: news with a picture, a date and a dot for unread, and one
 * that loads more. The list keeps no items of its own; it goes by index into the provider's, and
 * starts over when OnItemsLoaded comes. Taps are passed on to whoever has set the callbacks. Rows
 * in view are changed in place for dots and pictures.
 */
#include "services/online/news/screens/NewsFeedList.h"

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Orientation.h"
#include "foundation/device/SafeZones.h"
#include "services/online/GalleryImageProvider.h"
#include "services/online/news/NewsFeedFormatter.h"
#include "services/online/news/NewsFeedProvider.h"
#include "services/online/news/screens/NewsFeedPicture.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface::NewsFeed {

using Service::NewsFeed::NewsFeedProvider;
namespace NewsFeedFormatter = Service::NewsFeed::NewsFeedFormatter;

ENGINE_REGISTER(NewsFeedList, "Corvane.Interface.NewsFeed.NewsFeedList")
void NewsFeedList::Describe(Engine::ClassBuilder<NewsFeedList>& c) {
    c.Field("itemHeight", &NewsFeedList::itemHeight_)
        .Field("ItemTemplate", &NewsFeedList::itemTemplate_)
        .Field("PictureTemplate", &NewsFeedList::pictureTemplate_)
        .Field("LoadMoreTemplate", &NewsFeedList::loadMoreTemplate_);
}

void NewsFeedList::OnCreate() {
    ListControl::OnCreate();
    NewsFeedProvider& news = *NewsFeedProvider::Instance();
    subscriptions_.push_back(news.OnItemsLoaded.Add([this] { ResetContent(); }));
    subscriptions_.push_back(news.OnNewItemsCountChanged.Add([this](int) { UpdateDots(); }));
    // The pixel scale and the safe zone may change when the device is turned. At a scale of 3 the
    // thumbnails are asked for 306 pixels wide.
    const auto followScreen = [this] {
        constexpr float PictureWidth = 102;  // points
        NewsFeedProvider::Instance()->ThumbnailProvider()->targetThumbWidth =
            static_cast<int>(Utils::PixelScale() * PictureWidth);
        maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
    };
    subscriptions_.push_back(Orientation::Instance()->OrientationChanged.Add(followScreen));
    // The event tells only of changes, so the first values are set by hand.
    followScreen();
}

// --- Rows ---

int NewsFeedList::ItemCount(int /*section*/) {
    return static_cast<int>(NewsFeedProvider::Instance()->Items().size());
}

Control* NewsFeedList::CreateItem(int /*section*/, int index) {
    const NewsFeedProvider& news = *NewsFeedProvider::Instance();
    const Item& item = news.Items()[index];
    // The row that loads more stands for an entry of the same items, so its index counts like the
    // others.
    return item == news.FindMoreNews() ? MakeLoadMoreRow(index) : MakeNewsRow(item);
}

ListItem& NewsFeedList::MakeRow(const Engine::Ref<Engine::Template>& original) {
    Engine::Node* row = Engine::Instantiate(original, GetNode());
    row->SetName(original->Root().Name());
    UIUtils::ApplyStyles(row);
    return *row->Get<ListItem>();
}

Control* NewsFeedList::MakeNewsRow(const Item& item) {
    ListItem& row = MakeRow(itemTemplate_);
    row.GetNode()->SetName(item->ShortID());
    row.SetText(NewsFeedFormatter::FormatName(*item));
    row.SetComment(NewsFeedFormatter::FormatDate(*item));
    auto& dot = ControlExtensions::NeedChild<Control>(row, "Dot");
    dot.SetActive(!NewsFeedProvider::Instance()->IsItemRead(*item));
    row.SetRight(&dot);
    auto* picture = Engine::Instantiate(pictureTemplate_, row.GetNode())->Get<NewsFeedPicture>();
    // Must be set before Initialize, which asks for the small picture at once unless this says no.
    picture->IsReadyToRequestImage = IsReadyToRequestImages;
    picture->Initialize(NewsFeedProvider::Instance()->ThumbnailProvider(), item->MediaID, item);
    row.SetLeft(picture);
    // The item is captured, not the index, so the tap still means this piece after the provider's
    // list has changed.
    row.OnButtonClick.Set([this, item](Button&) {
        if (OnSelectItem)
            OnSelectItem(item);
    });
    return &row;
}

Control* NewsFeedList::MakeLoadMoreRow(int index) {
    const auto& items = NewsFeedProvider::Instance()->Items();
    ListItem& row = MakeRow(loadMoreTemplate_);
    row.SetText(items[index]->Name());
    row.SetLeft(&ControlExtensions::NeedChild<Control>(row, pictureTemplate_->Root().Name()));
    // The cursor is read at the time of the tap, not when the row is built.
    row.OnButtonClick.Set([this, &row](Button&) {
        if (OnLoadMoreNews)
            OnLoadMoreNews(row, NewsFeedProvider::Instance()->NextCursor());
    });
    return &row;
}

void NewsFeedList::UpdateDots() {
    const auto& news = *NewsFeedProvider::Instance();
    UpdateVisibleItems([&](Control& row, Key key) {
        Control* dot = dynamic_cast<ListItem&>(row).Right();
        // The load-more row is given no right-hand control here, and a row may outlast its item
        // when the provider's list gets shorter.
        if (dot && key.second < static_cast<int>(news.Items().size()))
            dot->SetActive(!news.IsItemRead(*news.Items()[key.second]));
    });
}

// Each picture still asks its own IsReadyToRequestImage, so nothing is loaded while that says no.
void NewsFeedList::RequestThumbImages() {
    UpdateVisibleItems([](Control& row, Key) {
        if (auto* picture = dynamic_cast<NewsFeedPicture*>(dynamic_cast<ListItem&>(row).Left()))
            picture->RequestThumbImage();
    });
}

}  // namespace Corvane::Interface::NewsFeed
