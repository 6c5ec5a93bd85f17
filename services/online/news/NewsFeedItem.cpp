/*
 * Builds an item from one entry of the news JSON: the base class takes its part from the whole
 * entry, then the date and the buttons are read from its "node". An unreadable date throws, while
 * the missing parts of a button become empty texts.
 */
#include "services/online/news/NewsFeedItem.h"

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "foundation/texts/JsonMembers.h"
#include "ui/texts/Localization.h"

namespace Corvane::Service::NewsFeed {

NewsFeedItem::NewsFeedItem(const Json& edge) : MediaItem(FromNewsEdge(edge)) {
    const Json& node = edge.at("node");
    const std::string text = TextOrEmpty(node, "date");
    const auto date = Engine::DateTime::Parse(text);
    if (!date)
        throw Engine::FormatError("expected a date, got \"" + text + "\"");
    // An entry brings a single date, which serves for all three.
    StartDate = EndDate = Timestamp = *date;
    for (const Json& action : ListOf(node, "actions"))
        Actions.push_back({TextOrEmpty(action, "id"), TextOrEmpty(action, "title"),
                           TextOrEmpty(action, "iconName"), TextOrEmpty(action, "url")});
}

std::shared_ptr<NewsFeedItem> NewsFeedItem::CreateFakeItem() {
    const std::shared_ptr<NewsFeedItem> item(new NewsFeedItem);
    item->Names["en"] = Localization::Localize("COMMON_LOAD_MORE", "common");
    return item;
}

std::string NewsFeedItem::ShortID() const {
    // In "news_2_0007" the underscores are at 4 and 6, so the result starts at 7; with no third
    // one the length is huge and `substr` stops at the end. An id with fewer than two underscores
    // is returned whole.
    const size_t first = ID.find('_');
    const size_t second = first == std::string::npos ? first : ID.find('_', first + 1);
    if (second == std::string::npos)
        return ID;
    return ID.substr(second + 1, ID.find('_', second + 1) - second - 1);
}

}  // namespace Corvane::Service::NewsFeed
