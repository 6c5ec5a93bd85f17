#pragma once

#include <functional>
#include <optional>
#include <string>

#include "services/online/news/NewsFeedItem.h"

/// How news are written, and where their links lead. Main thread.
namespace Corvane::Service::NewsFeed::NewsFeedFormatter {

/// Takes the scheme of this program's links from the catalogue of programs.
void Init();
/// "kelvara2://"; empty before `Init`, and when the catalogue doesn't know this program.
const std::string& OwnScheme();

/// The title of the object that a link selects; empty for other links. The main screen installs it.
std::function<std::string(const std::string& url)>& GetObjectNameByURL();

std::string FormatName(const NewsFeedItem& item);
std::string FormatDescription(const NewsFeedItem& item);
/// In English; none when they haven't come.
std::optional<std::string> FormatOriginalName(const NewsFeedItem& item);
std::optional<std::string> FormatOriginalDescription(const NewsFeedItem& item);
/// A machine wrote what is shown.
bool IsAutoTranslated(const NewsFeedItem& item);
/// "Aug 2, 2027"
std::string FormatDate(const NewsFeedItem& item);

std::string FormatLinkTitle(const Gallery::MediaLink& link);
/// Empty when it has none.
std::string FormatIcon(const Gallery::MediaLink& link);

/// It opens the sister program.
bool IsTS2Scheme(const std::string& url);
/// It opens this one, in any edition.
bool IsKLV2Scheme(const std::string& url);
bool IsInternalUrl(const std::string& url);
/// The address under which a program that is installed here opens the link; empty when there is
/// none.
std::string FormatInternalUrl(const std::string& url);
/// The program that would open it, as the app market knows it; empty when there is none.
std::string FormatInternalStoreParam(const std::string& url);

}  // namespace Corvane::Service::NewsFeed::NewsFeedFormatter
