/*
 * Finds the archive beside the program and copies it into place on request. `FolderPath` and
 * `FileName` read the settings anew at each call, and both the lookup and the download use them,
 * so they agree on the place as long as the settings stay the same.
 */
#include "engine/bridge/ExpansionFiles.h"

#include <filesystem>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Settings.h"

namespace Engine::Android {

namespace fs = std::filesystem;

namespace {

fs::path FolderPath() {
    const std::string folder = Settings::Text("ExpansionFolder");
    return folder.empty() ? Application::DataPath() / "expansion" : fs::path(folder);
}

std::string FileName() {
    // For a bundle id "org.example.app" the default is "main.org.example.app.obb".
    return Settings::Text("ExpansionFile", "main." + Application::BundleId() + ".obb");
}

}  // namespace

std::optional<std::string> ExpansionFiles::Folder() {
    std::error_code error;
    const fs::path folder = FolderPath();
    // With an error code the check doesn't throw: a folder that can't be examined counts as
    // missing.
    if (!fs::is_directory(folder, error))
        return std::nullopt;
    return folder.string();
}

std::optional<std::string> ExpansionFiles::MainFile(const std::string& folder) {
    std::error_code error;
    const fs::path file = fs::path(folder) / FileName();
    if (!fs::is_regular_file(file, error))
        return std::nullopt;
    return file.string();
}

void ExpansionFiles::StartDownload() {
    const std::string source = Settings::Text("ExpansionSource");
    if (source.empty()) {
        Log::Error("ExpansionFiles: the setting ExpansionSource names no file to download");
        return;
    }
    // The target is worked out before the task starts, so the other thread reads no settings.
    ThreadPool::Run([source, target = FolderPath() / FileName()] {
        try {
            Files::CopyAtomically(source, target);
        } catch (const IoError& error) {
            // The caller isn't told of a failed copy; it shows only in the log.
            Log::Exception("ExpansionFiles", error);
        }
    });
}

}  // namespace Engine::Android
