/*
 * Builds the list of content packs from the packaged catalogue, links bundles with their children,
 * drops files of an outdated version and sorts the packs into tabs for screens. `Instance` runs
 * `Init` once per provider, and the catalogue has to be read first there, since the later steps
 * walk or search `storeEntries_`. That vector owns the packs and gets no new ones after
 * `ParseJSONStore`, so the bare pointers in tabs stay good. A newer arrangement from the server
 * only sets `updateStorePrefs_`; the next `LoadStorePrefs` rebuilds the tabs from it.
 */
#include "resources/packs/StoreProvider.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "foundation/texts/JsonMembers.h"
#include "resources/net/Document.h"
#include "resources/net/InternetChecker.h"
#include "resources/packs/TuneStore.h"

namespace Corvane {

namespace {

// Checks the shape up front, so that `ParseJSONStorePrefs` can walk `Tabs` and take each one for
// an object. An empty list passes and gives no tabs.
Json ParseStorePrefs(const std::string& text) {
    Json prefs = Engine::ParseJson(text);
    if (!prefs.is_object() || !prefs.contains("Tabs") || !prefs["Tabs"].is_array())
        throw Engine::FormatError("there is no list of tabs");
    if (!std::ranges::all_of(prefs["Tabs"], [](const Json& tab) { return tab.is_object(); }))
        throw Engine::FormatError("a tab is no object");
    return prefs;
}

/// The copy that the server brought.
std::string StorePrefsPath() {
    return Paths::TemporaryCachePath() + "/Store/" + TuneStore::StorePrefsName();
}

std::string PackagedPath(const std::string& name) {
    return Paths::StreamingAssetsPath() + "/Store/" + name;
}

}  // namespace

StoreProvider& StoreProvider::Instance() {
    static auto& provider = Engine::Application::PerRun<std::shared_ptr<StoreProvider>>();
    if (!provider) {
        provider = std::make_shared<StoreProvider>();
        // The slot is filled before this runs, so a call of `Instance` from inside `Init` finds
        // this provider and doesn't make a second one.
        provider->Init();
    }
    return *provider;
}

StoreEntry* StoreProvider::GetStoreEntryByInAppID(const std::string& id) const {
    const auto pack = std::ranges::find(storeEntries_, id, &StoreEntry::inappID);
    return pack != storeEntries_.end() ? pack->get() : nullptr;
}

void StoreProvider::Init() {
    ParseJSONStore();
    if (TuneStore::HasServer()) {
        // Asks at once when it is made.
        InternetChecker* internet = InternetChecker::Instance();
        internetAvailable_ =
            internet->InternetAvailableAction.Add([this] { InternetConnectionExists(); });
        internet->ForceCheck();
    }
    UpdateStore();
    CheckContentVersion();
}

// --- The catalogue ---

void StoreProvider::ParseJSONStore() {
    // A catalogue that can't be read, or one without `StoreItems`, counts as an empty list.
    const Json packs =
        Network::ReadDocument(PackagedPath(TuneStore::StoreFileName()),
                              [](const std::string& text) {
                                  return Engine::ParseJson(text).value("StoreItems", Json::array());
                              })
            .value_or(Json::array());
    // Each pack has its own try, so a faulty one costs only itself.
    for (const Json& pack : packs)
        try {
            AddStoreEntry(pack);
        } catch (const std::exception& exception) {
            Engine::Log::Error(std::string("StoreProvider: a pack is left out: ") +
                               exception.what());
        }
    // Links wait for this second pass: a child may be listed after its bundle, and `AddStoreEntry`
    // may still replace objects, which would leave earlier pointers dangling.
    for (const Json& pack : packs)
        if (StoreEntry* bundle = GetStoreEntryByInAppID(TextOrEmpty(pack, "inappID")))
            for (const Json& id : pack.value("children", Json::array())) {
                StoreEntry* child = GetStoreEntryByInAppID(id.get<std::string>());
                // The first bundle that names a child keeps it. If A and B both list C, C belongs
                // to A, and B doesn't get it among its children.
                if (!child || child == bundle || child->Parent())
                    continue;
                bundle->AddChild(*child);
                child->SetParent(bundle);
            }
    // A pack's own `parentStoreID` has the last word over the lists of children.
    for (const auto& pack : storeEntries_)
        if (!pack->parentStoreID.empty())
            pack->SetParent(GetStoreEntryByInAppID(pack->parentStoreID));
    for (const auto& pack : storeEntries_)
        pack->LoadState();
}

void StoreProvider::AddStoreEntry(const Json& pack) {
    auto entry = std::make_unique<StoreEntry>(pack);
    // The object lies on the heap, so this reference outlives the moves of `entry` below.
    StoreEntry& added = *entry;
    subscriptions_.push_back(
        added.OnItemOpen.Add([this](const std::string& id) { OnItemOpen.Raise(id); }));
    subscriptions_.push_back(added.StateChanged.Add([this](StoreEntry& changed) {
        // While a pack is installing, its files have neither come nor gone yet, so listeners
        // aren't told.
        if (changed.State() != StoreItemState::Installing)
            ContentChanged.Raise(changed.inappID);
    }));
    // An entry with the same id is replaced in place and keeps its position. If bundle A lists B
    // and C, and the catalogue then goes on with C and B, the order stays A, B, C.
    const auto same = std::ranges::find(storeEntries_, added.inappID, &StoreEntry::inappID);
    if (same != storeEntries_.end())
        *same = std::move(entry);
    else
        storeEntries_.push_back(std::move(entry));
    for (const Json& id : pack.value("children", Json::array()))
        FindOrAdd(id.get<std::string>());
}

StoreEntry& StoreProvider::FindOrAdd(const std::string& id) {
    if (StoreEntry* pack = GetStoreEntryByInAppID(id))
        return *pack;
    return *storeEntries_.emplace_back(std::make_unique<StoreEntry>(id));
}

/// Files of an older version go; the pack waits until the person wants the new ones.
void StoreProvider::CheckContentVersion() {
    for (const auto& pack : storeEntries_) {
        if (pack->ShouldMoveFiles())
            pack->UninstallOlderFiles();
        const int version = pack->Version();
        if (version < 0)
            continue;  // Nobody knows: what is there stays.
        const std::string key = pack->inappID + "_v";
        // With nothing recorded, a pack counts as version 1. If the catalogue says 3, files on the
        // device go and 3 is recorded below, so the next start compares 3 with 3 and leaves the
        // pack alone.
        if (PlayerPrefsEx::GetInt(key, 1) < version && pack->LoadedSize() > 0) {
            pack->Uninstall(true);
            pack->SetPrevInstalled(true);
            // Set before the state, so whoever reacts to the new state already finds the pause.
            pack->SetIsUserPaused(true);
            pack->SetState(StoreItemState::Installing);
        }
        // Recorded even when there were no files, otherwise a pack downloaded later would be
        // thrown away at the next start.
        PlayerPrefsEx::SetInt(key, version);
    }
}

void StoreProvider::InternetConnectionExists() {
    for (const auto& pack : storeEntries_)
        if (pack->State() == StoreItemState::Installing)
            pack->Install(false);
}

// --- How screens arrange them ---

void StoreProvider::UpdateStore() {
    const std::string server = TuneStore::StoreServerURL();
    if (server.empty())
        return;
    // The callback goes through `Instance` instead of capturing `this`, so it holds no pointer to
    // a provider that may be gone by then. `tabs_` stays as it is until a screen asks.
    Network::LoadDocument(
        server + TuneStore::StorePrefsName(), StorePrefsPath(), ParseStorePrefs,
        [](Network::DownloadFile::DownloadStatus, const std::optional<Json>& prefs) {
            if (prefs)
                Instance().updateStorePrefs_ = true;
        });
}

void StoreProvider::LoadStorePrefs() {
    // The flag starts as true, so the first call does the work; later ones return here unless a
    // download has come in between.
    if (!std::exchange(updateStorePrefs_, false))
        return;
    auto prefs = Network::ReadDocument(StorePrefsPath(), ParseStorePrefs);
    if (!prefs)
        prefs = Network::ReadDocument(PackagedPath(TuneStore::StorePrefsName()), ParseStorePrefs);
    // References taken from `Tabs` end here. If neither copy can be read, there are no tabs, and
    // `removeEnabled_` keeps its value.
    tabs_.clear();
    if (prefs)
        ParseJSONStorePrefs(*prefs);
}

void StoreProvider::ParseJSONStorePrefs(const Json& prefs) {
    for (const Json& given : prefs["Tabs"]) {
        Tab& tab = tabs_.emplace_back();
        tab.title = TextOrEmpty(given, "title");
        if (const std::string banner = TextOrEmpty(given, "banner"); !banner.empty()) {
            tab.banner = GetStoreEntryByInAppID(banner);
            if (!tab.banner)
                Engine::Log::Error(
                    fmt::format("Not found banner id = {} for tab {}", banner, tab.title));
        }
        for (const Json& item : given.value("items", Json::array())) {
            // An id may be written as a number: 12 becomes "12". Strings are taken out directly,
            // since `dump` would leave the quotation marks around them.
            const std::string id = item.is_string() ? item.get<std::string>() : item.dump();
            StoreEntry* pack = GetStoreEntryByInAppID(id);
            if (!pack)
                Engine::Log::Error(fmt::format("Not found item id = {} for tab {}", id, tab.title));
            else if (!pack->Hidden())
                tab.items.push_back(pack);
        }
    }
    // True when the arrangement doesn't mention it, but false as long as no arrangement has been
    // read.
    removeEnabled_ = FlagOf(prefs, "removeEnabled", true);
}

}  // namespace Corvane
