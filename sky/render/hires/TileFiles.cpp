/*
 * Looks for tile pictures among the installed files first and then in the world's packaged
 * archive. Read and FinestLevel get the archive from ArchiveOf, which keeps one for each world in
 * a map behind a mutex. The lock covers finding and opening an archive, not reading from it.
 */
#include "sky/render/hires/TileFiles.h"

#include <fmt/format.h>

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "resources/StorageDirName.h"

namespace Corvane::Sky::HiRes::TileFiles {

namespace {

namespace fs = std::filesystem;

constexpr int DeepestLevel = 4;

using Archive = std::shared_ptr<const Engine::ZipArchive>;

/// Opened once; null when there is none or it is broken, which gives one error line.
Archive ArchiveOf(const std::string& world) {
    // Never deleted, so it still exists for threads that run on while static objects are
    // destroyed.
    static std::mutex& mutex = *new std::mutex;
    static auto& archives = Engine::Application::PerRun<std::map<std::string, Archive>>();
    const std::scoped_lock lock(mutex);
    // The null entry goes in before the file is tried, so a missing or broken archive is
    // remembered, too, and isn't tried again while the map lasts.
    const auto [entry, isNew] = archives.try_emplace(world);
    const fs::path file = Engine::Application::PackagedDataPath() / "HighRes" / (world + ".zip");
    if (!isNew || !fs::exists(file))
        return entry->second;
    try {
        entry->second = std::make_shared<Engine::ZipArchive>(file);
    } catch (const Engine::IoError& error) {
        Engine::Log::Error(error.what());
    }
    return entry->second;
}

std::string AnyTileOf(int level) {
    return fmt::format("zm/_MainTex/{}_0_0.jpeg", level);
}

}  // namespace

std::string FolderOf(const std::string& world) {
    return Utils::persistentDataPath() + "/" + StorageDirName + "/" + world;
}

std::optional<std::string> Read(const std::string& path) {
    if (fs::exists(path))
        return Engine::Files::Read(path);
    // Taken apart from its end: the last three parts, such as xp/_MainTex/4_6_0.jpeg, name the
    // entry, and the folder before them names the world.
    const fs::path file(path), kind = file.parent_path(), face = kind.parent_path();
    const auto archive = ArchiveOf(face.parent_path().filename());
    return archive ? archive->Read(face.filename() / kind.filename() / file.filename())
                   : std::nullopt;
}

std::optional<int> FinestLevel(const std::string& world) {
    const auto archive = ArchiveOf(world);
    const fs::path installed = FolderOf(world);
    // One tile of one face stands for its whole level. The search begins with the finest, so the
    // first hit is the answer.
    for (int level = DeepestLevel; level >= 0; --level) {
        const std::string tile = AnyTileOf(level);
        if (fs::exists(installed / tile) || (archive && archive->Contains(tile)))
            return level;
    }
    return std::nullopt;
}

}  // namespace Corvane::Sky::HiRes::TileFiles
