#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// Whole files as bytes. Any thread.
namespace Engine::Files {

/// Throws an IoError that names the file and the reason.
std::string Read(const std::filesystem::path& path);
/// None when the file is missing or can't be read.
std::optional<std::string> TryRead(const std::filesystem::path& path);

/// Puts the new content in place in one step: whatever happens, the file holds either all of the
/// old or all of the new. Makes missing folders. Throws an IoError. Every state file is written
/// with it.
void WriteAtomically(const std::filesystem::path& path, std::string_view bytes);

}  // namespace Engine::Files
