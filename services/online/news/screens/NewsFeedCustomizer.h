#pragma once

#include <string>
#include <vector>

#include "engine/assets/Template.h"
#include "services/online/news/NewsFeedItem.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface::NewsFeed {

/// How a program shows the links of its news.
class NewsFeedCustomizer {
public:
    using Buttons = std::vector<Engine::Ref<Button>>;
    using IconTemplates = std::vector<Engine::Ref<Engine::Template>>;

    virtual ~NewsFeedCustomizer() = default;

    /// Fills and shows the buttons below the title, and hides those that are left.
    virtual void SetLinks(const Service::NewsFeed::NewsFeedItem& news, const Buttons& buttons,
                          const IconTemplates& iconTemplates) = 0;
    /// Text with links; empty when there is nobody to name.
    virtual std::string FormatCopyright(const Service::NewsFeed::NewsFeedItem& news) = 0;
};

}  // namespace Corvane::Interface::NewsFeed
