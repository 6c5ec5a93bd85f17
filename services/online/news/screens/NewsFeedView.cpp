/*
 * Runs the news panel, a list and an item's page side by side, of which shift_ says what is seen:
 * 0 the list, 1 the page. A tap in the list or an id from SetItemIdToOpen leads to OnSelectItem,
 * which fills the page and starts the slide; OnFrame advances shift_, PlacePages moves both, and
 * OnShiftAnimationFinished hides the one that is out. An id that isn't among the provider's items
 * waits in itemIdToOpen_ until a load of it has been answered. List pictures are held back until
 * the panel has opened.
 */
#include "services/online/news/screens/NewsFeedView.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Settings.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/news/NewsFeedProvider.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/alerts/AlertServices.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface::NewsFeed {

using ControlExtensions::NeedChild;
using Service::NewsFeed::NewsFeedProvider;

ENGINE_REGISTER(NewsFeedView, "Corvane.Interface.NewsFeed.NewsFeedView")
void NewsFeedView::Describe(Engine::ClassBuilder<NewsFeedView>& c) {
    c.Field("bar", &NewsFeedView::bar_)
        .Field("list", &NewsFeedView::list_)
        .Field("detailBar", &NewsFeedView::detailBar_)
        .Field("detailBarBackground", &NewsFeedView::detailBarBackground_)
        .Field("detail", &NewsFeedView::detail_);
}

namespace {

void LogEvent(const std::string& action, const std::string& label = "") {
    LaterServices::Current().LogEvent("NewsFeed", action, label, false);
}

/// The device's search learns what has been read, if this build has an address for it.
void TellSearch(const Service::NewsFeed::NewsFeedItem& item) {
    const std::string domain = Engine::Settings::Text("AppIndexingDomain");
    if (!domain.empty())
        Engine::Bridge::Current().AppIndexing().End(
            "VIEW_ACTION", item.Name(), "https://" + domain + "/news/" + item.ShortID());
}

void SetShown(Control& control, bool shown) {
    control.GetNode()->SetActive(shown);
}

}  // namespace

void NewsFeedView::OnCreate() {
    Panel::OnCreate();
    NewsFeedProvider& news = *NewsFeedProvider::Instance();
    list_->OnSelectItem = [this](const Item& item) { OnSelectItem(item); };
    list_->OnLoadMoreNews = [this](ListItem& row, const std::string& cursor) {
        LoadMoreNews(row, cursor);
    };
    list_->IsReadyToRequestImages = [this] { return isReadyToRequestImages_; };
    // News that comes in while this view lives counts as seen at once; what was loaded before is
    // marked by the call below.
    subscriptions_.push_back(news.OnItemsLoaded.Add([&news] { news.MarkAllAsSeen(); }));
    subscriptions_.push_back(
        news.OnNewItemsCountChanged.Add([this](int) { ShowMarkReadButton(); }));
    subscriptions_.push_back(
        news.OnSingleItemRequestComplete.Add([this] { OnSingleItemLoaded(); }));
    news.MarkAllAsSeen();

    InitBar(*bar_);
    InitBar(*detailBar_);
    NeedChild<Button>(*bar_, "MarkReadButton").OnButtonClick.Set([](Button&) {
        LogEvent("MarkAllAsRead");
        NewsFeedProvider::Instance()->MarkAllAsRead();
    });
    SetShown(*detail_, false);
    SetShown(*detailBar_, false);
    shiftAnimation_.OnFinish = [this] { OnShiftAnimationFinished(); };
}

// Both bars get the same title and the same handler for going back; CloseCurrent finds out whether
// that means the list or the end of the panel.
void NewsFeedView::InitBar(NavigationBar& navigationBar) {
    navigationBar.ForceInit();
    NeedChild<SpriteText>(navigationBar, "Title")
        .SetText(Localization::Localize("COMMON_NEWSFEED", "common"));
    NeedChild<Button>(navigationBar, "BackButton").OnButtonClick.Set([this](Button&) {
        CloseCurrent();
    });
    UIUtils::ApplyStyles(navigationBar.GetNode());
}

void NewsFeedView::ShowMarkReadButton() {
    NeedChild<Button>(*bar_, "MarkReadButton")
        .SetActive(NewsFeedProvider::Instance()->NewItemCount() > 0);
}

// --- The panel ---

void NewsFeedView::WillOpen() {
    Panel::WillOpen();
    // The rows built by ResetContent ask this gate and load no pictures while the panel is
    // opening. DidOpen lifts it and asks again for the rows in view.
    isReadyToRequestImages_ = false;
    list_->ResetContent();
    list_->ScrollToPos(0, false, false);
    ShowMarkReadButton();
    Layout(parent());
}

void NewsFeedView::DidOpen() {
    Panel::DidOpen();
    isReadyToRequestImages_ = true;
    list_->RequestThumbImages();
    OpenCustomItem();
}

void NewsFeedView::DidClose() {
    if (IsItemOpened())
        CloseItem(true);
    // A wish that wasn't met ends with the panel, so it doesn't come up at the next opening.
    itemIdToOpen_.clear();
    Panel::DidClose();
    list_->ResetContent();
    detail_->FreeResources();
    Engine::Resources::UnloadUnused();
}

void NewsFeedView::OnBackButtonPressed() {
    CloseCurrent();
}

void NewsFeedView::CloseCurrent() {
    Audio::PlayClick();
    if (IsItemOpened())
        CloseItem(false);
    else
        Close();
}

// --- List and page ---

