/*
 * Fills the buttons of a piece of news with its visible links and writes its credits as a text of
 * anchors. `VisibleLinks` first picks the links and decides which title each one shows; `SetLinks`
 * then pairs them with the buttons by position. The credits take their own way through all links
 * of the news and ignore that choice.
 */
#include "app/screens/main_screen/NewsFeedKelvaraTune.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/screens/main_screen/LinkVisibilityInfo.h"
#include "engine/scene/Node.h"
#include "foundation/texts/StringExtensions.h"
#include "services/online/news/screens/NewsFeedDetailInfo.h"
#include "ui/texts/Localization.h"

using Corvane::Interface::NewsFeed::NewsFeedDetailInfo;
using Corvane::Service::Gallery::MediaLink;
using Corvane::Service::NewsFeed::NewsFeedItem;

namespace {

struct ShownLink {
    LinkVisibilityInfo info;
    // Points into the `Links` of the news, so a list of these must not outlive it.
    const MediaLink* link;
};

std::vector<ShownLink> VisibleLinks(const NewsFeedItem& news) {
    std::vector<ShownLink> links;
    for (const MediaLink& link : news.Links)
        if (const LinkVisibilityInfo info(link); info.visible)
            links.push_back({info, &link});
    // Several buttons that open the same program say where it goes.
    for (const LinkType program : {LinkType::Tessarin2, LinkType::Kelvara2}) {
        const auto opensIt = [&](const ShownLink& shown) { return shown.info.type == program; };
        // With two links to Tessarin2 and one to the web, both Tessarin2 buttons prefer their
        // second title and the web one keeps its general title. The |= below keeps these marks
        // when the loop goes on to the next program.
        if (std::ranges::count_if(links, opensIt) > 1)
            for (ShownLink& shown : links)
                shown.info.useSecondaryTitle |= opensIt(shown);
    }
    return links;
}

std::string Replaced(std::string text,
                     std::initializer_list<std::pair<const char*, const char*>> changes) {
    // Changes apply in the given order, each to the result of the one before, so a replacement
    // must not contain a sign that a later pair looks for.
    for (const auto& [from, to] : changes)
        StringExtensions::ReplaceAll(text, from, to);
    return text;
}

std::string CreditOf(const MediaLink& link) {
    if (link.Title.empty())
        return "Credits";
    // "text" is tried first, so a link with both relations is credited for the text. Without
    // either, the title stands alone.
    for (const auto& [relation, key] :
         {std::pair("text", "NEWSFEED_CREDIT_TEXT"), std::pair("image", "NEWSFEED_CREDIT_IMAGE")})
        if (std::ranges::count(link.Relations, relation))
            return Corvane::Localization::Localize(key, "newsfeed") + " " + link.Title;
    return link.Title;
}

/// Texts know no way to write a sign that begins a tag: others look like it.
std::string Anchor(const std::string& address, const std::string& words) {
    // A quotation mark in the address would end the attribute early, so it is percent-encoded like
    // the angle brackets.
    return fmt::format("<a href=\"{}\">{}</a>",
                       Replaced(address, {{"\"", "%22"}, {"<", "%3C"}, {">", "%3E"}}),
                       Replaced(words, {{"<", "‹"}, {">", "›"}}));
}

}  // namespace

void NewsFeedKelvaraTune::SetLinks(const NewsFeedItem& news, const Buttons& buttons,
                                   const IconTemplates& iconTemplates) {
    const std::vector<ShownLink> links = VisibleLinks(news);
    for (size_t i = 0; i < buttons.size(); ++i) {
        // Sets both states, as a button may still be on or off from before. With three buttons and
        // two links the third is turned off; links beyond the last button aren't shown.
        buttons[i]->GetNode()->SetActive(i < links.size());
        if (i >= links.size())
            continue;
        const auto& [info, link] = links[i];
        NewsFeedDetailInfo::ActionIconLayout(*buttons[i], info.Title(), info.iconName,
                                             iconTemplates);
        // A link without a title is reported under the short ID of its news.
        NewsFeedDetailInfo::OpenOnClick(*buttons[i], link->Url, "Button",
                                        link->Title.empty() ? news.ShortID() : link->Title);
    }
}

std::string NewsFeedKelvaraTune::FormatCopyright(const NewsFeedItem& news) {
    std::string credits;
    for (const MediaLink& link : news.Links)
        if (link.IsAuthor())
            credits += (credits.empty() ? "" : "\n") + Anchor(link.Url, CreditOf(link));
    return credits;
}
