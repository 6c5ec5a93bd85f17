#include "engine/runtime/DesktopFolder.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>

namespace Engine {

namespace fs = std::filesystem;

namespace {

fs::path Home() {
    if (const char* home = std::getenv("HOME"); home && *home)
        return home;
    const passwd* person = getpwuid(getuid());
    std::error_code error;
    return person && fs::is_directory(person->pw_dir, error) ? fs::path(person->pw_dir)
                                                             : fs::temp_directory_path();
}

}  // namespace

fs::path DesktopFolder(const char* variable, const fs::path& fallback) {
    // Relative values are to be ignored by the rules for these variables.
    if (const char* value = std::getenv(variable); value && *value == '/')
        return value;
    return Home() / fallback;
}

}  // namespace Engine
