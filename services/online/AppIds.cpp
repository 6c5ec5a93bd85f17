/*
 * Keeps a list of programs and answers questions about it: which entry has a given name, scheme or
 * bundle identifier, which are installed, and what a link refers to. `Catalogue` starts with the
 * kept file or, failing that, the packaged one; when the server's list arrives, it replaces the
 * list and raises `updated`. Most lookups go through `FirstWith` and `Those`, which see only
 * entries of the current platform and give back copies, so a replacement leaves earlier results
 * intact. `AnalyzeURL` searches the whole list for foreign schemes and market identifiers.
 * `OurApps` builds its shuffled offer once a run from the same lookups.
 */
#include "services/online/AppIds.h"

#include <algorithm>
#include <cctype>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string_view>

#include "engine/bridge/Bridge.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Settings.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/Document.h"

namespace Corvane::Service::Apps {

namespace {

constexpr std::string_view SchemeEnd = "://";
constexpr std::string_view Self = "self";

// The parameter is `unsigned char` because `std::tolower` is undefined for negative values, which
// a plain `char` may give for bytes outside ASCII.
std::string Lower(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

// The exception leaves `ParseApp` at once and makes `ParseApps` drop this entry; `missing` is the
// reason that gets logged.
std::string Needed(const Json& app, const char* member, const char* missing) {
    const auto text = TextOf(app, member);
    return text ? *text : throw std::invalid_argument(missing);
}

// Names match exactly, in lower case: "Android" would throw, and its entry would be left out of
// the list.
PlatformType PlatformOf(const std::string& name) {
    constexpr std::pair<const char*, PlatformType> Platforms[] = {
        {"ios", PlatformType::iOS},
        {"android", PlatformType::Android},
        {"wsa", PlatformType::WSA},
        {"editor", PlatformType::Editor}};
    for (const auto& [text, platform] : Platforms)
        if (name == text)
            return platform;
    throw std::invalid_argument("Platform is wrong");
}

AppInfo ParseApp(const Json& app) {
    AppInfo info;
    info.BundleIdentifier = Needed(app, "bundle_id", "Bundle identifier is empty");
    info.Name = Needed(app, "name", "Name is empty");
    info.Platform = PlatformOf(Needed(app, "platform", "Platform is empty"));
    info.Title = TextOrEmpty(app, "title");
    info.Identifier = TextOrEmpty(app, "identifier");
    info.Scheme = TextOrEmpty(app, "scheme");
    // An entry without a base scheme counts as the only edition of its product, so its own scheme
    // stands in. `MakeOffer` compares this field between editions.
    info.BaseScheme = TextOf(app, "base_scheme").value_or(info.Scheme);
    info.MarketIdentifier = TextOrEmpty(app, "market_id");
    info.IconName = TextOrEmpty(app, "icon_name");
    info.AdCoreIdentifier = TextOrEmpty(app, "adcore_id");
    return info;
}

/// Throws when the text is no catalogue.
std::vector<AppInfo> ParseApps(const std::string& text) {
    const Json document = Engine::ParseJson(text);
    const Json* list = MemberOf(document, "apps");
    if (!list || !list->is_array())
        throw std::invalid_argument("a catalogue of apps has a list \"apps\"");
    std::vector<AppInfo> apps;
    for (const Json& app : *list) {
        // Caught entry by entry, so that one bad program doesn't cost the whole list. Only a
        // document without the list "apps" is refused altogether.
        try {
            apps.push_back(ParseApp(app));
        } catch (const std::exception& exception) {
            Engine::Log::Info(std::string("AppCenter.LoadConfig: can't parse app: ") +
                              exception.what());
        }
    }
    return apps;
}

/// The catalogue of this run.
class Catalogue {
public:
    Catalogue() {
        const std::string file = Paths::TemporaryCachePath() + "/apps";
        if (auto kept = Network::ReadDocument(file, ParseApps))
            apps = std::move(*kept);
        else if (auto packaged =
                     Network::ReadDocument(Paths::StreamingAssetsPath() + "/apps", ParseApps))
            apps = std::move(*packaged);
        const std::string server = Paths::ServiceURL("ConfigServerURL");
        if (server.empty())
            return;
        // Captures nothing and goes through `Current()`, so it must not run before the constructor
        // is done. When nothing newer came, the list read from the files stays and nobody is told.
        const auto take = [](auto, std::optional<std::vector<AppInfo>> newer) {
            if (!newer)
                return;
            // The new list is in place before `updated` is raised, so handlers that look up
            // programs see the new entries. References into the old list end here.
            Current().apps = std::move(*newer);
            Current().updated.Raise();
        };
        Dispatcher::Instance()->Ensure();
        Network::LoadDocument(server + "/corvane-config/apps", file, ParseApps, take);
    }

    static Catalogue& Current() { return Engine::Application::Shared<Catalogue>(); }

    std::vector<AppInfo> apps;
    Engine::Event<> updated;
};

/// Asked once a run.
const std::set<std::string>& InstalledPackages() {
    static auto& packages = Engine::Application::PerRun<std::optional<std::set<std::string>>>();
    // The optional tells "not asked yet" from "asked, and nothing found", so an empty answer isn't
    // asked for again.
    if (!packages) {
        packages.emplace();
        for (const std::string& name : Engine::Bridge::Current().Packages().Installed())
            packages->insert(Lower(name));
    }
    return *packages;
}

// Compares exactly, with upper and lower case told apart, and takes the first match in the order
// of the catalogue. An empty `value` matches an entry whose field is empty.
AppIds::Found FirstWith(std::string AppInfo::*field, const std::string& value) {
    for (const AppInfo& app : Catalogue::Current().apps)
        if (app.IsCurrentPlatform() && app.*field == value)
            return app;
    return std::nullopt;
}

std::vector<AppInfo> Those(const std::function<bool(const AppInfo&)>& isWanted) {
    std::vector<AppInfo> result;
    for (const AppInfo& app : Catalogue::Current().apps)
        if (app.IsCurrentPlatform() && isWanted(app))
            result.push_back(app);
    return result;
}

/// "self://x" with the new scheme "kelvara2" → "kelvara2://x". Only the beginning counts: the rest
/// may hold the same letters.
std::string WithScheme(const std::string& url, const std::string& scheme) {
    // `url` must contain a colon: without one, `find` gives `npos` and `substr` throws. Both
    // callers have made sure of it.
    return scheme + url.substr(url.find(':'));
}

AppIds::Analysis AnalyzeMarketURL(const std::string& url) {
    AppIds::Found longest;
    // One identifier may be the beginning of another. An address with "com.kelvara.two" contains
    // "com.kelvara" as well, and the longer match is the right program. Of equally long ones the
    // first stays.
    for (const AppInfo& app : Catalogue::Current().apps)
        if (!app.MarketIdentifier.empty() && url.find(app.MarketIdentifier) != std::string::npos &&
            (!longest || app.MarketIdentifier.size() > longest->MarketIdentifier.size()))
            longest = app;
    return {longest, url, longest.has_value()};
}

/// Which of the hosts in "MarketHosts" stands in an address; -1: none.
int MarketOf(const std::string& url) {
    std::istringstream hosts(Engine::Settings::Text("MarketHosts"));
    int number = 0;
    for (std::string host; std::getline(hosts, host, ','); ++number) {
        // Lets the setting have blanks behind its commas. An empty entry matches nothing but still
        // takes a number: in "a,,b" the host b is number 2.
        std::erase(host, ' ');
        if (!host.empty() && url.find(host) != std::string::npos)
            return number;
    }
    return -1;
}

}  // namespace

std::string AppInfo::FormattedScheme() const {
    return Scheme.empty() ? "" : Scheme + std::string(SchemeEnd);
}

std::string AppInfo::MarketURL() const {
    const std::string details = Engine::Settings::Text("MarketDetailsURL");
    if (Platform != PlatformType::Android || details.empty() || MarketIdentifier.empty())
        return "";
    return details + MarketIdentifier;
}

bool AppInfo::IsInstalled() const {
    // Both sides are in lower case, since `InstalledPackages` keeps its names that way. Without a
    // market identifier a program never counts as installed.
    return !MarketIdentifier.empty() && InstalledPackages().contains(Lower(MarketIdentifier));
}

namespace AppIds {

Found AppByName(const std::string& name) {
    return FirstWith(&AppInfo::Name, name);
}

Found AppByTitle(const std::string& title) {
    return FirstWith(&AppInfo::Title, title);
}

Found AppByBundleIdentifier(const std::string& identifier) {
    return FirstWith(&AppInfo::BundleIdentifier, identifier);
}

Found AppByURLScheme(const std::string& scheme) {
    return FirstWith(&AppInfo::Scheme, scheme);
}

Found AppByMarketIdentifier(const std::string& identifier) {
    return FirstWith(&AppInfo::MarketIdentifier, identifier);
}

Found SelfApp() {
    // Goes by the bundle identifier of the running program, so its entry must be in the catalogue
    // for the current platform; otherwise "self" links stay unresolved.
    return AppByBundleIdentifier(Engine::Application::BundleId());
}

std::optional<std::string> SelfScheme() {
    const Found self = SelfApp();
    return self && !self->Scheme.empty() ? std::optional(self->Scheme) : std::nullopt;
}

std::vector<AppInfo> InstalledApps() {
    return Those([](const AppInfo& app) { return app.IsInstalled(); });
}

std::vector<AppInfo> CanBeInstalledApps() {
    return Those([](const AppInfo& app) { return !app.Scheme.empty() && !app.IsInstalled(); });
}

std::vector<std::string> SupportedSchemes() {
    std::vector<std::string> schemes;
    // Each scheme is listed once, at the place of its first entry, as several entries may share
    // one.
    for (const AppInfo& app : Those([](const AppInfo& app) { return !app.Scheme.empty(); }))
        if (!std::ranges::count(schemes, app.Scheme))
            schemes.push_back(app.Scheme);
    return schemes;
}

std::string ReplaceSelfScheme(const std::string& url) {
    const auto scheme = SelfScheme();
    return scheme && url.starts_with("self://") ? WithScheme(url, *scheme) : url;
}

bool IsMarketURL(const std::string& url) {
    return MarketOf(url) >= 0;
}

bool IsForeignMarketURL(const std::string& url) {
    // The order of "MarketHosts" carries meaning: host 0 is this device's own market, and those
    // behind it are foreign.
    return MarketOf(url) > 0;
}

Analysis AnalyzeURL(const std::string& url) {
    // A market address that names no known program isn't the end: it goes on to the search by
    // scheme like other links.
    if (IsMarketURL(url))
        if (Analysis market = AnalyzeMarketURL(url); market.app)
            return market;
    const size_t end = url.find(':');
    if (end == std::string::npos)
        return {std::nullopt, url};
    const std::string scheme = url.substr(0, end);
    if (const Found self = SelfApp(); self && scheme == Self)
        return {self, WithScheme(url, self->Scheme)};
    const std::vector<AppInfo>& apps = Catalogue::Current().apps;
    // Some entry must have exactly this scheme, or the link is passed on unchanged. The check also
    // guarantees that the search below finds an entry, so `app` can be dereferenced. An empty
    // scheme is turned away first, because it would match entries that have none.
    if (scheme.empty() || std::ranges::find(apps, scheme, &AppInfo::Scheme) == apps.end())
        return {std::nullopt, url};
    const auto app = std::ranges::find_if(apps, [&](const AppInfo& info) {
        return info.Scheme == scheme || info.BaseScheme == scheme;
    });
    if (app->IsInstalled())
        return {*app, WithScheme(url, app->Scheme)};
    return {*app, app->MarketURL(), true};
}

Engine::Subscription AppListUpdated(std::function<void()> handler) {
    return Catalogue::Current().updated.Add(std::move(handler));
}

}  // namespace AppIds

namespace OurApps {

namespace {

/// An edition of a program that is there in another one is not offered.
std::vector<AppInfo> MakeOffer() {
    std::set<std::string> present;
    for (const AppInfo& app : AppIds::InstalledApps())
        present.insert(app.BaseScheme);
    std::vector<AppInfo> apps = AppIds::CanBeInstalledApps();
    // Example: with "kelvara2" installed, another edition whose base scheme is "kelvara2" is
    // dropped, too. Entries without an icon are dropped as well.
    std::erase_if(apps, [&](const AppInfo& app) {
        return app.IconName.empty() || present.contains(app.BaseScheme);
    });
    // A Fisher-Yates shuffle from the back: of three programs, the last place swaps with one of
    // places 0 to 2, then the middle one with 0 or 1. The upper bound of `Range` has to be
    // exclusive, as index `i` is outside the list in the first round.
    for (size_t i = apps.size(); i > 1; --i)
        std::swap(apps[i - 1], apps[Engine::Random::Range(0, int(i))]);
    return apps;
}

}  // namespace

AppIds::Found GetAppInfo(int index) {
    static auto& offer = Engine::Application::PerRun<std::optional<std::vector<AppInfo>>>();
    // Made at the first call and kept, so that an index means the same program throughout the run,
    // even after a newer catalogue came or a program was installed.
    if (!offer)
        offer = MakeOffer();
    return index >= 0 && size_t(index) < offer->size() ? std::optional((*offer)[index])
                                                       : std::nullopt;
}

}  // namespace OurApps

}  // namespace Corvane::Service::Apps
