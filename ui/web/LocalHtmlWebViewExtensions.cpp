#include "ui/web/LocalHtmlWebViewExtensions.h"

#include <fmt/format.h>

#include <filesystem>
#include <random>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "ui/web/WebView.h"

namespace Corvane::Interface::LocalHtmlWebViewExtensions {

namespace {

std::filesystem::path Folder() {
    return Engine::Application::TemporaryCachePath() / "HTML";
}

void CopyPages() {
    const std::filesystem::path packaged = Engine::Application::PackagedDataPath();
    const auto list = Utils::LoadTextFromStreamingAssets((packaged / "html.txt").string());
    if (!list)
        throw Engine::IoError("the list of pages html.txt is missing");
    std::filesystem::create_directories(Folder());
    std::istringstream lines(*list);
    for (std::string page; std::getline(lines, page);) {
        if (page.empty())
            continue;
        const auto source = packaged / "HTML" / page;
        const auto bytes = Utils::LoadBinaryFromStreamingAssets(source.string());
        if (!bytes)
            throw Engine::IoError(fmt::format("{}: can't be read", source.string()));
        Engine::Files::WriteAtomically(Folder() / page, *bytes);
    }
}

/// A newer version of the program may have other pages: each run begins with a fresh copy.
void PrepareOnce() {
    static auto& isPrepared = Engine::Application::PerRun<bool>();
    PrepareLocalHtmlData(!isPrepared);
    isPrepared = true;
}

}  // namespace

std::string LocalHtmlPath(const WebView&) {
    return Folder().string();
}

std::string LocalHtmlUrl(const WebView&) {
    return "file://" + std::filesystem::absolute(Folder()).string();
}

void PrepareLocalHtmlData(bool force) {
    if (force || !std::filesystem::exists(Folder()))
        CopyPages();
}

bool LoadLocalURL(WebView& webView, const std::string& url) {
    PrepareOnce();
    return webView.LoadURL(url);
}

bool LoadHtmlStringWithLocalHtmlResources(WebView& webView, const std::string& html) {
    PrepareOnce();
    const std::string name = fmt::format("{:08x}.html", std::random_device()());
    try {
        Engine::Files::WriteAtomically(Folder() / name, html);
    } catch (const Engine::IoError& fault) {
        Engine::Log::Exception("WebView", fault);
        return false;
    }
    const bool isLoading = webView.LoadURL(LocalHtmlUrl(webView) + "/" + name);
    // Only now: the page before this one may be one that stays.
    webView.SetIsTMP(true);
    return isLoading;
}

std::optional<std::string> ReadTextLocalHtmlResource(const WebView&, const std::string& path) {
    PrepareOnce();
    return Utils::LoadTextFromStreamingAssets(path);
}

}  // namespace Corvane::Interface::LocalHtmlWebViewExtensions
