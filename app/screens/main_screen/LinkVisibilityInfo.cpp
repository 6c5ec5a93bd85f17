/*
 * Sorts a link of the news into one of five kinds and takes the icon and the title of its button
 * from a table by that kind. Links that open one of the two programs also get the name of their
 * object as a second title.
 */
#include "app/screens/main_screen/LinkVisibilityInfo.h"

#include <algorithm>

#include "services/online/AppIds.h"
#include "services/online/news/NewsFeedFormatter.h"
#include "ui/texts/Localization.h"

namespace NewsFeedFormatter = Corvane::Service::NewsFeed::NewsFeedFormatter;
namespace AppIds = Corvane::Service::Apps::AppIds;
using Corvane::Service::Gallery::MediaLink;

namespace {

struct Kind {
    const char* iconName;
    const char* titleKey;
};

// Indexed by the value of `LinkType`, so the rows must keep the order of that enum.
constexpr Kind Kinds[] = {{"Tessarin2", "NewsFeedOpenTessarin2"},
                          {"Kelvara2", "NewsFeedOpenKelvara2"},
                          {"GooglePlay", "NewsFeedInstall"},
                          {"Web", "NewsFeedSource"},
                          {"Web", "NewsFeedWeb"}};

// The first match wins: an "author" relation counts only for links that are neither a program's
// nor a store's.
LinkType TypeOf(const MediaLink& link) {
    if (NewsFeedFormatter::IsTS2Scheme(link.Url))
        return LinkType::Tessarin2;
    if (NewsFeedFormatter::IsKLV2Scheme(link.Url))
        return LinkType::Kelvara2;
    if (AppIds::IsMarketURL(link.Url))
        return LinkType::Store;
    return std::ranges::count(link.Relations, "author") ? LinkType::Copyright : LinkType::External;
}

}  // namespace

LinkVisibilityInfo::LinkVisibilityInfo(const MediaLink& link)
    : secondaryTitle(link.Title),
      type(TypeOf(link)),
      visible(link.IsRelated() && !AppIds::IsForeignMarketURL(link.Url)) {
    const Kind& kind = Kinds[static_cast<int>(type)];
    iconName = kind.iconName;
    localizedTitle = Corvane::Localization::Localize(kind.titleKey, "newsfeed");
    if (type != LinkType::Tessarin2 && type != LinkType::Kelvara2)
        return;
    // Without a name of an object the link's own title stays.
    if (const std::string name = NewsFeedFormatter::GetObjectNameByURL()(link.Url); !name.empty())
        secondaryTitle = name;
}
