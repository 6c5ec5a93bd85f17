/*
 * Answers where packs lie and which version each has, out of one packaged file that is read at the
 * first question and kept for the run. Each question goes through `InitStore`, directly or by way
 * of another one. Addresses come from the first source that has one: a remote option for the
 * storage, then the file, then the program's settings.
 */
#include "resources/packs/TuneStore.h"

#include <map>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/JsonMembers.h"

namespace Corvane::TuneStore {

namespace {

constexpr const char* FileName = "TuneStore_android.json";

struct Store {
    bool isRead = false;
    std::string productName, storageURL, storeFilesURL, specialSuffix;
    std::map<std::string, int> versions;
};

void Read(Store& store) {
    const Json file =
        Engine::ParseJson(Utils::ReadAllText(Paths::StreamingAssetsPath() + "/Store/" + FileName));
    // "Game" with the suffix "HD" gives "GameHD", and so the catalogue
    // "GameHD_Store_android.json".
    store.productName = TextOrEmpty(file, "ProductName") + TextOrEmpty(file, "ProductNameSuffix");
    store.storageURL = TextOrEmpty(file, "StorageURL");
    store.storeFilesURL = TextOrEmpty(file, "StoreFilesURL");
    store.specialSuffix = TextOrEmpty(file, "SpecialSuffix");
    for (const auto& [id, version] : file.at("versions").items())
        store.versions[id] = version.get<int>();
    // Set only at the end: `at` throws when there are no versions, and then the next question
    // reads the file again.
    store.isRead = true;
}

Store& InitStore() {
    static auto& store = Engine::Application::PerRun<Store>();
    if (store.isRead)
        return store;
    // After a failure the answers come from whatever was read before it; empty addresses fall back
    // to the settings.
    try {
        Read(store);
    } catch (const std::exception& exception) {
        Engine::Log::Error(std::string("Error parsing ") + FileName + ": " + exception.what());
    }
    return store;
}

/// A server of everything has packs in a folder of their own.
std::string Address(const std::string& given, const char* setting) {
    if (!given.empty())
        return given;
    const std::string server = Paths::ServiceURL(setting);
    // Only a service address equal to the program's own server gets the folder; a separate one is
    // used as it is.
    return server.empty() || server != Paths::ServerURL() ? server : server + "/packs";
}

}  // namespace

std::string PlatformSuffix() {
    return "android";
}

std::string StoreFileName() {
    return InitStore().productName + "_Store_" + PlatformSuffix() + ".json";
}

std::string StorePrefsName() {
    return InitStore().productName + "_StorePrefs_" + PlatformSuffix() + ".json";
}

// Looks at the storage alone. `StoreServerURL` may be empty on its own, so its callers check it
// themselves.
bool HasServer() {
    return !StorageURL().empty();
}

std::string StoreServerURL() {
    const std::string server = Address(InitStore().storeFilesURL, "StoreFilesURL");
    // File names are appended directly, hence the slash. An empty address stays empty, as that
    // means there is no server.
    return server.empty() || server.ends_with("/") ? server : server + "/";
}

std::string StorageURL() {
    // The first call gets the function, the second asks it. Its answer is used unchanged, without
    // the folder that `Address` may add.
    const std::string remote = RemoteStorageURL()();
    return remote.empty() ? Address(InitStore().storageURL, "StorageURL") : remote;
}

int GetProductVersion(const std::string& productID) {
    const Store& store = InitStore();
    const auto version = store.versions.find(productID);
    return version != store.versions.end() ? version->second : -1;
}

std::string SpecialSuffix() {
    return InitStore().specialSuffix;
}

std::function<std::string()>& RemoteStorageURL() {
    // Starts with a function that returns an empty string, because calling an empty
    // `std::function` would throw.
    static auto& ask =
        Engine::Application::PerRun<std::function<std::string()>>([] { return std::string(); });
    return ask;
}

}  // namespace Corvane::TuneStore
