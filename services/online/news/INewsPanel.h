#pragma once

#include <string>

namespace Corvane::Service::NewsFeed {

/// The panel with the news, for links that lead to one of them.
class INewsPanel {
public:
    virtual ~INewsPanel() = default;
    /// The short id of an item, which opens as soon as the panel is there; empty: the list.
    virtual void SetItemIdToOpen(const std::string& id) = 0;
};

}  // namespace Corvane::Service::NewsFeed
