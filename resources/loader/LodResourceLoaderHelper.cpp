/*
 * Turns a resource's name, level and kind into the path or address where each source would have
 * it, and lists the levels worth trying. A name first gets its level from CombineNameWithLOD; the
 * path functions then insert the folder of its kind, put a root in front and, for some sources,
 * set an extension. They return strings without checking here whether anything lies there.
 * Defaults are read from the object at each call, so changing a public field affects later
 * lookups.
 */
#include "resources/loader/LodResourceLoaderHelper.h"

#include <fmt/format.h>

#include <filesystem>

#include "foundation/Utils.h"
#include "foundation/device/Paths.h"

namespace fs = std::filesystem;

namespace Corvane {

// The order in both lists is the order of preference. Meshes have no File sources, only built-in
// resources and bundles. The server prefix is copied once here, so a later change of the setting
// isn't noticed.
LodResourceLoaderHelper::LodResourceLoaderHelper()
    : MeshSourceTypePriorityList{ResourceSourceType::BuiltInResource,
                                 ResourceSourceType::StreamingAssetsAssetBundle,
                                 ResourceSourceType::LocalAssetBundle},
      TextureSourceTypePriorityList{
          ResourceSourceType::BuiltInResource, ResourceSourceType::StreamingAssetsAssetBundle,
          ResourceSourceType::StreamingAssetsFile, ResourceSourceType::LocalAssetBundle,
          ResourceSourceType::LocalFile},
      DefaultServerPrefix(Paths::ServerURL()),
      DefaultTextureFileFormat("pvr"),
      MaterialTextureNames{"Main",     "Night",        "Clouds",  "Bump",   "CloudsGlossLight",
                           "Detail",   "DetailL",      "DetailR", "Shadow", "Flow",
                           "Activity", "FlowActivity", "Light"} {
    constexpr int BestLevel = 16;
    // Counting upwards keeps the list ascending, which EnumerateLodsToLookup needs.
    for (int lod = 0; lod <= BestLevel; ++lod)
        ResourceLookupSortedLODList.push_back(lod);
}

std::string LodResourceLoaderHelper::CombineNameWithLOD(const std::string& name,
                                                        std::optional<int> lod) {
    // No level means the bare name, which differs from level 0: "Earth" against "Earth00".
    if (!lod)
        return name;
    // Two digits are a minimum: 5 gives "05", 12 gives "12", 100 gives "100" and -3 gives "-03".
    // Widening before std::abs keeps the lowest int from overflowing.
    return fmt::format("{}{}{:02}", name, *lod < 0 ? "-" : "", std::abs(int64_t{*lod}));
}

std::string LodResourceLoaderHelper::InsertItemBeforeLast(const std::string& path,
                                                          const std::string& item) {
    // A name without a folder works too: "Earth02" with "Mesh" gives "Mesh/Earth02". The stem
    // loses whatever follows the last dot, so "Earth.v2" becomes "Earth".
    const fs::path whole(path);
    return whole.parent_path() / item / whole.stem();
}

std::string LodResourceLoaderHelper::InsertResourceTypeBeforeLastIfNeeded(const std::string& path,
                                                                          ResourceKind kind) {
    // Only these two kinds have a folder of their own; names of other kinds pass unchanged, dots
    // included.
    if (kind == ResourceKind::Mesh)
        return InsertItemBeforeLast(path, "Mesh");
    if (kind == ResourceKind::SceneObject)
        return InsertItemBeforeLast(path, "Template");
    return path;
}

std::string LodResourceLoaderHelper::CombineMaterialTextureName(const std::string& name,
                                                                const std::string& slot) {
    return InsertItemBeforeLast(name, slot);
}

std::string LodResourceLoaderHelper::GetShaderTextureName(std::string_view slot) {
    return fmt::format("_{}Tex", slot);
}

int LodResourceLoaderHelper::LODToDesiredSize(int lod) {
    // The unsigned sum and the remainder keep the shift within 0 to 31, where it is defined. Level
    // 5 shifts by 12 and gives 4096; level -1 wraps round to a shift of 6 and gives 64.
    return static_cast<int>(1u << ((static_cast<unsigned>(lod) + 7) % 32));
}

std::string LodResourceLoaderHelper::GetBuiltInResourcePath(const std::string& name, ResourceKind) {
    // Built-in resources have no folder per kind, so a mesh and a texture of the same name share
    // this path.
    return name;
}

std::string LodResourceLoaderHelper::GetAssetBundleStreamingAssetsPath(const std::string& name,
                                                                       ResourceKind kind) {
    return Utils::GetAssetBundlesPath(InsertResourceTypeBeforeLastIfNeeded(name, kind));
}

std::string LodResourceLoaderHelper::GetFileStreamingAssetsPath(const std::string& name,
                                                                const std::string& format,
                                                                ResourceKind kind) const {
    // The name has to be relative: joining a path that begins with a slash would discard the root
    // before it. The same holds for the other joins below.
    return Utils::ChangeExtension(fs::path(Utils::StreamingAssetBundlePath()) /
                                      InsertResourceTypeBeforeLastIfNeeded(name, kind),
                                  FormatOrDefault(format));
}

std::string LodResourceLoaderHelper::GetAssetBundleServerUri(const std::string& name,
                                                             const std::string& serverPrefix,
                                                             ResourceKind kind) const {
    // Joining doesn't normalise, so the double slash after a scheme in the prefix survives.
    // Bundles lie under "AssetBundles", single files directly under the prefix.
    return fs::path(serverPrefix.empty() ? DefaultServerPrefix : serverPrefix) / "AssetBundles" /
           InsertResourceTypeBeforeLastIfNeeded(name, kind);
}

std::string LodResourceLoaderHelper::GetFileServerUri(const std::string& name,
                                                      const std::string& format,
                                                      const std::string& serverPrefix,
                                                      ResourceKind kind) const {
    return Utils::ChangeExtension(
        fs::path(serverPrefix.empty() ? DefaultServerPrefix : serverPrefix) /
            InsertResourceTypeBeforeLastIfNeeded(name, kind),
        FormatOrDefault(format));
}

std::string LodResourceLoaderHelper::GetAssetBundleInPersistentDataPath(const std::string& name,
                                                                        ResourceKind kind) {
    // The extension is fixed here, while the file variant takes the wanted format.
    return Utils::ChangeExtension(
        fs::path(Utils::persistentDataPath()) / InsertResourceTypeBeforeLastIfNeeded(name, kind),
        "bundle");
}

std::string LodResourceLoaderHelper::GetFileInPersistentDataPath(const std::string& name,
                                                                 const std::string& format,
                                                                 ResourceKind kind) const {
    return Utils::ChangeExtension(
        fs::path(Utils::persistentDataPath()) / InsertResourceTypeBeforeLastIfNeeded(name, kind),
        FormatOrDefault(format));
}

std::vector<std::optional<int>> LodResourceLoaderHelper::EnumerateLodsToLookup(
    int originalLod) const {
    std::vector<std::optional<int>> lods;
    // With lookup switched off the result is empty and lacks even the final entry without a level.
    if (!ResourceLODLookupEnabled)
        return lods;
    for (const int lod : ResourceLookupSortedLODList) {
        // Leaving at the first higher level is right only while the list is ascending.
        if (lod > originalLod)
            break;
        // Inserting at the front reverses the order: a wanted level of 2 gives 2, 1, 0, none.
        // Level 20 starts at 16, the best in the default list, and a negative one leaves only
        // none.
        lods.insert(lods.begin(), lod);
    }
    lods.push_back(std::nullopt);
    return lods;
}

const std::string& LodResourceLoaderHelper::FormatOrDefault(const std::string& format) const {
    // This may return a reference to the argument itself, so the result mustn't outlive it.
    return format.empty() ? DefaultTextureFileFormat : format;
}

}  // namespace Corvane
