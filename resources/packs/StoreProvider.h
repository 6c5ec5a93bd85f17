#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "resources/packs/StoreEntry.h"

namespace Corvane {

/// All content packs, and how screens arrange them. Whatever was interrupted goes on as soon as the
/// internet answers. Main thread.
class StoreProvider {
public:
    struct Tab {
        std::string title;
        StoreEntry* banner = nullptr;
        std::vector<StoreEntry*> items;
    };

    /// The first call reads the catalogue, asks the server for a newer arrangement and removes what
    /// is out of date.
    static StoreProvider& Instance();

    StoreProvider() = default;
    StoreProvider(const StoreProvider&) = delete;
    StoreProvider& operator=(const StoreProvider&) = delete;

    /// In the order of the catalogue.
    const std::vector<std::unique_ptr<StoreEntry>>& StoreEntries() const { return storeEntries_; }
    /// May be null.
    StoreEntry* GetStoreEntryByInAppID(const std::string& id) const;
    /// What `LoadStorePrefs` found.
    const std::vector<Tab>& Tabs() const { return tabs_; }
    bool RemoveEnabled() const { return removeEnabled_; }

    /// Arranges the packs, if there is anything new. For screens, each time they open.
    void LoadStorePrefs();

    /// Somebody opens a pack: its id.
    Engine::Event<std::string> OnItemOpen;
    /// A pack's files have come or gone: its id.
    Engine::Event<std::string> ContentChanged;

private:
    void Init();
    void ParseJSONStore();
    void AddStoreEntry(const Json& pack);
    /// Stands for itself until its own object comes.
    StoreEntry& FindOrAdd(const std::string& id);
    void UpdateStore();
    void ParseJSONStorePrefs(const Json& prefs);
    void CheckContentVersion();
    void InternetConnectionExists();

    std::vector<std::unique_ptr<StoreEntry>> storeEntries_;
    std::vector<Tab> tabs_;
    bool updateStorePrefs_ = true;
    bool removeEnabled_ = false;
    Engine::Subscription internetAvailable_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane
