#include "engine/bridge/PreferenceFiles.h"

#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"

namespace Engine::Android {

PreferenceStore& PreferenceFiles::Store(const std::string& container) {
    if (container.empty() || container.find_first_of(std::string_view("/\0", 2)) != container.npos)
        throw ArgumentError("PreferenceFiles: no name for a file: \"" + container + "\"");
    const auto path = Application::ConfigPath() / "containers" / (container + ".json");
    return stores_.try_emplace(container, path).first->second;
}

bool PreferenceFiles::GetBool(const std::string& container, std::string_view key, bool missing) {
    return Store(container).Get<bool>(key).value_or(missing);
}

int PreferenceFiles::GetInt(const std::string& container, std::string_view key, int missing) {
    return Store(container).Get<int>(key).value_or(missing);
}

float PreferenceFiles::GetFloat(const std::string& container, std::string_view key, float missing) {
    return Store(container).Get<float>(key).value_or(missing);
}

std::optional<std::string> PreferenceFiles::GetString(const std::string& container,
                                                      std::string_view key,
                                                      std::optional<std::string> missing) {
    const auto value = Store(container).Get<std::string>(key);
    return value ? value : missing;
}

bool PreferenceFiles::Contains(const std::string& container, std::string_view key) {
    return Store(container).Contains(key);
}

void PreferenceFiles::PutBool(const std::string& container, std::string_view key, bool value) {
    Store(container).Set(key, value);
}

void PreferenceFiles::PutInt(const std::string& container, std::string_view key, int value) {
    Store(container).Set(key, value);
}

void PreferenceFiles::PutFloat(const std::string& container, std::string_view key, float value) {
    Store(container).Set(key, value);
}

void PreferenceFiles::PutString(const std::string& container, std::string_view key,
                                std::string value) {
    Store(container).Set(key, std::move(value));
}

void PreferenceFiles::Remove(const std::string& container, std::string_view key) {
    Store(container).Remove(key);
}

void PreferenceFiles::Clear(const std::string& container) {
    Store(container).Clear();
}

bool PreferenceFiles::Commit(const std::string& container) {
    return Store(container).Save();
}

}  // namespace Engine::Android
