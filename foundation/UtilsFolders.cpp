#include <filesystem>

#include "engine/bridge/Bridge.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"

namespace fs = std::filesystem;

namespace Utils {

namespace {

struct Folders {
    std::string persistentData;
    std::string otherPersistentData;
};

Folders& Known() {
    static auto& folders = Engine::Application::PerRun<Folders>();
    return folders;
}

std::string Canonical(const std::string& folder) {
    std::error_code error;
    const fs::path path = fs::weakly_canonical(folder, error);
    return error ? folder : path.string();
}

}  // namespace

std::string persistentDataPath() {
    std::string& folder = Known().persistentData;
    if (folder.empty()) {
        const auto external = Engine::Bridge::Current().Activity().ExternalFilesDir();
        folder =
            external ? Canonical(*external) : Engine::Application::PersistentDataPath().string();
    }
    return folder;
}

std::string otherPersistentDataPath() {
    std::string& folder = Known().otherPersistentData;
    if (folder.empty())
        folder = Canonical(Engine::Bridge::Current().Activity().FilesDir());
    return folder;
}

std::string StreamingAssetBundlePath() {
    return Engine::Application::PackagedDataPath();
}

std::string GetAssetBundlesPath(const std::string& name) {
    return fs::path(StreamingAssetBundlePath()) / (name + ".bundle");
}

std::string EditorAssetBundlesPath() {
    return fs::path(GetParentDirectory(Engine::Application::DataPath(), 1)) / "RawData" /
           "AssetBundles" / "MacOSX";
}

std::string EditorAssetsPath() {
    return EditorAssetBundlesPath();
}

std::optional<std::string> CombineContainerPath(const std::string&, const std::string&) {
    return std::nullopt;
}

}  // namespace Utils
