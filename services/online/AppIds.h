#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Corvane::Service::Apps {

enum class PlatformType { iOS = 0, Android = 1, WSA = 2, Editor = 3 };

/// One of the maker's programs, in one edition for one platform.
struct AppInfo {
    std::string Name, Title, Identifier;
    PlatformType Platform = PlatformType::Android;
    std::string BundleIdentifier;
    std::string Scheme;      // of links that open it: "kelvara2"
    std::string BaseScheme;  // which all editions of a product share
    std::string MarketIdentifier, IconName, AdCoreIdentifier;

    /// "kelvara2://"; empty without a scheme.
    std::string FormattedScheme() const;
    /// The program's web page in the app market; empty when there is none.
    std::string MarketURL() const;
    bool IsCurrentPlatform() const { return Platform == PlatformType::Android; }
    bool IsInstalled() const;
};

/// The catalogue of the maker's programs: one that comes along, and a newer one from the server.
/// Programs of other platforms are in it, too, but only `AnalyzeURL` looks at them. Main thread.
namespace AppIds {

using Found = std::optional<AppInfo>;

Found AppByName(const std::string& name);
Found AppByTitle(const std::string& title);
Found AppByBundleIdentifier(const std::string& identifier);
Found AppByURLScheme(const std::string& scheme);
Found AppByMarketIdentifier(const std::string& identifier);
/// This program.
Found SelfApp();
/// "kelvara2"; none when the catalogue doesn't know this program.
std::optional<std::string> SelfScheme();

std::vector<AppInfo> InstalledApps();
std::vector<AppInfo> CanBeInstalledApps();
std::vector<std::string> SupportedSchemes();

/// "self://…" → "kelvara2://…"
std::string ReplaceSelfScheme(const std::string& url);
bool IsMarketURL(const std::string& url);
/// A market for other devices than this one.
bool IsForeignMarketURL(const std::string& url);

/// What a link means here: `app` is the program that it is about. Unless that is installed, the
/// address is that of its page in the app market.
struct Analysis {
    Found app;
    std::string updatedURL;
    bool isMarketLink = false;
};
Analysis AnalyzeURL(const std::string& url);

/// A newer catalogue came.
Engine::Subscription AppListUpdated(std::function<void()> handler);

}  // namespace AppIds

/// Programs that the menu offers, in an order that changes from run to run. Main thread.
namespace OurApps {
/// None behind the last one.
AppIds::Found GetAppInfo(int index);
}  // namespace OurApps

}  // namespace Corvane::Service::Apps
