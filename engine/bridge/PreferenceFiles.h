#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/runtime/PreferenceStore.h"

namespace Engine::Android {

/// Preferences in named files of their own, beside the one store that all share. A getter of
/// another type than was put gives its default. Main thread.
class PreferenceFiles {
public:
    virtual ~PreferenceFiles() = default;

    virtual bool GetBool(const std::string& container, std::string_view key, bool missing);
    virtual int GetInt(const std::string& container, std::string_view key, int missing);
    virtual float GetFloat(const std::string& container, std::string_view key, float missing);
    virtual std::optional<std::string> GetString(const std::string& container, std::string_view key,
                                                 std::optional<std::string> missing);
    virtual bool Contains(const std::string& container, std::string_view key);

    /// These are kept by the next `Commit`.
    virtual void PutBool(const std::string& container, std::string_view key, bool value);
    virtual void PutInt(const std::string& container, std::string_view key, int value);
    virtual void PutFloat(const std::string& container, std::string_view key, float value);
    virtual void PutString(const std::string& container, std::string_view key, std::string value);
    virtual void Remove(const std::string& container, std::string_view key);
    virtual void Clear(const std::string& container);

    /// True when the file holds it all.
    virtual bool Commit(const std::string& container);

private:
    /// Throws an ArgumentError for a name that is no plain file name.
    PreferenceStore& Store(const std::string& container);

    std::map<std::string, PreferenceStore> stores_;
};

}  // namespace Engine::Android
