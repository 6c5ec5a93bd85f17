#include "services/online/news/NewsFeedFormatter.h"

#include <algorithm>

#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/AppIds.h"
#include "ui/texts/Localization.h"

namespace Corvane::Service::NewsFeed::NewsFeedFormatter {

namespace {

constexpr const char* Tessarin2 = "tessarin2://";
constexpr const char* Tessarin2Free = "tessarin2free://";
constexpr const char* Kelvara2 = "kelvara2://";
constexpr const char* Kelvara2Free = "kelvara2free://";
constexpr const char* Kelvara2Edu = "kelvara2edu://";
constexpr const char* Self = "self://";

std::string& Scheme() {
    static auto& scheme = Engine::Application::PerRun<std::string>();
    return scheme;
}

bool IsSelf(const std::string& url) {
    return !Scheme().empty() && url.starts_with(Self);
}

/// Only at the beginning: an address may hold others.
std::string Replaced(const std::string& url, const std::string& scheme,
                     const std::string& newScheme) {
    return url.starts_with(scheme) ? newScheme + url.substr(scheme.size()) : url;
}

std::optional<std::string> InEnglish(const std::map<std::string, std::string>& texts) {
    const auto text = texts.find("en");
    return text != texts.end() ? std::optional(text->second) : std::nullopt;
}

/// People with another edition of this program get links for that one.
std::string ForOwnEdition(const std::string& url) {
    for (const auto& [scheme, edition] :
         {std::pair(Tessarin2, Tessarin2Free), std::pair(Kelvara2, Kelvara2Free),
          std::pair(Kelvara2, Kelvara2Edu)})
        if (Scheme() == edition)
            return Replaced(url, scheme, edition);
    return url;
}

}  // namespace

void Init() {
    const auto scheme = Apps::AppIds::SelfScheme();
    // The catalogue's scheme comes without "://"; it is added so that the result can be compared
    // with the constants above.
    Scheme() = scheme ? *scheme + "://" : "";
}

const std::string& OwnScheme() {
    return Scheme();
}

std::function<std::string(const std::string&)>& GetObjectNameByURL() {
    static auto& find = Engine::Application::PerRun<std::function<std::string(const std::string&)>>(
        [](const std::string&) { return std::string(); });
    return find;
}

std::string FormatName(const NewsFeedItem& item) {
    return item.Name();
}

std::string FormatDescription(const NewsFeedItem& item) {
    return item.Description();
}

std::optional<std::string> FormatOriginalName(const NewsFeedItem& item) {
    return InEnglish(item.Names);
}

std::optional<std::string> FormatOriginalDescription(const NewsFeedItem& item) {
    return InEnglish(item.Descriptions);
}

bool IsAutoTranslated(const NewsFeedItem& item) {
    // Looked up with `find`, as the item is const; a language without an entry counts as not
    // translated by a machine.
    const auto isAuto = item.AutoLocalization.find(Localization::activeLanguage());
    return isAuto != item.AutoLocalization.end() && isAuto->second;
}

std::string FormatDate(const NewsFeedItem& item) {
    // Only a date without a zone and at midnight is taken for a day and written unchanged. A
    // moment is turned to local time first: 23:30 UTC on Dec 15 reads as Dec 16 two hours further
    // east.
    const Engine::DateTime& date = item.StartDate;
    // "2026-12-15" is that day in every time zone.
    const bool isDay = date.GetKind() == Engine::DateTimeKind::Unspecified && date == date.Date();
    return Localization::RegionCultureInfo().FormatDate(isDay ? date : date.ToLocal(),
                                                        "MMM d, yyyy");
}

std::string FormatLinkTitle(const Gallery::MediaLink& link) {
    // A title that came with the link wins; otherwise the text depends on which program the link
    // opens.
    if (!link.Title.empty())
        return link.Title;
    const char* key = IsTS2Scheme(link.Url)    ? "NewsFeedOpenTessarin2"
                      : IsKLV2Scheme(link.Url) ? "NewsFeedOpenKelvara2"
                                               : "NewsFeedOpenExternal";
    return Localization::Localize(key, "newsfeed");
}

std::string FormatIcon(const Gallery::MediaLink& link) {
    if (IsTS2Scheme(link.Url))
        return "Tessarin2";
    return IsKLV2Scheme(link.Url) ? "Kelvara2" : "";
}

bool IsTS2Scheme(const std::string& url) {
    const bool isOwn = Scheme() == Tessarin2 || Scheme() == Tessarin2Free;
    return url.starts_with(Tessarin2) || url.starts_with(Tessarin2Free) || (isOwn && IsSelf(url));
}

bool IsKLV2Scheme(const std::string& url) {
    const bool isOwn = Scheme() == Kelvara2 || Scheme() == Kelvara2Free || Scheme() == Kelvara2Edu;
    return url.starts_with(Kelvara2) || url.starts_with(Kelvara2Free) ||
           url.starts_with(Kelvara2Edu) || (isOwn && IsSelf(url));
}

bool IsInternalUrl(const std::string& url) {
    return IsSelf(url) || std::ranges::any_of(
                              std::initializer_list<const char*>{Tessarin2, Tessarin2Free, Kelvara2,
                                                                 Kelvara2Free, Kelvara2Edu},
                              [&](const char* s) { return url.starts_with(s); });
}

std::string FormatInternalUrl(const std::string& url) {
    const std::string wanted = url.starts_with(Self) ? url : ForOwnEdition(url);
    std::vector<std::string> addresses{wanted};
    if (IsSelf(wanted))
        addresses.push_back(Replaced(wanted, Self, Scheme()));
    addresses.push_back(wanted.starts_with(Tessarin2) ? Replaced(wanted, Tessarin2, Tessarin2Free)
                                                      : Replaced(wanted, Kelvara2, Kelvara2Free));
    addresses.push_back(Replaced(wanted, Kelvara2, Kelvara2Edu));
    for (const std::string& address : addresses)
        if (OpenURLManager::CanOpenURL(address))
            return address;
    return "";
}

std::string FormatInternalStoreParam(const std::string& url) {
    if (url.starts_with(Tessarin2))
        return "Tessarin2Free";
    return url.starts_with(Kelvara2) ? "Kelvara2Free" : "";
}

}  // namespace Corvane::Service::NewsFeed::NewsFeedFormatter
