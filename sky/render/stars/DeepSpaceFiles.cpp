/*
 * Turns the name of a deep-sky bundle into a full path, in the packaged assets or in the
 * downloaded data, and checks that the file exists.
 */
#include "sky/render/stars/DeepSpaceFiles.h"

#include "engine/core/Log.h"
#include "foundation/Utils.h"
#include "sky/model/PathManager.h"
#include "sky/render/surfaces/ModelPaths.h"

namespace Corvane::Sky::DeepSpaceFiles {

ResourceSourceType Source() {
    return ModelPaths::BundleSource();
}

std::string Path(const std::string& name) {
    const auto& prefix = PathManager::Current().DSOPathPrefix;
    const std::string path = ModelPaths::Join(prefix ? prefix() : "", name);
    return PathManager::UseStreamingAssets() ? Utils::GetAssetBundlesPath(path)
                                             : Utils::persistentDataPath() + "/" + path;
}

bool IsThere(const std::string& name) {
    const std::string path = Path(name);
    // Path leaves out the extension of downloaded bundles, so "DSO/Main/M42" is looked for there
    // as "M42.bundle". Packaged names are checked as they are.
    if (Utils::IsFileExists(PathManager::UseStreamingAssets() ? path : path + ".bundle"))
        return true;
    Engine::Log::Error("DeepSpaceFiles: there is no " + name);
    return false;
}

}  // namespace Corvane::Sky::DeepSpaceFiles
