#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <utility>

#include "engine/core/Event.h"

namespace Engine::Application {

/// What comes with the program: "data", "resources", "scenes" and "shaders" lie in it.
std::filesystem::path DataPath();
/// Its folder "data": plain files that the program reads and never writes.
std::filesystem::path PackagedDataPath();
/// What belongs to this user.
std::filesystem::path PersistentDataPath();
/// What may be deleted at any time.
std::filesystem::path TemporaryCachePath();
/// Preferences and settings.
std::filesystem::path ConfigPath();

/// Empty ones are looked up: in KELVARA2_CONTENT, KELVARA2_DATA, KELVARA2_CACHE and
/// KELVARA2_CONFIG, and then where the desktop keeps such things.
struct Folders {
    std::filesystem::path content{};
    std::filesystem::path data{};
    std::filesystem::path cache{};
    std::filesystem::path config{};
};
/// Holds until the layer ends.
void SetFolders(Folders folders);

std::string ProductName();
std::string BundleId();
/// Three numbers, "0.1.0".
std::string Version();

/// Ends the program after this frame.
void Quit();
/// Opens a web or mail address with the desktop's program for it.
void OpenUrl(const std::string& address);

/// Writes the present frame, once all of it is drawn, as a PNG. A relative name lies in the
/// persistent folder.
void CaptureScreen(const std::filesystem::path& file);

/// True: the program went to the background; false: it is back.
Event<bool>& Paused();
Event<std::string>& LowMemory();

/// `action` runs each time the layer has ended, since one process may start and end it many times.
/// Static state is made with `PerRun` below; this is for what that can't clear: public fields,
/// state that other threads reach under a lock, and what must go before or after the window. Call
/// it from a static object or from the first use; an action stays for the whole process.
void OnReset(std::function<void()> action);
/// Static state that is made anew from the same values each time the layer has ended:
///     static auto& state = Application::PerRun<State>();
template <class T, class... Values>
T& PerRun(const Values&... values) {
    T* state = new T(values...);  // It lives as long as the process.
    OnReset([=] {
        // What the old one held may ask for the state while it ends.
        [[maybe_unused]] const T old = std::exchange(*state, T(values...));
    });
    return *state;
}
/// The one T of this run, made at the first question: for services, and for structs of functions
/// that a later layer installs. Give a class one place that asks, since each library has its own.
template <class T>
T& Shared() {
    static auto& shared = PerRun<std::shared_ptr<T>>();
    if (!shared)
        shared = std::make_shared<T>();
    return *shared;
}
/// Called by the runtime at its end.
void RunResetActions();

}  // namespace Engine::Application
