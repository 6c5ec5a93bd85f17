/*
 * Routes each preference call to one of two stores, chosen by whether the container's name is
 * empty. The name is also passed on with the call, because one native store object serves all
 * named containers.
 */
#include "foundation/device/PlayerPrefsEx.h"

#include "foundation/device/AndroidPlayerPrefs.h"
#include "foundation/device/DefaultPlayerPrefs.h"

namespace Corvane::PlayerPrefsEx {

IPlayerPrefs& Impl(const std::string& container) {
    // Both stores are created at the first call, whichever is asked for, and live until the
    // program ends, so the returned reference may be kept.
    static DefaultPlayerPrefs defaultImpl;
    static AndroidPlayerPrefs nativeImpl;
    if (container.empty())
        return defaultImpl;
    return nativeImpl;
}

void SetBool(const std::string& key, bool value, const std::string& container) {
    Impl(container).SetBool(key, value, container);
}

bool GetBool(const std::string& key, bool missing, const std::string& container) {
    // The fallback isn't applied here: the store receives it and decides when to return it.
    return Impl(container).GetBool(key, missing, container);
}

void SetInt(const std::string& key, int value, const std::string& container) {
    Impl(container).SetInt(key, value, container);
}

int GetInt(const std::string& key, int missing, const std::string& container) {
    return Impl(container).GetInt(key, missing, container);
}

void SetFloat(const std::string& key, float value, const std::string& container) {
    Impl(container).SetFloat(key, value, container);
}

float GetFloat(const std::string& key, float missing, const std::string& container) {
    return Impl(container).GetFloat(key, missing, container);
}

void SetString(const std::string& key, const std::string& value, const std::string& container) {
    Impl(container).SetString(key, value, container);
}

std::string GetString(const std::string& key, const std::string& missing,
                      const std::string& container) {
    // Falls back only on none, so an empty text that the store returns stays empty.
    return FindString(key, container).value_or(missing);
}

std::optional<std::string> FindString(const std::string& key, const std::string& container) {
    // Passing none as the fallback lets callers tell a missing text from one that happens to equal
    // their default.
    return Impl(container).GetString(key, std::nullopt, container);
}

bool HasKey(const std::string& key, const std::string& container) {
    return Impl(container).HasKey(key, container);
}

void DeleteKey(const std::string& key, const std::string& container) {
    Impl(container).DeleteKey(key, container);
}

void DeleteAll(const std::string& container) {
    Impl(container).DeleteAll(container);
}

void Save(const std::string& container) {
    // Needs the same container as the writes it is meant for, since another name may lead to the
    // other store.
    Impl(container).Save(container);
}

}  // namespace Corvane::PlayerPrefsEx