void NewsFeedView::OnSelectItem(const Item& item) {
    // A second tap during a slide is ignored, so the page isn't filled anew on its way.
    if (shiftAnimation_.Processing())
        return;
    LogEvent("OpenNews", item->ID);
    TellSearch(*item);
    Audio::PlayClick();
    NewsFeedProvider::Instance()->MarkAsRead(*item);
    lastOpenedId_ = item->ShortID();
    SetShown(*detail_, true);
    SetShown(*detailBar_, true);
    shift_ = 0;
    SlideTo(1, openingTime_);
    detail_->SetNewsBlock(item);
    SetShareButton(item);
}

void NewsFeedView::SetShareButton(const Item& item) {
    auto& button = NeedChild<Button>(*detailBar_, "DetailNavigationRight/ShareButton");
    // ShareActivity may be unset; the handler below calls it unchecked and relies on the button
    // being hidden then.
    SetShown(button, item->CanBeShared() && AlertServices::Current().ShareActivity);
    button.OnButtonClick.Set([address = item->ShareURL](Button&) {
        Audio::PlayClick();
        AlertServices::Current().ShareActivity(
            Localization::Localize("COMMON_SHARING_NEWS_MESSAGE", "common"),
            Localization::Localize("COMMON_SHARING_NEWS_SUBJECT", "common"), address, "",
            "text/plain");
    });
}

void NewsFeedView::CloseItem(bool immediately) {
    // Both were switched off when the page had arrived, and have to be there while it slides out.
    SetShown(*list_, true);
    SetShown(*bar_, true);
    SlideTo(0, immediately ? 0 : openingTime_);
}

void NewsFeedView::SlideTo(float shift, float seconds) {
    // Starts from the present shift_, so a page called back at 0.4 returns from there without a
    // jump.
    shiftAnimation_.StartAnimation(shift, shift_, animationCurve, seconds);
    shift_ = shiftAnimation_.Current();
    PlacePages();
}

void NewsFeedView::OnShiftAnimationFinished() {
    shift_ = shiftAnimation_.Current();
    const bool isPage = IsItemOpened();
    SetShown(*list_, !isPage);
    SetShown(*bar_, !isPage);
    SetShown(*detail_, isPage);
    SetShown(*detailBar_, isPage);
    // A wish that had to wait for the old page to slide out is met now.
    if (!isPage && IsOpened())
        OpenCustomItem();
}

void NewsFeedView::OnFrame() {
    Panel::OnFrame();
    // Only the value moves on here; OnLayout puts the pages at it.
    if (shiftAnimation_.Processing())
        shift_ = shiftAnimation_.Update(Engine::Time::Delta());
}

void NewsFeedView::OnLayout() {
    Panel::OnLayout();
    PlacePages();
    SetShown(*detailBarBackground_, size.x > size.y);
}

// The borders move by opposite amounts, so a page is shifted and keeps its width. With a width of
// 400 and shift_ at 0.25 the list stands at -100 and the page at 300.
void NewsFeedView::PlacePages() {
    const float width = Size(true).x;
    const auto place = [](Control& control, float way) {
        control.BorderMin.x = way;
        control.BorderMax.x = -way;
    };
    place(*list_, -shift_ * width);
    place(*bar_, -shift_ * width);
    place(*detail_, (1 - shift_) * width);
    place(*detailBar_, (1 - shift_) * width);
}

// --- An item that somebody wants ---

void NewsFeedView::SetItemIdToOpen(const std::string& id) {
    itemIdToOpen_ = id;
    if (!IsOpened())
        return;  // It opens when the panel has.
    // With item 12 open, asking for 12 drops the wish, while 15 closes the page and is opened by
    // OnShiftAnimationFinished.
    if (!IsItemOpened())
        OpenCustomItem();
    else if (id == lastOpenedId_)
        itemIdToOpen_.clear();
    else
        CloseItem(false);
}

void NewsFeedView::OpenCustomItem() {
    if (itemIdToOpen_.empty() || OpenItemInList())
        return;
    Engine::Log::Info("NewsFeedView: asks for item " + OpenURLManager::ForLog(itemIdToOpen_));
    // The answer comes to OnSingleItemLoaded, which looks through the items again.
    NewsFeedProvider::Instance()->Load(itemIdToOpen_);
}

bool NewsFeedView::OpenItemInList() {
    const auto& items = NewsFeedProvider::Instance()->Items();
    const auto item = std::ranges::find_if(
        items, [this](const Item& item) { return item->ShortID() == itemIdToOpen_; });
    if (item == items.end())
        return false;
    itemIdToOpen_.clear();
    OnSelectItem(Item(*item));
    return true;
}

void NewsFeedView::OnSingleItemLoaded() {
    if (!IsOpened() || itemIdToOpen_.empty() || OpenItemInList())
        return;
    // The id is taken out as it is logged, so an item that can't be found isn't asked for again.
    Engine::Log::Error("NewsFeedView: Item not found [" +
                       OpenURLManager::ForLog(std::exchange(itemIdToOpen_, "")) + "]");
}

void NewsFeedView::LoadMoreNews(ListItem& row, const std::string& cursor) {
    Engine::Log::Info("NewsFeedView: loads more news");
    // Either child may be absent. They aren't set back here: the list builds its rows anew on
    // OnItemsLoaded.
    if (auto* icon = ControlExtensions::GetChildRecursively<Control>(row, "Icon"))
        icon->SetActive(false);
    if (auto* wheel = ControlExtensions::GetChildRecursively<Control>(row, "WaitWheel"))
        wheel->SetActive(true);
    NewsFeedProvider::Instance()->RefreshItems(cursor);
}

}  // namespace Corvane::Interface::NewsFeed
