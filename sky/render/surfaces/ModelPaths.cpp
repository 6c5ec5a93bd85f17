/*
 * Joins and cuts the slash-separated paths of models and chooses which kind of bundle they load
 * from.
 */
#include "sky/render/surfaces/ModelPaths.h"

#include "sky/model/PathManager.h"

namespace Corvane::Sky::ModelPaths {

std::string Join(const std::string& folder, const std::string& name) {
    return folder.empty() || name.empty() ? folder + name : folder + "/" + name;
}

std::string Folder(const std::string& path) {
    // "a/b/c" gives "a/b"; a name without a slash has no folder and gives an empty string.
    const size_t slash = path.rfind('/');
    return slash == std::string::npos ? "" : path.substr(0, slash);
}

ResourceSourceType BundleSource() {
    return PathManager::UseStreamingAssets() ? ResourceSourceType::StreamingAssetsAssetBundle
                                             : ResourceSourceType::LocalAssetBundle;
}

}  // namespace Corvane::Sky::ModelPaths
