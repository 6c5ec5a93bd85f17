#include "engine/runtime/DesktopFolder.h"

#include <cstdlib>

namespace Engine {

namespace fs = std::filesystem;

fs::path DesktopFolder(const char* variable, const fs::path& fallback) {
    // Relative values are to be ignored by the rules for these variables.
    if (const char* value = std::getenv(variable); value && *value == '/')
        return value;
    const char* home = std::getenv("HOME");
    return (home && *home ? fs::path(home) : fs::temp_directory_path()) / fallback;
}

}  // namespace Engine
