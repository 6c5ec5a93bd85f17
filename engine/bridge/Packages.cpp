#include "engine/bridge/Packages.h"

#include <cstdlib>
#include <filesystem>
#include <set>

#include "engine/runtime/Application.h"

namespace Engine::Android {

namespace fs = std::filesystem;

namespace {

std::string Variable(const char* name, const std::string& missing) {
    const char* value = std::getenv(name);
    return value && *value ? value : missing;
}

/// Where desktops look for programs, with colons between the folders.
std::string DataFolders() {
    return Variable("XDG_DATA_HOME", Variable("HOME", "") + "/.local/share") + ":" +
           Variable("XDG_DATA_DIRS", "/usr/local/share:/usr/share");
}

void AddPrograms(const fs::path& folder, std::set<std::string>& names) {
    std::error_code error;  // Many of these folders don't exist.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        const fs::path& file = entry->path();
        if (file.extension() == ".desktop" && file.stem().string().starts_with("com.corvane"))
            names.insert(file.stem().string());
    }
}

}  // namespace

std::vector<std::string> Packages::Installed() {
    std::set<std::string> names{Application::BundleId()};
    const std::string folders = DataFolders();
    for (size_t begin = 0; begin < folders.size();) {
        const size_t end = std::min(folders.find(':', begin), folders.size());
        AddPrograms(fs::path(folders.substr(begin, end - begin)) / "applications", names);
        begin = end + 1;
    }
    return {names.begin(), names.end()};
}

}  // namespace Engine::Android
