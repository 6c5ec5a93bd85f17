/*
 * Finds font files by name and shares the faces opened from them. The first `Find` walks through
 * the folders and keeps a list; later calls look names up there, so files installed meanwhile stay
 * unknown. `Open` is a separate step that takes the path and reuses a face while somebody still
 * holds it.
 */
#include "engine/text/FontFiles.h"

#include <cstdlib>

#include "engine/runtime/Application.h"

namespace Engine::FontFiles {

namespace fs = std::filesystem;

namespace {

struct State {
    std::unordered_map<std::string, fs::path> files;
    // Weak, so a face closes with its last user. The entry stays and is filled again by the next
    // `Open`.
    std::map<std::pair<fs::path, std::string>, std::weak_ptr<const FontFace>> faces;
};

// The order is the precedence: a file in the content folder hides one of the same name in the
// system.
std::vector<fs::path> Folders() {
    std::vector<fs::path> folders = {Application::DataPath() / "resources" / "Fonts"};
    if (const char* data = std::getenv("XDG_DATA_HOME"))
        folders.push_back(fs::path(data) / "fonts");
    if (const char* home = std::getenv("HOME")) {
        folders.push_back(fs::path(home) / ".local/share/fonts");
        folders.push_back(fs::path(home) / ".fonts");
    }
    folders.push_back("/usr/local/share/fonts");
    folders.push_back("/usr/share/fonts");
    return folders;
}

std::unordered_map<std::string, fs::path> ListFiles() {
    std::unordered_map<std::string, fs::path> files;
    for (const fs::path& folder : Folders()) {
        std::error_code error;
        const auto options = fs::directory_options::skip_permission_denied;
        // A missing folder or a failing step ends only this folder's walk, without an exception.
        for (fs::recursive_directory_iterator i(folder, options, error), end; !error && i != end;
             i.increment(error)) {
            // The first folder that has a name wins.
            if (i->is_regular_file(error))
                files.emplace(i->path().filename().string(), i->path());
        }
    }
    return files;
}

State& Shared() {
    static auto& state = Application::PerRun<State>();
    return state;
}

}  // namespace

std::optional<fs::path> Find(const std::string& fileName) {
    auto& files = Shared().files;
    if (files.empty())
        files = ListFiles();
    const auto found = files.find(fileName);
    return found == files.end() ? std::nullopt : std::optional(found->second);
}

std::shared_ptr<const FontFace> Open(const fs::path& file, const std::string& family) {
    std::weak_ptr<const FontFace>& known = Shared().faces[{file, family}];
    auto face = known.lock();
    // If opening throws, the entry stays empty and the next call tries again.
    if (!face)
        known = face = std::make_shared<FontFace>(file, family);
    return face;
}

}  // namespace Engine::FontFiles
