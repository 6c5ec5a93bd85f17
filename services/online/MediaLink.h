#pragma once

#include <string>
#include <vector>

#include "engine/core/JsonForward.h"

namespace Corvane::Service::Gallery {

/// An address that belongs to a picture or a piece of news, and what it has to do with it.
struct MediaLink {
    MediaLink(std::string title, std::string url, std::vector<std::string> relations = {});
    /// Of a server's link object.
    explicit MediaLink(const Json& link);

    std::vector<std::string> Relations;  // in lower case
    std::string Title;                   // may be empty
    std::string Url;

    bool IsCanonical() const { return Is("canonical"); }
    bool IsRelated() const { return Is("related"); }
    bool IsAuthor() const { return Is("author"); }

private:
    /// False without an address.
    bool Is(const char* relation) const;
};

}  // namespace Corvane::Service::Gallery
