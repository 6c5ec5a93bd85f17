#include "services/online/MediaLink.h"

#include "engine/culture/Culture.h"
#include "foundation/texts/JsonMembers.h"
#include "services/online/MediaItem.h"

namespace Corvane::Service::Gallery {

MediaLink::MediaLink(std::string title, std::string url, std::vector<std::string> relations)
    : Relations(std::move(relations)), Title(std::move(title)), Url(std::move(url)) {}

MediaLink::MediaLink(const Json& link)
    : Relations(MediaItem::ParseTags(link, "rel")),
      Title(TextOrEmpty(link, "title")),
      Url(TextOrEmpty(link, "href")) {
    for (std::string& relation : Relations)
        relation = Engine::Culture::Invariant().ToLower(relation);
}

bool MediaLink::Is(const char* relation) const {
    return !Url.empty() && std::ranges::find(Relations, relation) != Relations.end();
}

}  // namespace Corvane::Service::Gallery
