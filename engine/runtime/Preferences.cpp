/*
 * Offers one lazily opened preference store to the whole program through free functions. The first
 * call that needs the store opens the file, and later ones share it until a reset saves and closes
 * it. In between, a frame step hands changes over to be written in the background.
 */
#include "engine/runtime/Preferences.h"

#include <chrono>

#include "engine/runtime/Application.h"
#include "engine/runtime/PreferenceStore.h"
#include "engine/runtime/Runtime.h"

namespace Engine::Preferences {

namespace {

std::optional<PreferenceStore>& Opened() {
    static std::optional<PreferenceStore> store;
    // A static initialiser runs once, so the handler is registered once, however many stores are
    // opened and closed.
    static const bool reset = (Application::OnReset([] {
                                   if (store)
                                       store->Save();
                                   store.reset();
                               }),
                               true);
    (void)reset;
    return store;
}

/// Read at the first question of each run of the layer.
PreferenceStore& Store() {
    std::optional<PreferenceStore>& store = Opened();
    if (!store)
        store.emplace(Application::ConfigPath() / "preferences.json");
    return *store;
}

/// Nothing that a person has changed is lost when the program dies.
void KeepChanges() {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds Pause(2);
    static Clock::time_point last;
    // Asks `Opened`, since `Store` would open the file just to find nothing to save. After a round
    // at 10.0 s, a change at 10.5 s goes out in the first frame from 12.0 s on.
    if (!Opened() || Clock::now() - last < Pause)
        return;
    last = Clock::now();
    Opened()->SaveSoon();
}

[[maybe_unused]] const bool Joined = Runtime::AtStep(FrameStep::Loads, KeepChanges);

}  // namespace

void SetInt(std::string_view key, int value) {
    Store().Set(key, value);
}

int GetInt(std::string_view key, int missing) {
    return Store().Get<int>(key).value_or(missing);
}

void SetFloat(std::string_view key, float value) {
    Store().Set(key, value);
}

float GetFloat(std::string_view key, float missing) {
    return Store().Get<float>(key).value_or(missing);
}

void SetString(std::string_view key, std::string_view value) {
    // The store keeps text as std::string, so the caller's view need not outlive this call.
    Store().Set(key, std::string(value));
}

std::string GetString(std::string_view key, std::string_view missing) {
    return Store().Get<std::string>(key).value_or(std::string(missing));
}

std::optional<std::string> FindString(std::string_view key) {
    return Store().Get<std::string>(key);
}

bool HasKey(std::string_view key) {
    return Store().Contains(key);
}

void DeleteKey(std::string_view key) {
    Store().Remove(key);
}

void DeleteAll() {
    Store().Clear();
}

void Save() {
    Store().Save();
}

}  // namespace Engine::Preferences
