#pragma once

#include <string>
#include <string_view>

/// Where the program's servers and folders are. Main thread.
namespace Paths {

/// Settings of these names, without a slash at the end. Empty: behave as offline.
std::string ServerURL();
std::string CouchServerURL();
std::string SatellitesCouchServerURL();
/// The address of an online service: the setting of this name, else `ServerURL`. Empty: there is no
/// server. Then nothing is asked, and the service goes on as after a failure, in a later frame and
/// without an error line.
std::string ServiceURL(std::string_view setting);

/// Empty until the start-up fills them.
std::string TemporaryCachePath();
std::string PersistentDataPath();
std::string StreamingAssetsPath();
void SetTemporaryCachePath(std::string path);
void SetPersistentDataPath(std::string path);
void SetStreamingAssetsPath(std::string path);
/// Takes the engine's folders where none was set.
void InitEngineApplicationPaths();

}  // namespace Paths
