#include "tests/support/ContentFolder.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/runtime/Application.h"

namespace fs = std::filesystem;

namespace {

/// The real file, under the same place in another folder.
void Link(const fs::path& original, const fs::path& place) {
    fs::create_symlink(fs::absolute(original), place);
}

/// A linked folder becomes one of links to each of its files.
void Unfold(const fs::path& folder) {
    const fs::path original = fs::read_symlink(folder);
    fs::remove(folder);
    fs::create_directory(folder);
    for (const auto& entry : fs::recursive_directory_iterator(original)) {
        const fs::path place = folder / entry.path().lexically_relative(original);
        if (entry.is_directory())
            fs::create_directory(place);
        else
            Link(entry.path(), place);
    }
}

}  // namespace

ContentFolder::ContentFolder(std::initializer_list<std::string_view> ownFolders) {
    for (const auto& entry : fs::directory_iterator(Engine::Application::DataPath())) {
        const std::string name = entry.path().filename();
        if (std::find(ownFolders.begin(), ownFolders.end(), name) == ownFolders.end())
            Link(entry.path(), folder_ / name);
    }
    Engine::Application::SetFolders({.content = folder_.Path()});
}

/// Where that path lies in a folder of links to files, so that nothing is written through a link.
fs::path ContentFolder::Own(const std::string& path) const {
    const fs::path top = folder_ / *fs::path(path).begin();
    if (fs::is_symlink(top))
        Unfold(top);
    return folder_ / path;
}

void ContentFolder::Write(const std::string& path, std::string_view text) const {
    const fs::path file = Own(path);
    fs::remove(file);
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
}

void ContentFolder::Remove(const std::string& path) const {
    fs::remove_all(Own(path));
}
