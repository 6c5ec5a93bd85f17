#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "foundation/threads/Singleton.h"
#include "services/online/news/INewsFeedLoader.h"

namespace Corvane::Service {
class IServiceStates;
namespace Gallery {
class GalleryImageProvider;
}
}  // namespace Corvane::Service

namespace Corvane::Service::NewsFeed {

/// The list of news, with what the person has read (opened) and seen (had on the screen).
class NewsFeedProvider : public Singleton<NewsFeedProvider> {
    ENGINE_CLASS(NewsFeedProvider)
public:
    /// Asks for the first page, and again each time the internet is back. Without a server only the
    /// packaged news are read.
    void Init(std::shared_ptr<const IServiceStates> states);

    /// The server's order; news that come later stand below, and below them those that a link has
    /// asked for. The last one is `FindMoreNews` while there are more.
    const NewsFeedItems& Items() const { return items_; }
    /// The row that loads more; null when all are there.
    const NewsFeedItemPtr& FindMoreNews() const { return findMoreNews_; }
    const std::shared_ptr<Gallery::GalleryImageProvider>& ImageProvider() const { return images_; }
    const std::shared_ptr<Gallery::GalleryImageProvider>& ThumbnailProvider() const {
        return thumbnails_;
    }

    /// Behind it begin the news that haven't been loaded yet.
    const std::string& NextCursor() const { return nextCursor_; }
    /// The page behind the cursor.
    void RefreshItems(const std::string& cursor);
    /// The page that begins with the piece of news that has this short id. It may lie far from
    /// those that are here.
    void Load(const std::string& id);

    void MarkAsRead(const NewsFeedItem& item);
    void MarkAllAsRead();
    void MarkAsSeen(const NewsFeedItem& item);
    void MarkAllAsSeen();
    bool IsItemRead(const NewsFeedItem& item) const;
    /// Below 0 until the first page has come: then there are none, too.
    int NewItemCount() const;
    bool IsAnyUnseen() const;

    /// Opens a link of a piece of news: in this program, in another, in the app market or on the
    /// web. `source` and `linkIdentifier` tell what was pressed.
    static void OpenUrl(const std::string& url, const std::string& source,
                        const std::string& linkIdentifier);
    void OpenInternalURL(const std::string& url);

    /// Not when the first page has come again as it was.
    Engine::Event<> OnItemsLoaded;
    /// The answer to `Load` has come.
    Engine::Event<> OnSingleItemRequestComplete;
    Engine::Event<int> OnNewItemsCountChanged;
    /// A link that this program opens itself.
    Engine::MultiFunction<bool(const std::string&)> OnRedirectInternalURL;

    void OnDestroy() override;

private:
    using Ids = INewsFeedLoader::Ids;

    enum class Page { First, Next, OfOneStory };

    void LoadFirstPage();
    void MergeItems(Page page, const std::optional<NewsFeedItems>& newItems, bool markAsRead);
    void FollowCursor(Page page, const NewsFeedItems& newItems, bool isAnswer);
    /// Without the row that loads more.
    NewsFeedItems News() const;
    void DropMarksOfOthers();
    void ReportCount() const { OnNewItemsCountChanged.Raise(NewItemCount()); }

    NewsFeedItems items_;
    NewsFeedItems row_;    // of pages that follow one another
    NewsFeedItems alone_;  // which links have asked for
    NewsFeedItemPtr findMoreNews_;
    std::string nextCursor_;
    bool hasNextPage_ = false;
    bool isLastPage_ = false;  // the one that is about to be merged
    Ids readItemIDs_, seenItemIDs_;
    std::unique_ptr<INewsFeedLoader> loader_;
    std::shared_ptr<Gallery::GalleryImageProvider> images_, thumbnails_;
    Engine::Subscription noMoreNews_, internetAvailable_;
};

}  // namespace Corvane::Service::NewsFeed
