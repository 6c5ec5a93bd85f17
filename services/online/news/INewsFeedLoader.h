#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "services/online/news/NewsFeedItem.h"

namespace Corvane::Service::NewsFeed {

/// Where news come from, and what of them has been read.
class INewsFeedLoader {
public:
    using Ids = std::vector<std::string>;
    /// None: nothing can be had. `markAsRead`: these are no news to the person.
    using LoadCompletionHandler =
        std::function<void(const std::optional<NewsFeedItems>& items, bool markAsRead)>;

    virtual ~INewsFeedLoader() = default;

    /// The last page has come. Raised before its items are handed over.
    virtual Engine::Subscription NoMoreNews(std::function<void()> handler) = 0;
    virtual Ids LoadReadItemIDs() = 0;
    virtual Ids LoadSeenItemIDs() = 0;
    /// The page behind `cursor`; an empty one stands for the first page. With `save` it will be
    /// there without a network, too.
    virtual void Load(LoadCompletionHandler completion, const std::string& cursor, bool save) = 0;
    virtual void SaveReadItemIDs(const Ids& ids) = 0;
    virtual void SaveSeenItemIDs(const Ids& ids) = 0;
};

}  // namespace Corvane::Service::NewsFeed
