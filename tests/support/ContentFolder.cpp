#include "tests/support/ContentFolder.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/runtime/Application.h"

ContentFolder::ContentFolder(std::initializer_list<std::string_view> ownFolders) {
    for (const auto& entry : std::filesystem::directory_iterator(Engine::Application::DataPath())) {
        const std::string name = entry.path().filename();
        if (std::find(ownFolders.begin(), ownFolders.end(), name) == ownFolders.end())
            std::filesystem::create_symlink(std::filesystem::absolute(entry.path()),
                                            folder_ / name);
    }
    Engine::Application::SetFolders({.content = folder_.Path()});
}

void ContentFolder::Write(const std::string& path, std::string_view text) const {
    std::filesystem::create_directories((folder_ / path).parent_path());
    std::ofstream(folder_ / path) << text;
}
