/*
 * Writes a picture or ready file contents into a scratch folder, packs that folder into one bundle
 * at its final place and deletes it again. Both savers use the same folder, so calls must follow
 * one another and never overlap.
 */
#include "tools/skyart/Output.h"

#include <fmt/format.h>

#include "engine/assets/AssetBundle.h"
#include "engine/runtime/Files.h"

namespace Corvane::Art {

namespace fs = std::filesystem;

namespace {

fs::path EmptyFolder() {
    const fs::path folder = fs::temp_directory_path() / "skyart";
    // Files left by a run that stopped halfway would otherwise end up in the next bundle.
    fs::remove_all(folder);
    fs::create_directories(folder);
    return folder;
}

void Pack(const fs::path& folder, const fs::path& name) {
    // The ending is appended to the whole string, so a dot within the name survives.
    const fs::path bundle = name.string() + ".bundle";
    fs::create_directories(bundle.parent_path());
    Engine::Files::WriteAtomically(bundle, Engine::AssetBundle::Pack(folder));
    fmt::print("{:60} {:6} kB\n", bundle.string(), fs::file_size(bundle) / 1024);
    fs::remove_all(folder);
}

}  // namespace

void SaveMap(const Maps::Picture& map, const fs::path& name, int quality) {
    const fs::path folder = EmptyFolder();
    map.Save(folder / (name.filename().string() + ".jpg"), quality);
    Pack(folder, name);
}

void SaveBundle(const fs::path& name,
                const std::vector<std::pair<std::string, std::string>>& files) {
    const fs::path folder = EmptyFolder();
    for (const auto& [file, content] : files)
        Engine::Files::WriteAtomically(folder / file, content);
    Pack(folder, name);
}

}  // namespace Corvane::Art
