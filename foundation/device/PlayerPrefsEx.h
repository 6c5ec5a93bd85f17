#pragma once

#include <optional>
#include <string>

#include "foundation/device/IPlayerPrefs.h"

/// Preferences: those of the program's one store or, with a container's name, those of a file of
/// that name. Main thread.
namespace Corvane::PlayerPrefsEx {

IPlayerPrefs& Impl(const std::string& container);

void SetBool(const std::string& key, bool value, const std::string& container = "");
bool GetBool(const std::string& key, bool missing = false, const std::string& container = "");
void SetInt(const std::string& key, int value, const std::string& container = "");
int GetInt(const std::string& key, int missing = 0, const std::string& container = "");
void SetFloat(const std::string& key, float value, const std::string& container = "");
float GetFloat(const std::string& key, float missing = 0, const std::string& container = "");
void SetString(const std::string& key, const std::string& value, const std::string& container = "");
std::string GetString(const std::string& key, const std::string& missing = "",
                      const std::string& container = "");
/// None when there is no such text.
std::optional<std::string> FindString(const std::string& key, const std::string& container = "");
bool HasKey(const std::string& key, const std::string& container = "");
void DeleteKey(const std::string& key, const std::string& container = "");
/// Without a file of its own, all of the program's store is cleared.
void DeleteAll(const std::string& container = "");
void Save(const std::string& container = "");

}  // namespace Corvane::PlayerPrefsEx
