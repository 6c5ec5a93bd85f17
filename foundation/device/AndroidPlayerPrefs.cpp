/*
 * Stores typed values under a key in a named container, using the bridge's preference files. Each
 * change is followed by a commit of its container, so callers needn't call Save themselves. Reads
 * go straight to the files and return the caller's `missing` value for an absent key.
 */
#include "foundation/device/AndroidPlayerPrefs.h"

#include "engine/bridge/Bridge.h"

namespace Corvane {

namespace {

Engine::Android::PreferenceFiles& Files() {
    return Engine::Bridge::Current().PreferenceFiles();
}

}  // namespace

void AndroidPlayerPrefs::SetBool(const std::string& key, bool value, const std::string& container) {
    // The files take the container first, while the functions here take the key first. Both are
    // strings, so the compiler won't notice if they are swapped.
    Files().PutBool(container, key, value);
    Save(container);
}

bool AndroidPlayerPrefs::GetBool(const std::string& key, bool missing,
                                 const std::string& container) {
    return Files().GetBool(container, key, missing);
}

void AndroidPlayerPrefs::SetInt(const std::string& key, int value, const std::string& container) {
    Files().PutInt(container, key, value);
    // Each setter commits on its own, so a series of ten values means ten commits.
    Save(container);
}

int AndroidPlayerPrefs::GetInt(const std::string& key, int missing, const std::string& container) {
    return Files().GetInt(container, key, missing);
}

void AndroidPlayerPrefs::SetFloat(const std::string& key, float value,
                                  const std::string& container) {
    Files().PutFloat(container, key, value);
    Save(container);
}

float AndroidPlayerPrefs::GetFloat(const std::string& key, float missing,
                                   const std::string& container) {
    return Files().GetFloat(container, key, missing);
}

// The value is a plain string, so there is no way to store "nothing" here. DeleteKey does that.
void AndroidPlayerPrefs::SetString(const std::string& key, const std::string& value,
                                   const std::string& container) {
    Files().PutString(container, key, value);
    Save(container);
}

std::optional<std::string> AndroidPlayerPrefs::GetString(const std::string& key,
                                                         const std::optional<std::string>& missing,
                                                         const std::string& container) {
    // `missing` may be empty, which lets a caller tell an absent key from a stored empty string.
    return Files().GetString(container, key, missing);
}

bool AndroidPlayerPrefs::HasKey(const std::string& key, const std::string& container) {
    return Files().Contains(container, key);
}

void AndroidPlayerPrefs::DeleteKey(const std::string& key, const std::string& container) {
    Files().Remove(container, key);
    Save(container);
}

void AndroidPlayerPrefs::DeleteAll(const std::string& container) {
    // This clears the one container, and others keep their values.
    Files().Clear(container);
    Save(container);
}

void AndroidPlayerPrefs::Save(const std::string& container) {
    Files().Commit(container);
}

}  // namespace Corvane
