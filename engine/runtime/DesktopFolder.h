#pragma once

#include <filesystem>

namespace Engine {

/// Where a desktop keeps things of this person for all programs: `DesktopFolder("XDG_CONFIG_HOME",
/// ".config")`. Without such a variable it is the second, below the home folder.
std::filesystem::path DesktopFolder(const char* variable, const std::filesystem::path& fallback);

}  // namespace Engine
