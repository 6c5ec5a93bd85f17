#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/JsonForward.h"
#include "engine/culture/DateTime.h"
#include "services/online/MediaItem.h"

namespace Corvane::Service::NewsFeed {

/// A button below a piece of news.
struct NewsFeedAction {
    std::string Id, Title, IconName, Url;
};

/// A piece of news with its picture, in the language of the program.
struct NewsFeedItem : Gallery::MediaItem {
    /// Throws a FormatError when an entry of the news can't be read.
    explicit NewsFeedItem(const Json& edge);
    /// The row that loads more.
    static std::shared_ptr<NewsFeedItem> CreateFakeItem();

    Engine::DateTime StartDate, EndDate, Timestamp;
    std::vector<std::string> Tags, Apps;
    std::string VideoURL;
    std::vector<NewsFeedAction> Actions;
    /// It came with the program, and gives way to news from a server.
    bool isPackaged = false;

    /// Two items with the same one are the same news: "0007" of "news_2_0007".
    std::string ShortID() const;

private:
    NewsFeedItem() = default;
};

using NewsFeedItemPtr = std::shared_ptr<NewsFeedItem>;
using NewsFeedItems = std::vector<NewsFeedItemPtr>;

}  // namespace Corvane::Service::NewsFeed
