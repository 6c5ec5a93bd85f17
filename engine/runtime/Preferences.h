#pragma once

#include <optional>
#include <string>
#include <string_view>

/// What the program remembers of this person's choices: one store for all of it, one entry a key.
/// Setting another type replaces the entry, and a getter of another type gives its default.
/// On the disk within seconds; at once by `Save`, at a pause and at the end. Main thread.
namespace Engine::Preferences {

void SetInt(std::string_view key, int value);
int GetInt(std::string_view key, int missing = 0);
void SetFloat(std::string_view key, float value);
float GetFloat(std::string_view key, float missing = 0);
void SetString(std::string_view key, std::string_view value);
std::string GetString(std::string_view key, std::string_view missing = "");
/// None when there is no such text.
std::optional<std::string> FindString(std::string_view key);

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();

/// Does nothing when nothing changed. A failure gives an error line.
void Save();

}  // namespace Engine::Preferences
