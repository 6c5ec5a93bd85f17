#pragma once

#include "services/online/news/screens/NewsFeedCustomizer.h"

/// Buttons of news say what they show ("Saturn" where there are several), and their credits name
/// who wrote the text and who took the picture.
class NewsFeedKelvaraTune : public Corvane::Interface::NewsFeed::NewsFeedCustomizer {
public:
    void SetLinks(const Corvane::Service::NewsFeed::NewsFeedItem& news, const Buttons& buttons,
                  const IconTemplates& iconTemplates) override;
    std::string FormatCopyright(const Corvane::Service::NewsFeed::NewsFeedItem& news) override;
};
