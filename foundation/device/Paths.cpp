/*
 * Tells where servers and folders are. Server addresses are read from the settings at each
 * question, while the three folder paths sit in one shared state that the setters and
 * `InitEngineApplicationPaths` fill.
 */
#include "foundation/device/Paths.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Settings.h"

namespace Paths {

namespace {

struct State {
    std::string temporaryCache;
    std::string persistentData;
    std::string streamingAssets;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

std::string Server(std::string_view setting) {
    std::string address = Engine::Settings::Text(setting);
    // Cuts all slashes at the end: in "host//" the last other character has index 3, so erasing
    // starts at 4. With nothing but slashes, or no text, the search gives npos, and npos + 1 wraps
    // to 0, which clears the string.
    address.erase(address.find_last_not_of('/') + 1);
    return address;
}

}  // namespace

std::string ServerURL() {
    return Server("ServerURL");
}

std::string CouchServerURL() {
    return Server("CouchServerURL");
}

std::string SatellitesCouchServerURL() {
    return Server("SatellitesCouchServerURL");
}

std::string ServiceURL(std::string_view setting) {
    const std::string own = Server(setting);
    // A setting made only of slashes counts as empty here too.
    return own.empty() ? ServerURL() : own;
}

std::string TemporaryCachePath() {
    return Shared().temporaryCache;
}

std::string PersistentDataPath() {
    return Shared().persistentData;
}

std::string StreamingAssetsPath() {
    return Shared().streamingAssets;
}

void SetTemporaryCachePath(std::string path) {
    Shared().temporaryCache = std::move(path);
}

void SetPersistentDataPath(std::string path) {
    Shared().persistentData = std::move(path);
}

void SetStreamingAssetsPath(std::string path) {
    Shared().streamingAssets = std::move(path);
}

void InitEngineApplicationPaths() {
    State& state = Shared();
    // A path set earlier wins, so this may run before or after the setters.
    if (state.temporaryCache.empty())
        state.temporaryCache = Engine::Application::TemporaryCachePath();
    if (state.persistentData.empty())
        state.persistentData = Engine::Application::PersistentDataPath();
    if (state.streamingAssets.empty())
        state.streamingAssets = Engine::Application::PackagedDataPath();
}

}  // namespace Paths
