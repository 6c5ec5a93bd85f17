/*
 * Keeps one list of news, fed by the loader, with the ids that were read and seen, and opens the
 * links that news carry. Init creates the loader and has to run before the calls that load or
 * save. The answers to all three ways of loading end in MergeItems, which sorts them into row_ or
 * alone_, builds items_ from both and then raises the events. The loader's notice of a last page
 * travels beside the answer, in isLastPage_, and is used up by the next merge.
 */
#include "services/online/news/NewsFeedProvider.h"

#include <algorithm>
#include <iterator>

#include "engine/bridge/Bridge.h"
#include "foundation/device/LaterServices.h"
#include "resources/net/InternetChecker.h"
#include "services/engagement/Identifiers.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/GalleryImageProvider.h"
#include "services/online/GalleryProvider.h"
#include "services/online/IServiceStates.h"
#include "services/online/Market.h"
#include "services/online/news/NewsFeedFormatter.h"
#include "services/online/news/NewsFeedLoaderGraphQL.h"

namespace Corvane::Service::NewsFeed {

namespace {

bool Has(const INewsFeedLoader::Ids& ids, const std::string& id) {
    return std::ranges::count(ids, id) > 0;
}

/// False when it was there already.
bool Add(INewsFeedLoader::Ids& ids, const std::string& id) {
    if (Has(ids, id))
        return false;
    ids.push_back(id);
    return true;
}

bool Holds(const NewsFeedItems& items, const NewsFeedItemPtr& wanted) {
    return std::ranges::any_of(
        items, [&](const auto& item) { return item->ShortID() == wanted->ShortID(); });
}

bool HasPackaged(const NewsFeedItems& items) {
    return std::ranges::any_of(items, [](const auto& item) { return item->isPackaged; });
}

void LogOpening(const char* what, const std::string& source, const std::string& label) {
    LaterServices::Current().LogEvent("NewsFeed", what + (source.empty() ? "" : "-" + source),
                                      label, false);
}

}  // namespace

void NewsFeedProvider::Describe(Engine::ClassBuilder<NewsFeedProvider>& c) {
    c.Instance(&NewsFeedProvider::Instance);
}

void NewsFeedProvider::Init(std::shared_ptr<const IServiceStates> states) {
    NewsFeedFormatter::Init();
    images_ = std::make_shared<Gallery::GalleryImageProvider>(Gallery::GalleryProvider::Instance());
    thumbnails_ =
        std::make_shared<Gallery::GalleryImageProvider>(Gallery::GalleryProvider::Instance());
    const bool hasServer = !states->ServerUrl().empty();
    loader_ = std::make_unique<NewsFeedLoaderGraphQL>(std::move(states));
    noMoreNews_ = loader_->NoMoreNews([this] { isLastPage_ = true; });
    for (NewsFeedItems* items : {&items_, &row_, &alone_})
        items->clear();
    nextCursor_.clear();
    hasNextPage_ = isLastPage_ = false;
    findMoreNews_ = NewsFeedItem::CreateFakeItem();
    readItemIDs_ = loader_->LoadReadItemIDs();
    seenItemIDs_ = loader_->LoadSeenItemIDs();
    // Marks, cursor and the row for more must be set up by now, because MergeItems works on them
    // even if the loader answers within this call.
    LoadFirstPage();
    if (hasServer)
        internetAvailable_ =
            InternetChecker::Instance()->InternetAvailableAction.Add([this] { LoadFirstPage(); });
}

void NewsFeedProvider::OnDestroy() {
    // Both handlers hold a bare pointer to this object, so they are released before the base class
    // goes on.
    noMoreNews_.Reset();
    internetAvailable_.Reset();
    Singleton::OnDestroy();
}

void NewsFeedProvider::LoadFirstPage() {
    loader_->Load(
        [this](const auto& items, bool markAsRead) { MergeItems(Page::First, items, markAsRead); },
        "", true);
}

void NewsFeedProvider::RefreshItems(const std::string& cursor) {
    loader_->Load(
        [this](const auto& items, bool markAsRead) { MergeItems(Page::Next, items, markAsRead); },
        cursor, false);
}

// The id takes the place of a cursor. The event is raised after the merge, also when the answer
// held no news, so whoever waits for it hears of a failure too.
void NewsFeedProvider::Load(const std::string& id) {
    const auto merge = [this](const auto& items, bool markAsRead) {
        MergeItems(Page::OfOneStory, items, markAsRead);
        OnSingleItemRequestComplete.Raise();
    };
    loader_->Load(merge, id, false);
}

NewsFeedItems NewsFeedProvider::News() const {
    NewsFeedItems news = items_;
    std::erase(news, findMoreNews_);
    return news;
}

void NewsFeedProvider::MergeItems(Page page, const std::optional<NewsFeedItems>& newItems,
                                  bool markAsRead) {
    // Taken and cleared before the early return, so a notice that came with a failed answer cannot
    // end the list at a later page.
    const bool isLast = std::exchange(isLastPage_, false);
    if (!newItems)
        return;
    if (markAsRead)
        for (const NewsFeedItemPtr& item : *newItems) {
            Add(seenItemIDs_, item->ID);
            Add(readItemIDs_, item->ID);
        }
    // The first news from elsewhere push out the packaged ones; an empty answer leaves them
    // standing.
    if (!newItems->empty() && !HasPackaged(*newItems))
        std::erase_if(row_, [](const auto& item) { return item->isPackaged; });
    NewsFeedItems& target = page == Page::OfOneStory ? alone_ : row_;
    // A row of A, B and an answer of B, C give A, B, C: known news keep their object and their
    // place. The copy in held is the list as it was before this answer.
    std::ranges::copy_if(*newItems, std::back_inserter(target),
                         [held = target](const auto& item) { return !Holds(held, item); });
    // A story that a link had asked for moves into the row once a page brings it, so that it
    // doesn't stand in both.
    std::erase_if(alone_, [this](const auto& item) { return Holds(row_, item); });
    if (page != Page::OfOneStory) {
        const bool isAnswer = markAsRead;
        FollowCursor(page, *newItems, isAnswer);
        if (isLast)
            findMoreNews_ = nullptr;
    }

    NewsFeedItems items = row_;
    std::ranges::copy(alone_, std::back_inserter(items));
    // The packaged news are all there are until a server says how many it has.
    if (findMoreNews_ && !HasPackaged(items))
        items.push_back(findMoreNews_);
    // Known news keep their pointers, so a first page that brings nothing new gives an equal list
    // and raises no event.
    if (page == Page::First && items == items_)
        return;
    // Has to come before DropMarksOfOthers and the events, which read items_ through News.
    items_ = std::move(items);
    if (page != Page::OfOneStory)
        DropMarksOfOthers();
    OnItemsLoaded.Raise();
    ReportCount();
}

/// Without an answer the kept first page comes once more, but not to be marked, and the next try
/// asks for the same.
void NewsFeedProvider::FollowCursor(Page page, const NewsFeedItems& newItems, bool isAnswer) {
    if (newItems.empty() || (page == Page::First ? hasNextPage_ : !isAnswer))
        return;
    // If the first page ends at cursor a and the next one at b, b stays even when the first page
    // comes again, because hasNextPage_ is true by then.
    nextCursor_ = newItems.back()->Cursor;
    hasNextPage_ = page == Page::Next;
}

void NewsFeedProvider::DropMarksOfOthers() {
    for (Ids* marks : {&readItemIDs_, &seenItemIDs_}) {
        // Rebuilt in the order of the list, which leaves out the marks of news that are gone.
        // NewItemCount relies on this.
        Ids kept;
        for (const NewsFeedItemPtr& item : News())
            if (Has(*marks, item->ID))
                kept.push_back(item->ID);
        *marks = std::move(kept);
    }
    loader_->SaveReadItemIDs(readItemIDs_);
    loader_->SaveSeenItemIDs(seenItemIDs_);
}

void NewsFeedProvider::MarkAsRead(const NewsFeedItem& item) {
    if (!Add(readItemIDs_, item.ID))
        return;
    loader_->SaveReadItemIDs(readItemIDs_);
    ReportCount();
}

void NewsFeedProvider::MarkAllAsRead() {
    for (const NewsFeedItemPtr& item : News())
        Add(readItemIDs_, item->ID);
    loader_->SaveReadItemIDs(readItemIDs_);
    ReportCount();
}

void NewsFeedProvider::MarkAsSeen(const NewsFeedItem& item) {
    if (Add(seenItemIDs_, item.ID))
        loader_->SaveSeenItemIDs(seenItemIDs_);
}

void NewsFeedProvider::MarkAllAsSeen() {
    for (const NewsFeedItemPtr& item : News())
        Add(seenItemIDs_, item->ID);
    loader_->SaveSeenItemIDs(seenItemIDs_);
}

bool NewsFeedProvider::IsItemRead(const NewsFeedItem& item) const {
    return Has(readItemIDs_, item.ID);
}

int NewsFeedProvider::NewItemCount() const {
    // Subtracts sizes, which holds while each read id belongs to a listed item: 10 news and 3 ids
    // give 7, and 3 ids without news give -3.
    return int(News().size()) - int(readItemIDs_.size());
}

bool NewsFeedProvider::IsAnyUnseen() const {
    return std::ranges::any_of(News(),
                               [this](const auto& item) { return !Has(seenItemIDs_, item->ID); });
}

void NewsFeedProvider::OpenUrl(const std::string& url, const std::string& source,
                               const std::string& linkIdentifier) {
    // The kinds of target are tried in turn: an external address, one inside a program, then a
    // store parameter. If none fits, nothing is opened or logged.
    if (!NewsFeedFormatter::IsInternalUrl(url)) {
        LogOpening("OpenExternalURL", source, url);
        Engine::Bridge::Current().Addresses().Open(url);
        return;
    }
    if (const std::string target = NewsFeedFormatter::FormatInternalUrl(url); !target.empty()) {
        LogOpening("OpenInternalURL", source, target);
        Instance()->OpenInternalURL(target);
        return;
    }
    const std::string store = NewsFeedFormatter::FormatInternalStoreParam(url);
    if (store.empty())
        return;
    LogOpening("OpenMarket", source, store);
    Market::OpenMarket(store, true, AppIdentifier::ApplicationIdentifier(),
                       "newsfeed" + (linkIdentifier.empty() ? "" : "-" + linkIdentifier), false);
}

void NewsFeedProvider::OpenInternalURL(const std::string& url) {
    const std::string& own = NewsFeedFormatter::OwnScheme();
    // An empty scheme has to be ruled out first, since every string starts with the empty string
    // and would count as the program's own.
    if (!own.empty() && url.starts_with(own)) {
        if (OnRedirectInternalURL.HasHandlers())
            OnRedirectInternalURL.Raise(url);
        else
            OpenURLManager::OnOpenedByURL(url);
        return;
    }
    Engine::Bridge::Current().Addresses().OpenProgram(url);
}

}  // namespace Corvane::Service::NewsFeed
