#pragma once

#include <functional>
#include <string>

/// Where content packs lie, and which version each has: the packaged file
/// Store/TuneStore_android.json. An address that it leaves empty is that of the program's own
/// server. Read at the first question. Main thread.
namespace Corvane::TuneStore {

/// "android"
std::string PlatformSuffix();
/// Names of the files that list the packs and arrange them.
std::string StoreFileName();
std::string StorePrefsName();
/// Otherwise nobody is asked for anything, and no screen speaks of packs.
bool HasServer();
std::string StoreServerURL();
std::string StorageURL();
/// -1 for a pack without one.
int GetProductVersion(const std::string& productID);
std::string SpecialSuffix();

/// What the remote options have for "storage_url", if it isn't empty, goes before the file.
/// Services install it each time the layer starts.
std::function<std::string()>& RemoteStorageURL();

}  // namespace Corvane::TuneStore
