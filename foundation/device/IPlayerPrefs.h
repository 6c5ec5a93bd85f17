/*
 * Separates code that keeps settings from the store behind it: values are written and read by type
 * under a key and a container, and DefaultPlayerPrefs is one implementation.
 */
#pragma once

#include <optional>
#include <string>

namespace Corvane {

/// One store of preferences. Main thread.
class IPlayerPrefs {
public:
    // Lets a store be deleted through a pointer to this interface.
    virtual ~IPlayerPrefs() = default;

    virtual void SetBool(const std::string& key, bool value, const std::string& container) = 0;
    // The reader names what it gets when nothing is stored, so an absent key needs no error;
    // HasKey tells the two cases apart.
    virtual bool GetBool(const std::string& key, bool missing, const std::string& container) = 0;
    virtual void SetInt(const std::string& key, int value, const std::string& container) = 0;
    virtual int GetInt(const std::string& key, int missing, const std::string& container) = 0;
    virtual void SetFloat(const std::string& key, float value, const std::string& container) = 0;
    virtual float GetFloat(const std::string& key, float missing, const std::string& container) = 0;
    virtual void SetString(const std::string& key, const std::string& value,
                           const std::string& container) = 0;
    virtual std::optional<std::string> GetString(const std::string& key,
                                                 const std::optional<std::string>& missing,
                                                 const std::string& container) = 0;
    virtual bool HasKey(const std::string& key, const std::string& container) = 0;
    virtual void DeleteKey(const std::string& key, const std::string& container) = 0;
    virtual void DeleteAll(const std::string& container) = 0;
    virtual void Save(const std::string& container) = 0;
};

}  // namespace Corvane
