#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector2.h"
#include "resources/loader/LodLoadParams.h"
#include "resources/loader/ResourceKind.h"

namespace Corvane {

/// Which sources, levels and texture slots the loader tries, and how files are named in each
/// source. A mesh "Planets/Earth" of level 2 lies in "Planets/Mesh/Earth02.bundle", a template in
/// "Planets/Template/Earth02.bundle", a texture in "Planets/Earth02.bundle".
class LodResourceLoaderHelper {
public:
    using Sources = std::vector<ResourceSourceType>;

    LodResourceLoaderHelper();

    Sources MeshSourceTypePriorityList;
    Sources TextureSourceTypePriorityList;
    std::optional<ResourceSourceType> DefaultMeshSourceType;
    std::optional<ResourceSourceType> DefaultTextureSourceType;
    std::string DefaultServerPrefix;  // the setting ServerURL
    std::string DefaultTextureFileFormat;
    bool ResourceLODLookupEnabled = true;
    std::vector<int> ResourceLookupSortedLODList;  // ascending
    std::vector<std::string> MaterialTextureNames;
    std::optional<Engine::Vector2> DefaultMaterialTextureOffset;
    std::optional<Engine::Vector2> DefaultMaterialTextureScale;

    /// "Earth", 2 → "Earth02"
    static std::string CombineNameWithLOD(const std::string& name, std::optional<int> lod);
    /// "a/b/c.x", "Mesh" → "a/b/Mesh/c"
    static std::string InsertItemBeforeLast(const std::string& path, const std::string& item);
    static std::string InsertResourceTypeBeforeLastIfNeeded(const std::string& path,
                                                            ResourceKind kind);
    /// "a/Earth", "Night" → "a/Night/Earth"
    static std::string CombineMaterialTextureName(const std::string& name, const std::string& slot);
    /// "Night" → "_NightTex"
    static std::string GetShaderTextureName(std::string_view slot);
    /// Edge of a raw texture of this level: 0 → 128, 5 → 4096.
    static int LODToDesiredSize(int lod);

    // The name comes with its level where the source uses one. An empty format or server prefix
    // stands for the default.
    static std::string GetBuiltInResourcePath(const std::string& name, ResourceKind kind);
    static std::string GetAssetBundleStreamingAssetsPath(const std::string& name,
                                                         ResourceKind kind);
    std::string GetFileStreamingAssetsPath(const std::string& name, const std::string& format,
                                           ResourceKind kind) const;
    std::string GetAssetBundleServerUri(const std::string& name, const std::string& serverPrefix,
                                        ResourceKind kind) const;
    std::string GetFileServerUri(const std::string& name, const std::string& format,
                                 const std::string& serverPrefix, ResourceKind kind) const;
    static std::string GetAssetBundleInPersistentDataPath(const std::string& name,
                                                          ResourceKind kind);
    std::string GetFileInPersistentDataPath(const std::string& name, const std::string& format,
                                            ResourceKind kind) const;

    /// The levels to try for a wanted one, the best first; the last one is none at all.
    std::vector<std::optional<int>> EnumerateLodsToLookup(int originalLod) const;

private:
    const std::string& FormatOrDefault(const std::string& format) const;
};

}  // namespace Corvane
