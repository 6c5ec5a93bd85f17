/*
 * Turns a key and a container into one key of the shared Engine::Preferences store and passes
 * reads and writes on to it. Booleans travel through the integer methods and need no type of their
 * own there. DeleteAll and Save work on the whole store, whatever container is named.
 */
#include "foundation/device/DefaultPlayerPrefs.h"

#include "engine/runtime/Preferences.h"

namespace Corvane {

namespace Preferences = Engine::Preferences;

// "volume" in "guest" becomes "volume_guest", and an empty container leaves the key bare. Values
// already stored are found by this form, so changing it would lose them.
std::string DefaultPlayerPrefs::Key(const std::string& key, const std::string& container) {
    return container.empty() ? key : key + "_" + container;
}

void DefaultPlayerPrefs::SetBool(const std::string& key, bool value, const std::string& container) {
    SetInt(key, value ? 1 : 0, container);
}

bool DefaultPlayerPrefs::GetBool(const std::string& key, bool missing,
                                 const std::string& container) {
    // Just 1 is true: a stored 2 reads as false.
    return GetInt(key, missing ? 1 : 0, container) == 1;
}

void DefaultPlayerPrefs::SetInt(const std::string& key, int value, const std::string& container) {
    Preferences::SetInt(Key(key, container), value);
}

int DefaultPlayerPrefs::GetInt(const std::string& key, int missing, const std::string& container) {
    return Preferences::GetInt(Key(key, container), missing);
}

void DefaultPlayerPrefs::SetFloat(const std::string& key, float value,
                                  const std::string& container) {
    Preferences::SetFloat(Key(key, container), value);
}

float DefaultPlayerPrefs::GetFloat(const std::string& key, float missing,
                                   const std::string& container) {
    return Preferences::GetFloat(Key(key, container), missing);
}

void DefaultPlayerPrefs::SetString(const std::string& key, const std::string& value,
                                   const std::string& container) {
    Preferences::SetString(Key(key, container), value);
}

std::optional<std::string> DefaultPlayerPrefs::GetString(const std::string& key,
                                                         const std::optional<std::string>& missing,
                                                         const std::string& container) {
    const auto value = Preferences::FindString(Key(key, container));
    // A stored empty string is a value and does not give way to missing.
    return value ? value : missing;
}

bool DefaultPlayerPrefs::HasKey(const std::string& key, const std::string& container) {
    return Preferences::HasKey(Key(key, container));
}

void DefaultPlayerPrefs::DeleteKey(const std::string& key, const std::string& container) {
    Preferences::DeleteKey(Key(key, container));
}

// Other containers go too, and so do the keys of code that uses the store directly.
void DefaultPlayerPrefs::DeleteAll(const std::string&) {
    Preferences::DeleteAll();
}

void DefaultPlayerPrefs::Save(const std::string&) {
    Preferences::Save();
}

}  // namespace Corvane
