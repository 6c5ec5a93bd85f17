#pragma once

#include "foundation/device/IPlayerPrefs.h"

namespace Corvane {

/// The one store of the program, which others use directly under their own keys. A container's name
/// becomes a part of the key; true and false are kept as 1 and 0.
class DefaultPlayerPrefs : public IPlayerPrefs {
public:
    void SetBool(const std::string& key, bool value, const std::string& container) override;
    bool GetBool(const std::string& key, bool missing, const std::string& container) override;
    void SetInt(const std::string& key, int value, const std::string& container) override;
    int GetInt(const std::string& key, int missing, const std::string& container) override;
    void SetFloat(const std::string& key, float value, const std::string& container) override;
    float GetFloat(const std::string& key, float missing, const std::string& container) override;
    void SetString(const std::string& key, const std::string& value,
                   const std::string& container) override;
    std::optional<std::string> GetString(const std::string& key,
                                         const std::optional<std::string>& missing,
                                         const std::string& container) override;
    bool HasKey(const std::string& key, const std::string& container) override;
    void DeleteKey(const std::string& key, const std::string& container) override;
    void DeleteAll(const std::string& container) override;
    void Save(const std::string& container) override;

    /// The key in the program's store.
    static std::string Key(const std::string& key, const std::string& container);
};

}  // namespace Corvane
