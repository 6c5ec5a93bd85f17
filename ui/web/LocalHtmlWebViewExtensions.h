#pragma once

#include <optional>
#include <string>

namespace Corvane::Interface {

class WebView;

/// Pages that come with the program. Web views open files, so the pages listed in "html.txt" are
/// copied to a folder for them, anew in each run.
namespace LocalHtmlWebViewExtensions {

std::string LocalHtmlPath(const WebView& webView);
/// The folder's address.
std::string LocalHtmlUrl(const WebView& webView);
/// Without `force` only when the folder is missing. Throws an IoError when a listed page can't be
/// read or written.
void PrepareLocalHtmlData(bool force);

/// An address as `LocalHtmlUrl` begins it.
bool LoadLocalURL(WebView& webView, const std::string& url);
/// Shows a text that may name files of the folder.
bool LoadHtmlStringWithLocalHtmlResources(WebView& webView, const std::string& html);
/// None when it can't be read.
std::optional<std::string> ReadTextLocalHtmlResource(const WebView& webView,
                                                     const std::string& path);

}  // namespace LocalHtmlWebViewExtensions

}  // namespace Corvane::Interface
