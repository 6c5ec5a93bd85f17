/*
 * Resolves a name to a path by testing two folders in turn, the temporary cache and then the
 * packaged data. Only existence counts and nothing is read, so a cached entry hides the packaged
 * one whatever it holds.
 */
#include "resources/net/CachedFile.h"

#include <filesystem>

#include "engine/runtime/Application.h"

namespace Corvane::Network {

namespace {

namespace fs = std::filesystem;
using namespace Engine::Application;

std::optional<std::string> FileIn(const fs::path& folder, const std::string& name) {
    std::error_code unreadable;  // Such a folder has nothing to offer.
    // With an error code the test answers false instead of throwing.
    return fs::exists(folder / name, unreadable) ? std::optional(folder / name) : std::nullopt;
}

}  // namespace

std::optional<std::string> PackagedFile(const std::string& name) {
    return FileIn(PackagedDataPath() / "Online", name);
}

std::optional<std::string> CachedFile(const std::string& name) {
    const auto cached = FileIn(TemporaryCachePath(), name);
    return cached ? cached : PackagedFile(name);
}

}  // namespace Corvane::Network
